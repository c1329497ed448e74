#include <cmath>
#include <numbers>

#include "numerics/angles.h"
#include "physics/joints/joint.h"

namespace korvelt {

Status BROVLP(double diameter1, double diameter2, double angle1, double angle2, double gap,
              BraceOverlap& overlap) {
  using std::numbers::pi;
  constexpr double right = pi / 2;
  const double sine1 = std::sin(angle1), sine2 = std::sin(angle2);
  if (gap + diameter1 / sine1 < 0 || gap + diameter2 / sine2 < 0) return Status::Failed;
  const double between = std::abs(angle1 - angle2);
  if (between < 5 * degree) return Status::Failed;

  // The triangle of the two axes and the chord.
  double a = std::asin(sine1), b = std::asin(sine2);
  if (angle1 <= right && angle2 <= right)
    (angle1 > angle2 ? a : b) = pi - (angle1 > angle2 ? angle1 : angle2);
  else if (angle1 >= right && angle2 >= right)
    (angle2 > angle1 ? a : b) = angle2 > angle1 ? angle1 : angle2;
  overlap.commonWidth = -gap * std::sin(a) * std::sin(b) / std::sin(pi - a - b);
  const double ellipse = diameter1 * (1 / sine1 + 1) / 2;
  overlap.fullLength = pi * ellipse;
  overlap.freeLength = ellipse * std::acos(2 * std::abs(gap) * sine1 / diameter1 - 1);
  overlap.nearlyParallel = between < 10 * degree;
  return Status::Ok;
}

}  // namespace korvelt
