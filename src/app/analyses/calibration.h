// The calibration of crack growth at a fatigue point: up to three of its parameters are changed
// until its reliability comes as close as possible to that of the SN analysis, at a few times.
#pragma once

#include <string>
#include <vector>

namespace korvelt {

// `parameters` are names that calibratableParameters gives. The steps are shown and kept in the
// record of the calibration (tables/calibrations.h); when they have come close enough, the point
// gets the parameters, if the settings want it. Otherwise it stays as it was. 1 after a recorded
// error; there is no record then.
[[nodiscard]] int CGCRUN(int point, const std::vector<std::string>& parameters);

}  // namespace korvelt
