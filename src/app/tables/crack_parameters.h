// The parameters on which the growth of a crack depends, of those that its records hold.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/tables/crack_growth_models.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/weld_effects.h"

namespace korvelt {

struct UsedParameter {
  std::string_view name;
  int value;  // values.h; noRecord: it has none yet
};

std::vector<UsedParameter> usedByCrackGrowthModel(Record<crackGrowthModels>);
std::vector<UsedParameter> usedByGeometryFunction(Record<geometryFunctions>);
std::vector<UsedParameter> usedByWeldEffect(Record<weldEffects>);
std::vector<UsedParameter> usedByCrackGrowth(OwnerRecord owner);  // all of them

// Whether a crack begins with it: its first size, or when that is.
constexpr bool beginsCrack(std::string_view parameter) {
  return parameter == "a0" || parameter == "c0" || parameter == "ITime";
}

// What a calibration may change for a fatigue point, or after a repair: the names of constants, and
// of parameters of distributions such as "W1-lnC-Mean".
std::vector<std::string> calibratableParameters(OwnerRecord owner);

}  // namespace korvelt
