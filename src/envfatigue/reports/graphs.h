// Graphs of SN curves, wave spreading functions and spectra. 0, or 1 after a message when nothing
// is drawn.
#pragma once

#include <string>
#include <vector>

namespace korvelt {

// Of one stochastic curve the mean is shown beside the design curve, and its numbers in a box.
[[nodiscard]] int EFDSNC(const std::vector<std::string>& names);

// A power of cosine is also shown as shares of directions that stand `spacing` degrees apart.
[[nodiscard]] int EFDSPR(const std::string& name, double spacing);

// Wave spectra with the parameters that they have in common, and spectra of earthquakes.
[[nodiscard]] int EFDSPC(const std::vector<std::string>& names);
[[nodiscard]] int EFDEQS(const std::vector<std::string>& names);

}  // namespace korvelt
