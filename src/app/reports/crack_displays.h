// Graphs of crack growth at a fatigue point. They return 0, or 1 after a recorded error.
#pragma once

#include <string_view>

namespace korvelt {

// The geometry function and the weld magnification factor, by the size of the crack.
[[nodiscard]] int CGFDIS(int point);
[[nodiscard]] int CGWDIS(int point);

// The failure "Probability" or the "Reliability index" over the service life.
[[nodiscard]] int CGMDIF(int point, std::string_view quantity);

// The time until failure: "Histogram", "Distribution" or "Complementary Distribution".
[[nodiscard]] int CGMDIT(int point, std::string_view form);

// The reliability indices of a calibration: of its "Final" step, "Start and Final", or of all.
[[nodiscard]] int CGCDIS(int point, std::string_view steps);

}  // namespace korvelt
