// The parameters on which the growth of a crack depends, of those that its records hold.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

struct UsedParameter {
  std::string_view name;
  int value;  // values.h; noRecord: it has none yet
};

std::vector<UsedParameter> usedByCrackGrowthModel(int crackGrowthModel);
std::vector<UsedParameter> usedByGeometryFunction(int geometryFunction);
std::vector<UsedParameter> usedByWeldEffect(int weldEffect);

// What a calibration may change for a fatigue point, or after a repair: the names of constants, and
// of parameters of distributions such as "W1-lnC-Mean".
std::vector<std::string> calibratableParameters(int owner);

}  // namespace korvelt
