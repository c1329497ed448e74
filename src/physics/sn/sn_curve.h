// SN curves: how many cycles N of a stress range s a weld survives, as one to three straight lines
// in log-log scale, ln N = ln C - m ln s.
#pragma once

#include <array>
#include <span>

#include "base/status.h"
#include "physics/sn/thickness.h"

namespace korvelt {

// A curve as the user gives it, with the accumulated damage that means failure. It is what the
// arguments of the SN functions are read into; all but the logarithms must be positive.
struct SnInput {
  double minerSum = 1;
  int count = 3;  // how many of the next six numbers the curve has: 3 to 6

  double m0 = 0;     // slope of the first line, for the largest stress ranges
  double logK0 = 0;  // log10 of its cycles at stress range 1
  double logN0 = 0;  // log10 of the cycles where it ends; without a second line, no damage below
  double m1 = 0;     // the same for the second
  double logN1 = 0;
  double m2 = 0;

  bool corrected = false;  // for the thickness of the member
  ThicknessCorrection thickness = {};
  double thicknessFactor = 1;  // on the stress range that the corrected curve allows
};

// One line: ln N = logC - slope ln s for the stress ranges from `from` up to the line before, all
// in multiples of the range where the first line ends.
struct SnLine {
  double slope = 0;
  double logC = 0;
  double from = 0;

  bool operator==(const SnLine&) const = default;
};

// The lines begin with that of the largest stress ranges. Ranges below the last one do no damage.
struct SnCurve {
  double unit = 1;  // the stress range where the first line ends
  std::array<SnLine, 3> line;
  int count = 0;

  std::span<const SnLine> lines() const { return {line.data(), static_cast<std::size_t>(count)}; }
  bool operator==(const SnCurve&) const = default;
};

// The curve for a member of this thickness. Fails, with message lines, when there is none.
Status snCurve(const SnInput& input, double thickness, SnCurve& curve);

}  // namespace korvelt
