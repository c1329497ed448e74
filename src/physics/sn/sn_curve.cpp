#include "physics/sn/sn_curve.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace korvelt {

Status snCurve(const SnInput& input, double thickness, SnCurve& curve) {
  using std::numbers::ln10;
  // The lines meet at (s0, n0) and (s0 + s1, n1), all in natural logarithms.
  const double n0 = input.logN0 * ln10;
  double s0 = (input.logK0 - input.logN0) * ln10 / input.m0;
  if (input.corrected) {
    double factor = 1;
    if (EFTHCF(input.thickness, thickness, factor) != Status::Ok) return Status::Failed;
    s0 += std::log(input.thicknessFactor / factor);
  }
  SnCurve made;
  made.unit = std::exp(s0);
  made.line[0] = {input.m0, n0, 1};
  made.count = 1;
  if (input.count >= 4) {
    made.line[1] = {input.m1, n0, 0};
    made.count = 2;
  }
  if (input.count >= 5) {
    // An uncertain first line can end behind the second one, of which nothing is left then.
    const double n1 = std::max(input.logN1, input.logN0) * ln10;
    const double s1 = (made.line[1].logC - n1) / input.m1;
    made.line[1].from = std::exp(s1);
    if (input.count >= 6) {
      made.line[2] = {input.m2, n1 + input.m2 * s1, 0};
      made.count = 3;
    }
  }
  curve = made;
  return Status::Ok;
}

}  // namespace korvelt
