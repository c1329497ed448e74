#include "engine/simulation/direction_search.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/messages.h"
#include "numerics/root_search.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double smallest = std::numeric_limits<double>::min();
constexpr double rounding = std::numeric_limits<double>::epsilon();

bool changeSign(double a, double b) { return (a < 0 && b > 0) || (a > 0 && b < 0); }

}  // namespace

DirectionSearch::DirectionSearch(Analysis& analysis, SampledEvent event)
    : analysis_(analysis),
      system_(analysis.system()),
      event_(event),
      options_(analysis.options.directionalSearch),
      point_(system_.problem().vSize),
      gradient_(point_),
      derivatives_(system_.problem().zSize) {}

Status DirectionSearch::initialise() {
  if (!(options_.step > 0)) {  // a search would never end
    say(2, {"The search step length of directional simulation must be greater than 0."});
    return Status::Failed;
  }
  const double freedom = static_cast<double>(point_.size());
  if (DISPAR(family::chiSquare, sequence::degreesLow, std::array{freedom, 0.0}, squaredLength_) !=
      0) {
    return Status::Failed;
  }
  scale_ = 1;
  direction_ = point_;
  if (const Status status = valueAt(0, atOrigin_); status != Status::Ok) {
    if (status != Status::Interrupted) {
      say(2, {"Cannot calculate limit state function at origin of U-space."});
    }
    return status;
  }
  if (std::abs(atOrigin_) > 1) scale_ = 1 / std::abs(atOrigin_);
  atOrigin_ *= scale_;

  constexpr int standardNormal = 1;
  double probability = std::max(options_.limitProbability, smallest);
  if (options_.limitGivenAs == standardNormal) {
    probability = std::max(std::exp(DISLNP(-options_.limitArgument)), smallest);
  }
  while (radiusBeyond(probability) == 0 && probability < 1) probability *= 10;
  limits = {radiusBeyond(probability), probability};
  return Status::Ok;
}

// Beyond which a normal vector ends with this probability; 0: that cannot be computed.
double DirectionSearch::radiusBeyond(double probability) const {
  double squared;
  const bool isKnown =
      DISVTZ(squaredLength_, -DISLNI(std::log(probability)), squared, Report::Off) <= 0;
  return isKnown ? std::sqrt(squared) : 0;
}

Status DirectionSearch::valueAt(double radius, double& value) {
  for (std::size_t i = 0; i < point_.size(); ++i) point_[i] = radius * direction_[i];
  SampledEvents events;
  const Status status = SYFCTU(system_, point_, event_, false, events);
  constexpr double largest = 1.3407807929942596e154;  // its square is still a number
  if (status == Status::Ok) value = std::clamp(scale_ * events.analysed, -largest, largest);
  return status;
}

Status DirectionSearch::evaluate(double radius, Place& place) {
  place.radius = radius;
  return valueAt(radius, place.value);
}

Status DirectionSearch::DSDIRP(Numbers direction, RaySums& sums) {
  direction_ = direction;
  last_ = current_ = {0, atOrigin_};
  second_.reset();
  double sign = 1, probability = 0;  // of the far side, where the value has the other sign
  if (std::abs(atOrigin_) <= rounding / 2) {
    // The origin lies on the limit state: a small step tells on which side the ray begins.
    const Status status = evaluate(std::min(0.1, 0.1 * options_.step), current_);
    if (status != Status::Ok) return status;
    if ((atOrigin_ < 0) == (current_.value >= atOrigin_)) {
      sign = -1;
      probability = 1;
    }
  }
  const bool isInside = atOrigin_ < 0;
  constexpr int fast = 1, medium = 2;
  double step = options_.search <= fast ? limits.radius + 1 : options_.step;
  while (current_.radius < limits.radius - options_.excluded || second_) {
    std::optional<double> root;
    if (const Status status = DSNXSL(step, root); status != Status::Ok) return status;
    if (!root) break;
    probability += sign * DSRADP(*root);
    const Status status = DSSENS(*root, isInside ? -sign : sign, sums);
    if (status != Status::Ok) return status;
    sign = -sign;
    if (options_.search == medium) step = limits.radius + 1;
  }
  sums.probability += isInside ? 1 - probability : probability;
  return Status::Ok;
}

