#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "distributions/distribution.h"
#include "distributions/extremes.h"
#include "distributions/families.h"
#include "distributions/library_messages.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

// The largest or smallest of n values. G is the tail that a single value has to stay in: F for the
// largest, 1 - F for the smallest; the extreme's own tail on that side is G^n.
class Extreme {
 public:
  explicit Extreme(const Distribution& distribution)
      : distribution_(distribution),
        isLargest_(distribution.extreme() > 0),
        n_(std::abs(static_cast<double>(distribution.extreme()))) {}

  Status compute(DensityMode mode, double x, DensityResult& result) const {
    if (wantsDensity(mode)) {
      const Status status = DISPRP(distribution_.family(), FamilyProperty::Discrete)
                                ? mass(mode, x, result.density)
                                : density(mode, x, result.density);
      if (status != Status::Ok || !wantsProbability(mode)) return status;
    }
    const double raised = n_ * logTail(x);
    const bool lower = wantsLower(mode) || mode == DensityMode::DensityAndLogLower;
    const double wanted = lower == isLargest_ ? std::exp(raised) : -std::expm1(raised);
    const bool logarithmic = !wantsLower(mode) && !wantsUpper(mode);
    result.probability = logarithmic ? std::log(wanted) : wanted;
    return Status::Ok;
  }

 private:
  Status plain(DensityMode mode, double x, DensityResult& result) const {
    return distribution_.routines().ddi(distribution_.parameters(), mode, x, result);
  }

  // ln G from the smaller one of both tails. One below the smallest double counts as 0. When
  // neither is known this is no number, and nothing that follows from it is one.
  double logTail(double x) const {
    DensityResult own, other;
    (void)plain(isLargest_ ? DensityMode::Lower : DensityMode::Upper, x, own);
    (void)plain(isLargest_ ? DensityMode::Upper : DensityMode::Lower, x, other);
    if (!(own.probability + other.probability > 0.5)) return notANumber;
    return own.probability < 0.5 ? std::log(own.probability) : std::log1p(-other.probability);
  }

  // n G^(n-1) f
  Status density(DensityMode mode, double x, double& value) const {
    const bool logarithmic = mode == DensityMode::LogDensity;
    DensityResult one;
    if (plain(logarithmic ? mode : DensityMode::Density, x, one) != Status::Ok)
      return Status::Failed;
    if (one.density == 0 && !logarithmic) {
      value = 0;
      return Status::Ok;
    }
    const double logFactor = std::log(n_) + (n_ - 1) * logTail(x);
    value = logarithmic ? one.density + logFactor : one.density * std::exp(logFactor);
    return Status::Ok;
  }

  // The step of G^n at x for a discrete family: from the larger G down by the mass of one value.
  Status mass(DensityMode mode, double x, double& value) const {
    DensityResult one;
    if (plain(DensityMode::Density, x, one) != Status::Ok) return Status::Failed;
    double step = 0;
    if (one.density > 0) {
      const double logG = logTail(isLargest_ ? x : x - 1);
      const double share = std::min(one.density / std::exp(logG), 1.0);
      step = -std::exp(n_ * logG) * std::expm1(n_ * std::log1p(-share));
    }
    if (mode == DensityMode::LogDensity) {
      if (step == 0) return Status::Failed;
      step = std::log(step);
    }
    value = step;
    return Status::Ok;
  }

  const Distribution& distribution_;
  const bool isLargest_;
  const double n_;
};

LibraryMessage failureMessage(DensityMode mode) {
  switch (mode) {
    case DensityMode::Lower:
      return LibraryMessage::NoLower;
    case DensityMode::Upper:
      return LibraryMessage::NoUpper;
    case DensityMode::DensityAndLower:
      return LibraryMessage::NoDensityAndLower;
    case DensityMode::DensityAndUpper:
      return LibraryMessage::NoDensityAndUpper;
    default:
      return LibraryMessage::NoDensity;
  }
}

bool isAvailable(const Distribution& distribution, DensityMode mode) {
  return mode <= DensityMode::LogDensity || distribution.family() == family::gamma ||
         distribution.family() == family::chiSquare;
}

Status compute(const Distribution& distribution, DensityMode mode, double x,
               DensityResult& result) {
  if (std::isnan(x) || !isAvailable(distribution, mode)) return Status::Failed;
  const Status status =
      isExtreme(distribution.extreme())
          ? Extreme(distribution).compute(mode, x, result)
          : distribution.routines().ddi(distribution.parameters(), mode, x, result);
  const bool isKnown = !std::isnan(result.density) && !std::isnan(result.probability);
  return isKnown ? status : Status::Failed;
}

}  // namespace

Status DISDDI(const Distribution& distribution, DensityMode mode, double x, DensityResult& result,
              Report report) {
  if (distribution.family() == family::multiNormal) {
    const Silence silence(report);
    DISMSG(LibraryMessage::DensityNotAvailable, distribution.family());
    MSGUSE(Level::Note);
    return Status::Failed;
  }
  if (!isOneDimensional(distribution, "DISDDI", report)) return Status::Failed;
  DensityResult found;
  const Status status = compute(distribution, mode, x, found);
  if (status == Status::Ok) {
    if (wantsDensity(mode)) result.density = found.density;
    if (wantsProbability(mode)) result.probability = found.probability;
  } else if (report == Report::On) {
    reportWithParameters(failureMessage(mode), distribution, x);
    DISMSG(LibraryMessage::OneParameter, parameter::argument, x);
    MSGUSE(Level::Information);
  }
  return status;
}

}  // namespace korvelt
