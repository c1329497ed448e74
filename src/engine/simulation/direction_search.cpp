#include "engine/simulation/direction_search.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

#include "base/messages.h"
#include "base/number_fields.h"
#include "base/refusal.h"
#include "engine/evaluation/compound_value.h"
#include "engine/simulation/run_frame.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double smallestStep = 1e-4;  // one ray keeps all its values

std::vector<int> allSingleEvents(const Subproblem& system) {
  std::vector<int> events(system.events.size());
  std::iota(events.begin(), events.end(), 0);
  return events;
}

EventSearch::Thoroughness thoroughness(const AnalysisOptions::Directional& options) {
  constexpr int fast = 1, safe = 3;
  const double step = options.search == fast   ? infinity
                      : options.search == safe ? options.step / 2
                                               : options.step;
  return {step, options.excluded};
}

}  // namespace

DirectionSearch::DirectionSearch(Analysis& analysis, std::span<const int> compounds)
    : limits(compounds.size()),
      analysis_(analysis),
      system_(analysis.system()),
      options_(analysis.options.directionalSearch),
      search_(analysis, allSingleEvents(system_.problem()), thoroughness(options_)),
      origin_(system_.problem().vSize),
      point_(origin_),
      gradient_(origin_),
      historyLevel_(historyLevel(analysis)) {
  for (const int compound : compounds) {
    events_.push_back({[&model = analysis.model, compound](std::span<const OnStretch> singles) {
                         return compoundValue(model, compound, [&](int event) {
                           return singles[static_cast<std::size_t>(event)];
                         });
                       },
                       {}});
  }
}

Status DirectionSearch::initialise() {
  if (!(options_.step >= smallestStep))
    return refuseNow("The search step length of directional simulation must be at least 0.0001.");
  const double freedom = static_cast<double>(origin_.size());
  if (DISPAR(family::chiSquare, sequence::degreesLow, std::array{freedom, 0.0}, squaredLength_) !=
      Status::Ok)
    return Status::Failed;
  if (const Status status = system_.evaluate(origin_); status != Status::Ok) {
    if (status != Status::Interrupted)
      say(Level::Warning, "Cannot calculate limit state function at origin of U-space.");
    return status;
  }
  constexpr double smallest = std::numeric_limits<double>::min();
  constexpr int standardNormal = 1;
  double probability = std::max(options_.limitProbability, smallest);
  if (options_.limitGivenAs == standardNormal)
    probability = std::max(std::exp(DISLNP(-options_.limitArgument)), smallest);
  while (radiusBeyond(probability) == 0 && probability < 1) probability *= 10;
  std::ranges::fill(limits, Limits{radiusBeyond(probability), probability});
  return Status::Ok;
}

// Beyond which a normal vector ends with this probability; 0: that cannot be computed.
double DirectionSearch::radiusBeyond(double probability) const {
  double squared;
  const bool isKnown =
      DISVTZ(squaredLength_, -DISLNI(std::log(probability)), squared, Report::Off) == Status::Ok;
  return isKnown ? std::sqrt(squared) : 0;
}

// The probability that a normal vector is longer.
double DirectionSearch::DSRADP(double radius) const {
  if (radius <= 0) return 1;
  if (radius == infinity) return 0;
  DensityResult beyond;
  const Status status =
      DISDDI(squaredLength_, DensityMode::Upper, radius * radius, beyond, Report::Off);
  return status == Status::Ok ? beyond.probability : 0;
}

Status DirectionSearch::DSDIRP(Numbers direction, std::span<RaySums> sums) {
  direction_ = direction;
  if (historyLevel_ == PrintLevel::Excessive)
    analysis_.history.WRVECT(RunHistory::Layout::Decimal, "OBSERVATION IN DIRECTION:", direction);
  const double reach = std::ranges::max(limits, {}, &Limits::radius).radius;
  const Status status = search_.search(origin_, direction, reach, events_);
  if (status != Status::Ok) return status;
  for (std::size_t i = 0; i < events_.size(); ++i) {
    const std::vector<LineInterval>& intervals = events_[i].intervals;
    for (const double sign : {1.0, -1.0}) addRay(sign, intervals, limits[i], sums[i]);
    if (sums[i].byParameters.empty() && sums[i].byMeans.empty()) continue;
    for (const LineInterval& each : intervals) {
      if (!hasDerivatives_) break;
      Status derived = DSSENS(each.from, each.begins, 1, sums[i]);
      if (derived == Status::Ok) derived = DSSENS(each.to, each.ends, -1, sums[i]);
      if (derived == Status::Interrupted) return derived;
      hasDerivatives_ = derived == Status::Ok;
    }
  }
  return Status::Ok;
}

void DirectionSearch::addRay(double sign, const std::vector<LineInterval>& intervals, Limits& limit,
                             RaySums& sums) const {
  double probability = 0;
  for (const LineInterval& each : intervals) {
    const double from = sign > 0 ? each.from : -each.to, to = sign > 0 ? each.to : -each.from;
    if (to > 0) probability += DSRADP(from) - DSRADP(to);
  }
  sums.probability += probability;
  if (historyLevel_ != PrintLevel::None) {
    analysis_.history.WRHIST(" Probability in a given direction: " +
                             exponentField(probability, 15, 7));
  }
  // What would add next to nothing to this is not searched later on.
  const double found = std::min(probability, 1 - probability);
  if (found <= limit.probability) return;
  const double last = radiusBeyond(found * options_.excluded);
  if (last > 0) limit.radius = std::min(limit.radius, last);
  limit.probability = found;
}

// What a root contributes to the derivatives, where an event begins (sign 1) or ends (-1) on the
// line. With the limit state g and its gradient at the root u, the probability changes by
// 2 r^2 f(r^2) dg / (u * gradient), f being the density of the squared length.
Status DirectionSearch::DSSENS(double place, int single, double sign, RaySums& sums) {
  if (single < 0) return Status::Ok;
  // A limit state through the origin has its root there in all directions but those along it, and
  // these alone would tell how the probability changes.
  constexpr double atOrigin = 1e-6;
  if (std::abs(place) < atOrigin && point_.size() > 1) return Status::Failed;
  for (std::size_t i = 0; i < point_.size(); ++i) point_[i] = place * direction_[i];
  Status status = system_.evaluate(point_, Report::Off);
  if (status == Status::Ok) status = system_.gradient(single, gradient_);
  if (status != Status::Ok) return status;
  const double radial = DDOT(point_, gradient_);
  DensityResult at;
  if (radial == 0 ||
      DISDDI(squaredLength_, DensityMode::Density, place * place, at, Report::Off) != Status::Ok)
    return Status::Ok;
  const double outwards = place > 0 ? sign : -sign;
  const double factor = 2 * place * place * at.density * outwards / radial;
  if (!sums.byMeans.empty()) DAXPY(-factor, gradient_, sums.byMeans);

  for (std::size_t i = 0; i < sums.byParameters.size(); ++i) {
    double slope = 0;
    status = system_.derivative(single, analysis_.model.sensitivities[i].place, slope);
    if (status != Status::Ok) return status;
    sums.byParameters[i] += factor * slope;
  }
  return Status::Ok;
}

}  // namespace korvelt
