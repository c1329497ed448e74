// A surface crack that grows in depth and in length at once: two differential equations.
#include <algorithm>
#include <array>
#include <cmath>

#include "base/numbers.h"
#include "physics/crack/crack_integral.h"
#include "physics/crack/crack_sizes.h"
#include "physics/crack/refusal.h"

namespace korvelt {

namespace {

// K at both ends of the crack front for a stress range of 1.
struct Intensities {
  double depth, length;
};

Status intensitiesAt(const CrackPath& path, double a, double c, Intensities& k) {
  const CrackGeometry& geometry = path.geometry;
  const double membrane = geometry.membraneRatio, bending = 1 - membrane;
  double weldAtDepth = 1, weldAtSurface = 1;
  if (LSVWLD(path.weld, geometry.thickness, membrane, a, weldAtDepth) != Status::Ok ||
      LSVWLD(path.weld, geometry.thickness, membrane, 0, weldAtSurface) != Status::Ok ||
      GFV2DA(geometry, a, c, membrane, bending, k.depth) != Status::Ok ||
      GFV2DC(geometry, a, c, membrane, bending, k.length) != Status::Ok)
    return Status::Failed;
  k.depth *= weldAtDepth;
  k.length *= weldAtSurface;
  const double least = std::min(k.depth, k.length);
  if (!(least > 0)) return refuse("Stress intensity range is not positive: " + CSDBLT(least));
  return Status::Ok;
}

// What belongs to a step of ln(size), where `size` is the depth or the half length.
struct Slopes {
  double damage;     // dI / d ln(size)
  double otherSize;  // d ln(other size) / d ln(size)
};

Status slopesAt(const CrackPath& path, bool followsDepth, double a, double c, Slopes& slopes) {
  Intensities k;
  if (intensitiesAt(path, a, c, k) != Status::Ok) return Status::Failed;
  const double shareDepth = logShareAboveThreshold(path, k.depth);
  const double shareLength = logShareAboveThreshold(path, k.length);
  // ln of the growth in a load cycle relative to the size, with C = 1 for the depth.
  const double depth = path.m * std::log(k.depth) + shareDepth - std::log(a);
  const double length =
      path.m * std::log(k.length / path.coefficientRatio) + shareLength - std::log(c);
  slopes.damage = std::exp(followsDepth ? -depth : -length);
  slopes.otherSize = std::exp(followsDepth ? length - depth : depth - length);
  return std::isfinite(slopes.damage) && std::isfinite(slopes.otherSize)
             ? Status::Ok
             : refuse("Geometry function value overflows max numerical value");
}

// The factor of a weld toe jumps at some depths. Behind a jump the solver now and then goes on in
// steps that are far too small; a new start finds better ones.
Status solve(OdeSolver& solver, OdeFunction slope, std::span<double> y, double& reached,
             double target) {
  constexpr int mostStarts = 5;
  for (int i = 0; i < mostStarts; ++i) {
    const OdeEnd end = ODESOL(solver, OdeCall::Start, slope, y, reached, target);
    if (end == OdeEnd::Done || end == OdeEnd::NothingToDo) return Status::Ok;
    if (end != OdeEnd::TooManySteps) return Status::Failed;
  }
  return Status::Failed;
}

}  // namespace

Status integrateTwoSizes(const CrackPath& path, OdeSolver& solver, CrackIntegral& integral) {
  CrackSpan span;
  if (findCrackSpan(path, span) != Status::Ok) return Status::Failed;
  const CrackDirection inspection = path.sizes.inspection;
  const bool followsDepth =
      inspection == CrackDirection::Depth ||
      (inspection == CrackDirection::None && path.geometry.direction == CrackDirection::Depth);
  const auto [a0, c0] = span.start;
  const double from = followsDepth ? a0 : c0;
  const double end = followsDepth ? span.end.depth : span.end.halfLength;
  if (checkSizes({a0, c0, end}) != Status::Ok) return Status::Failed;

  // A crack beyond the end grows on by as much as it is too large.
  const double to = from < end ? end : 2 * from - end;
  Slopes first;
  if (slopesAt(path, followsDepth, a0, c0, first) != Status::Ok) return Status::Failed;

  // Both sizes are counted from the start, as logarithms, and the damage in what the first growth
  // would do all the way. So units don't matter, and small cracks and short ways are as accurate as
  // others.
  const double target = std::log(to / from), damage = first.damage * target;
  const auto slope = [&](double growth, std::span<const double> y, std::span<double> slopes) {
    const double size = from * std::exp(growth), factor = std::exp(y[1]);
    Slopes here;
    const Status status = followsDepth ? slopesAt(path, true, size, c0 * factor, here)
                                       : slopesAt(path, false, a0 * factor, size, here);
    slopes[0] = here.damage / damage;
    slopes[1] = here.otherSize;
    return status;
  };
  std::array y = {0.0, 0.0};
  double reached = 0;
  solver.options.task = OdeTask::ReachWithinLimit;
  solver.options.limit = target;
  solver.options.mostSteps = 5000;
  solver.options.relativeTolerance = solver.options.absoluteTolerance = path.accuracy;
  if (solve(solver, slope, y, reached, target) != Status::Ok) return Status::Failed;
  integral = {};
  integral.value = (from < end ? y[0] : -y[0]) * damage;
  return Status::Ok;
}

}  // namespace korvelt
