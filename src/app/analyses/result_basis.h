// The dates and inspections with which a failure analysis was computed. A result keeps its own:
// prints and graphs show these, whatever has become of the model since.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/parameters/service_life.h"
#include "app/tables/welds.h"
#include "base/status.h"

namespace korvelt {

struct InspectionDate {
  std::string name;
  double time = 0;
};
struct ResultBasis {
  ServiceLife life = {};
  std::vector<InspectionDate> inspections = {};  // that count, in the order of their times
  std::string kind = {};                         // "Annual" or "Life Time"
  bool isOld = false;                            // an analysis would be another one now

  bool isAnnual() const { return kind == "Annual"; }  // within a year, not until then

  // When an inspection was, or for a point the start of the service life.
  double startOf(std::string_view owner) const;
};

// Keeps with a stored result of a point, or from an inspection on, what the model says now. Failed
// after a message.
Status keepBasis(const std::string& result, const Weld& weld, std::string_view kind);

// Of such a result. What it doesn't know, or that of no result at all, is as in the model.
ResultBasis basisOf(const std::string& result, const Weld& weld);

// What is said of an old result.
inline constexpr std::string_view modelHasChanged =
    "The weld, the service life or an inspection has changed since.";

}  // namespace korvelt
