// The SN curves of a model, by their names of up to 8 characters.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"
#include "physics/sn/thickness.h"

namespace korvelt {

// Defines their table; at every opening of a model.
void EFTBSN();

// A curve as it is stored: the design curve, of up to three lines.
struct SnCurveData {
  std::string type = {}, description = {};      // of standard curves the type is "LIBRARY"
  std::array<std::string, 2> options = {};      // how the second and the third line go on
  double m0 = 0, s0 = 0, logN0 = 0, logA0 = 0;  // slope, last point, cycles at stress range 1
  double m1 = 0, s1 = 0, logN1 = 0, logA1 = 0;
  double m2 = 0, logA2 = 0;
  ThicknessCorrection thickness = {};
  double deviation = 0;  // of logA0; the mean curve lies two of them above
};

// Whether there is such a curve.
bool snCurveExists(std::string_view name);

// Reading fails after a message when there is no such curve. Writing creates the curve or changes
// it.
Status readSnCurve(std::string_view name, SnCurveData& curve);
Status writeSnCurve(std::string_view name, const SnCurveData& curve);
void deleteSnCurve(std::string_view name);

enum class SnCurvesOf { User, Everybody };
std::vector<std::string> snCurveNames(SnCurvesOf whom);  // in alphabetical order

// Whether a thickness correction is that of the usual T curves: exponent 0.25, one thickness.
bool isStandardCorrection(const ThicknessCorrection& correction);

// ---- What analyses need

// The mean curve with the scatter of its first intercept. What a curve doesn't have is 0.
struct StochasticSnCurve {
  double logK0 = 0, deviation = 0;  // log10 of the cycles at stress range 1
  double m0 = 0, logN0 = 0;         // first slope, and log10 of the cycles where it ends
  double m1 = 0, logN1 = 0;
  double m2 = 0;
};

// They fail after a message when there is no such curve.
Status EFGSNC(std::string_view name, StochasticSnCurve& curve);
Status EFTSNC(std::string_view name, ThicknessCorrection& correction);
Status setEFTSNC(std::string_view name, const ThicknessCorrection& correction);

}  // namespace korvelt
