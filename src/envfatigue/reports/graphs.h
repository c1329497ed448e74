// Graphs of SN curves, wave spreading functions and spectra. They fail after a message when nothing
// is drawn.
#pragma once

#include <string>
#include <vector>

#include "base/status.h"

namespace korvelt {

// Of one stochastic curve the mean is shown beside the design curve, and its numbers in a box.
Status EFDSNC(const std::vector<std::string>& names);

// A power of cosine is also shown as shares of directions that stand `spacing` degrees apart.
Status EFDSPR(const std::string& name, double spacing);

// Wave spectra with the parameters that they have in common, and spectra of earthquakes.
Status EFDSPC(const std::vector<std::string>& names);
Status EFDEQS(const std::vector<std::string>& names);

}  // namespace korvelt
