#include "physics/joints/transition.h"

#include <algorithm>
#include <cmath>

namespace korvelt {

namespace {

constexpr double least = 1e-6;  // below it a number counts as not given

// How far the middles of the two walls are apart.
double wallOffset(const MemberTransition& t) {
  return std::abs(t.before.thickness - t.after.thickness) / 2;
}

TransitionScf buttWeld(const MemberTransition& t, double eccentricity, double length) {
  const auto [thin, thick] = std::minmax(t.before.thickness, t.after.thickness);
  const double diameter = std::max(t.before.diameter, t.after.diameter);
  const double share = 1 / (1 + std::pow(thick / thin, 2.5));
  return {1 + 6 * eccentricity / thin * share *
                  std::exp(-1.82 * length / std::sqrt(diameter * thin) * share),
          eccentricity, length};
}

}  // namespace

TransitionScf buttWeldScf(const MemberTransition& transition, double eccentricity, double length,
                          double tolerance) {
  const double mean = (transition.before.thickness + transition.after.thickness) / 2;
  return buttWeld(transition,
                  (eccentricity >= least ? eccentricity : wallOffset(transition)) + tolerance,
                  length >= least ? length : mean);
}

Status slopedButtWeldScf(const MemberTransition& transition, double slope, double tolerance,
                         TransitionScf& scf) {
  if (!(slope >= least)) return Status::Failed;
  const double offset = wallOffset(transition);
  scf = buttWeld(transition, offset + tolerance, 2 * offset * slope);
  return Status::Ok;
}

Status coneScf(const MemberTransition& transition, ConeSurface surface, double ringArea,
               double ringDistance, TransitionScf& scf) {
  const auto& [before, after, farEnd, coneLength, coneIsBefore, onCone] = transition;
  const double rise = std::abs(before.diameter - farEnd.diameter) / 2;
  if (!(rise >= least && coneLength >= least)) return Status::Failed;
  const double slope = rise / coneLength;
  const bool widens = before.diameter <= farEnd.diameter;  // away from the junction

  const double tube = coneIsBefore ? after.thickness : before.thickness;
  const double wall = onCone ? std::min(before.thickness, after.thickness) : tube;
  const double diameter = widens ? std::min(before.diameter, after.diameter)
                                 : std::max(before.diameter, after.diameter);
  const bool ringed = ringArea >= least;
  const double area = ringed ? ringArea : 0.001 * before.thickness * before.thickness;
  const double push = 0.91 * tube * diameter * slope / area;
  const double relief = 1 / (1 + 1.1 * wall * std::sqrt(diameter * wall) / area);
  const double bending = (widens ? 0.54 + push : 0.54 - push) * relief;

  const double outside = std::abs(1 + bending), inside = std::abs(1 - bending);
  double found = surface == ConeSurface::Outside  ? outside
                 : surface == ConeSurface::Inside ? inside
                                                  : std::max(outside, inside);
  if (ringed) found *= 1 + 3 * ringDistance * slope / wall;
  scf = {found, ringArea, ringDistance};
  return Status::Ok;
}

}  // namespace korvelt
