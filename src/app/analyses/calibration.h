// The calibration of crack growth at a fatigue point, or after a repair: up to three of its
// parameters are changed until its reliability comes as close as possible to that of the SN
// analysis, at a few times.
#pragma once

#include <string>
#include <vector>

namespace korvelt {

// `owner` is a point or an inspection with a repair; `parameters` are names that
// calibratableParameters gives. The steps are shown and kept in the record of the calibration
// (tables/calibrations.h); when they have come close enough, the owner gets the parameters, if the
// settings want it. `notCalibrated` when they have not: the owner stays as it was, and a message has
// told. 1 after a recorded error: there is no record then.
constexpr int notCalibrated = 2;
[[nodiscard]] int CGCRUN(int owner, const std::vector<std::string>& parameters);

}  // namespace korvelt
