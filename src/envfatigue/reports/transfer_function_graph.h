#pragma once

#include <string>
#include <vector>

#include "base/status.h"

namespace korvelt {

// What a graph of transfer functions shows; directions in degrees. Without Froude numbers it shows
// those of 0.
struct TransferChoice {
  std::vector<std::string> names;
  std::vector<double> directions, froudes;
};

// Draws transfer functions as the setting "ORDINATE VALUES" says: the amplitudes of all of them, or
// phase and amplitude, or real and imaginary part, of the first one.
Status EFDGRA(const TransferChoice& choice);

}  // namespace korvelt
