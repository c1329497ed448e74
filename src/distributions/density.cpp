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

  int compute(DensityMode mode, double x, DensityResult& result) const {
    if (wantsDensity(mode)) {
      const int status = DISPRP(distribution_.family(), FamilyProperty::Discrete)
                             ? mass(mode, x, result.density)
                             : density(mode, x, result.density);
      if (status != 0 || !wantsProbability(mode)) return status;
    }
    double logG = 0;
    if (const int status = logTail(x, logG)) return status;
    const double raised = n_ * logG;
    const bool lower = wantsLower(mode) || mode == DensityMode::DensityAndLogLower;
    const double wanted = lower == isLargest_ ? std::exp(raised) : -std::expm1(raised);
    const bool logarithmic = !wantsLower(mode) && !wantsUpper(mode);
    result.probability = logarithmic ? std::log(wanted) : wanted;
    return 0;
  }

 private:
  int plain(DensityMode mode, double x, DensityResult& result) const {
    return distribution_.routines().ddi(distribution_.parameters(), mode, x, result);
  }

  // ln G from the smaller one of both tails. One below the smallest double counts as 0.
  int logTail(double x, double& logarithm) const {
    DensityResult own, other;
    const int status1 = plain(isLargest_ ? DensityMode::Lower : DensityMode::Upper, x, own);
    const int status2 = plain(isLargest_ ? DensityMode::Upper : DensityMode::Lower, x, other);
    if (!(own.probability + other.probability > 0.5)) return std::max({status1, status2, 1});
    logarithm = own.probability < 0.5 ? std::log(own.probability) : std::log1p(-other.probability);
    return 0;
  }

  // n G^(n-1) f
  int density(DensityMode mode, double x, double& value) const {
    const bool logarithmic = mode == DensityMode::LogDensity;
    DensityResult one;
    const int status = plain(logarithmic ? mode : DensityMode::Density, x, one);
    if (status != 0) return status;
    if (one.density == 0 && !logarithmic) {
      value = 0;
      return 0;
    }
    double logG = 0;
    if (const int failed = logTail(x, logG)) return failed;
    const double logFactor = std::log(n_) + (n_ - 1) * logG;
    value = logarithmic ? one.density + logFactor : one.density * std::exp(logFactor);
    return 0;
  }

  // The step of G^n at x for a discrete family: from the larger G down by the mass of one value.
  int mass(DensityMode mode, double x, double& value) const {
    DensityResult one;
    if (const int status = plain(DensityMode::Density, x, one)) return status;
    double step = 0;
    if (one.density > 0) {
      double logG = 0;
      if (const int status = logTail(isLargest_ ? x : x - 1, logG)) return status;
      const double share = std::min(one.density / std::exp(logG), 1.0);
      step = -std::exp(n_ * logG) * std::expm1(n_ * std::log1p(-share));
    }
    if (mode == DensityMode::LogDensity) {
      if (step == 0) return 2;
      step = std::log(step);
    }
    value = step;
    return 0;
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

int compute(const Distribution& distribution, DensityMode mode, double x, DensityResult& result) {
  if (std::isnan(x) || !isAvailable(distribution, mode)) return 2;
  const int status = isExtreme(distribution.extreme())
                         ? Extreme(distribution).compute(mode, x, result)
                         : distribution.routines().ddi(distribution.parameters(), mode, x, result);
  if (status != 0) return status;
  return std::isnan(result.density) || std::isnan(result.probability) ? 2 : 0;
}

}  // namespace

int DISDDI(const Distribution& distribution, DensityMode mode, double x, DensityResult& result,
           Report report) {
  if (distribution.family() == family::multiNormal) {
    const Silence silence(report);
    DISMSG(LibraryMessage::DensityNotAvailable, distribution.family());
    MSGUSE(1);
    return 4;
  }
  if (const int status = checkOneDimensional(distribution, "DISDDI", report)) return status;
  DensityResult found;
  const int status = compute(distribution, mode, x, found);
  if (status == 0) {
    if (wantsDensity(mode)) result.density = found.density;
    if (wantsProbability(mode)) result.probability = found.probability;
  } else if (report == Report::On) {
    reportWithParameters(failureMessage(mode), distribution, x);
    DISMSG(LibraryMessage::OneParameter, parameter::argument, x);
    MSGUSE(0);
  }
  return status;
}

}  // namespace korvelt
