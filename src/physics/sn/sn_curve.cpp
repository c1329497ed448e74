#include "physics/sn/sn_curve.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace korvelt {

namespace {

using std::numbers::ln10;

// The line through the point where stress range and cycles have these logarithms.
SnLine lineThrough(double slope, double logRange, double logCycles) {
  return {slope, logCycles + slope * logRange, 0};
}

}  // namespace

Status snCurve(const SnInput& input, double thickness, SnCurve& curve) {
  // The lines meet at (s0, n0) and (s1, n1), all in natural logarithms.
  const double n0 = input.logN0 * ln10;
  double s0 = (input.logK0 - input.logN0) * ln10 / input.m0;
  if (input.corrected) {
    double factor = 1;
    if (EFTHCF(input.thickness, thickness, factor) != Status::Ok) return Status::Failed;
    s0 += std::log(input.thicknessFactor / factor);
  }
  SnCurve made;
  made.line[0] = lineThrough(input.m0, s0, n0);
  made.line[0].from = std::exp(s0);
  made.count = 1;
  if (input.count >= 4) {
    made.line[1] = lineThrough(input.m1, s0, n0);
    made.count = 2;
  }
  if (input.count >= 5) {
    // An uncertain first line can end behind the second one, of which nothing is left then.
    const double n1 = std::max(input.logN1, input.logN0) * ln10;
    const double s1 = (made.line[1].logC - n1) / input.m1;
    made.line[1].from = std::exp(s1);
    if (input.count >= 6) {
      made.line[2] = lineThrough(input.m2, s1, n1);
      made.count = 3;
    }
  }
  curve = made;
  return Status::Ok;
}

}  // namespace korvelt