// The next root beyond the present place; none up to the limit.
Status DirectionSearch::DSNXSL(double step, std::optional<double>& root) {
  std::optional<Bracket> bracket = std::exchange(second_, std::nullopt);
  while (!bracket) {
    if (current_.radius >= limits.radius) return Status::Ok;
    const Place before = std::exchange(last_, current_);
    const Status status = evaluate(std::min(last_.radius + step, limits.radius), current_);
    if (status != Status::Ok) return status;
    if (std::abs(last_.value) < smallest && changeSign(before.value, current_.value)) {
      root = last_.radius;
      return Status::Ok;
    }
    if (changeSign(last_.value, current_.value)) {
      bracket = {last_, current_};
    } else if (const Status found = findHiddenPair(before, bracket); found != Status::Ok) {
      return found;
    }
  }
  if (const Status status = DSZERO(*bracket, root); status != Status::Ok) return status;
  last_ = {*root, 0};
  current_ = bracket->outer;
  return Status::Ok;
}

// Where the value comes nearer to 0 and turns back within two steps, a parabola tells whether it
// may have crossed in between. Both roots are bracketed then.
Status DirectionSearch::findHiddenPair(const Place& before, std::optional<Bracket>& first) {
  const double rise = last_.value - before.value, next = current_.value - last_.value;
  if (!changeSign(rise, next) || last_.value * rise > 0 || last_.radius <= before.radius) {
    return Status::Ok;
  }
  const double slope = rise / (last_.radius - before.radius);
  const double curvature =
      ((current_.value - before.value) / (current_.radius - before.radius) - slope) /
      (current_.radius - last_.radius);
  if (!(std::abs(curvature) > rounding)) return Status::Ok;
  const double linear = slope - (last_.radius + before.radius) * curvature;
  const double top = -linear / (2 * curvature);
  if (!(top > before.radius && top < current_.radius)) return Status::Ok;
  const double fitted = before.value + (top - before.radius) * slope +
                        (top - before.radius) * (top - last_.radius) * curvature;
  if (fitted * current_.value >= smallest) return Status::Ok;
  Place turn;
  if (const Status status = evaluate(top, turn); status != Status::Ok) return status;
  if (!changeSign(turn.value, current_.value)) return Status::Ok;
  const bool isEarly = top < last_.radius;
  first = {isEarly ? before : last_, turn};
  second_ = {turn, isEarly ? last_ : current_};
  return Status::Ok;
}

Status DirectionSearch::DSZERO(const Bracket& bracket, std::optional<double>& root) {
  Status status = Status::Ok;
  const auto value = [&](double radius) {
    double result = 0;  // ends the search after a failure
    if (status == Status::Ok) status = valueAt(radius, result);
    return status == Status::Ok ? result : 0;
  };
  const double found = YZEROR(bracket.inner.radius, bracket.inner.value, bracket.outer.radius,
                              bracket.outer.value, value, options_.excluded);
  if (status == Status::Ok) root = found;
  return status;
}

// The probability beyond a root. Later roots that would add next to nothing are not searched.
double DirectionSearch::DSRADP(double radius) {
  DensityResult beyond;
  if (DISDDI(squaredLength_, DensityMode::Upper, radius * radius, beyond, Report::Off) > 0)
    return 0;
  if (beyond.probability > limits.probability) {
    const double last = radiusBeyond(beyond.probability * options_.excluded);
    if (last > 0) limits.radius = std::min(limits.radius, last);
    limits.probability = beyond.probability;
  }
  return beyond.probability;
}

// With the limit state g and its gradient at the root u, a contribution changes by
// 2 r^2 f(r^2) dg / (u * gradient), f being the density of the squared length.
Status DirectionSearch::DSSENS(double radius, double sign, RaySums& sums) {
  if ((sums.byParameters.empty() && sums.byMeans.empty()) || radius == 0) return Status::Ok;
  for (std::size_t i = 0; i < point_.size(); ++i) point_[i] = radius * direction_[i];
  SampledEvents events;
  Status status = SYFCTU(system_, point_, event_, true, events);
  if (status == Status::Ok) status = system_.gradient(events.nearest, gradient_);
  if (status != Status::Ok) return status;
  const double radial = DDOT(point_, gradient_);
  DensityResult at;
  if (radial == 0 ||
      DISDDI(squaredLength_, DensityMode::Density, radius * radius, at, Report::Off) > 0) {
    return Status::Ok;
  }
  const double factor = 2 * radius * radius * at.density * sign / radial;
  if (!sums.byMeans.empty()) DAXPY(-factor, gradient_, sums.byMeans);

  const AnalysisModel& model = analysis_.model;
  const SingleEvent& event = system_.problem().events[events.nearest];
  const int left = model.variables[event.left.variable].z + event.left.index;
  const double side = event.relation == EventRelation::Greater ? -1 : 1;
  for (std::size_t i = 0; i < sums.byParameters.size(); ++i) {
    status = system_.derivatives(model.sensitivities[i].place, derivatives_);
    if (status != Status::Ok) return status;
    sums.byParameters[i] += factor * side * derivatives_[left];
  }
  return Status::Ok;
}

}  // namespace korvelt
