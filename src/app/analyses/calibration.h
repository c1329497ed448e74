// The calibration of crack growth at a fatigue point, or after a repair: up to three of its
// parameters are changed until its reliability comes as close as possible to that of the SN
// analysis, at a few times.
#pragma once

#include <string>
#include <vector>

#include "app/tables/welds.h"
#include "base/status.h"

namespace korvelt {

// `parameters` are names that calibratableParameters gives. The steps are shown and kept in the
// record of the calibration (tables/calibrations.h); when they have come close enough, the weld
// gets the parameters, if the settings want it. Returns Ok, or Failed after a recorded error: the
// weld is as it was. The steps of a calibration that came not close enough stand
// (database/model_changes.h).
Status CGCRUN(const Weld& weld, const std::vector<std::string>& parameters);

}  // namespace korvelt
