// The service life of the structure, which all analyses share. Start and end are parameters of the
// model itself (parameters/), so they can be uncertain.
#pragma once

#include <string_view>

#include "app/common/model_status.h"
#include "base/status.h"

namespace korvelt {

// In years: 1995.5 is the start of July 1995.
struct ServiceLife {
  double start = 0;
  double end = 25;
};

// Statuses: Ok, or Failed when it can't be read or stored. A message is left in the buffer then,
// and an error recorded.
Status CMNLIF(ServiceLife& life);
Status setCMNLIF(const ServiceLife& life);

// The value (values.h) of one of these two parameters.
inline constexpr std::string_view lifeBegin = "LifeBegin", lifeEnd = "LifeEnd";
int serviceLifeValue(std::string_view parameter);

// Gives a model its service life, as long as it has none.
Status CMNINI(ModelStatus status);

}  // namespace korvelt
