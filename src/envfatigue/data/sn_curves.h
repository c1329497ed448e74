// What analyses need of the SN curves in the model, by their names of up to 8 characters.
#pragma once

#include <string_view>

#include "physics/sn/thickness.h"

namespace korvelt {

// The mean curve with the scatter of its first intercept. What a curve doesn't have is 0.
struct StochasticSnCurve {
  double logK0 = 0, deviation = 0;  // log10 of the cycles at stress range 1
  double m0 = 0, logN0 = 0;         // first slope, and log10 of the cycles where it ends
  double m1 = 0, logN1 = 0;
  double m2 = 0;
};

// Both return 0, or -1 after a message: there is no such curve.
[[nodiscard]] int EFGSNC(std::string_view name, StochasticSnCurve& curve);
[[nodiscard]] int EFTSNC(std::string_view name, ThicknessCorrection& correction);

// Whether there is such a curve.
bool snCurveExists(std::string_view name);

}  // namespace korvelt
