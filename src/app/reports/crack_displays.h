// Graphs of crack growth at a fatigue point or from an inspection on. They return Ok, or Failed
// after a recorded error.
#pragma once

#include <string_view>

#include "app/tables/welds.h"
#include "base/status.h"

namespace korvelt {

// The geometry function and the weld magnification factor, by the size of the crack.
Status CGFDIS(const Weld& weld);
Status CGWDIS(const Weld& weld);

// The failure "Probability" or the "Reliability index" over the service life, with a curve for the
// weld and for each later inspection.
Status CGMDIF(const Weld& weld, std::string_view quantity);

// The time until failure: "Histogram", "Distribution" or "Complementary Distribution".
Status CGMDIT(const Weld& weld, std::string_view form);

// The reliability indices of a calibration: of its "Final" step, "Start and Final", or of all.
Status CGCDIS(const Weld& weld, std::string_view steps);

}  // namespace korvelt
