// Graphs of crack growth at a fatigue point or from an inspection on. They return 0, or 1 after a
// recorded error.
#pragma once

#include <string_view>

namespace korvelt {

// The geometry function and the weld magnification factor, by the size of the crack.
[[nodiscard]] int CGFDIS(int owner);
[[nodiscard]] int CGWDIS(int owner);

// The failure "Probability" or the "Reliability index" over the service life, with a curve for the
// owner and for each later inspection.
[[nodiscard]] int CGMDIF(int owner, std::string_view quantity);

// The time until failure: "Histogram", "Distribution" or "Complementary Distribution".
[[nodiscard]] int CGMDIT(int owner, std::string_view form);

// The reliability indices of a calibration: of its "Final" step, "Start and Final", or of all.
[[nodiscard]] int CGCDIS(int owner, std::string_view steps);

}  // namespace korvelt
