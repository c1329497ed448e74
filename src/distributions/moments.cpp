#include <algorithm>
#include <array>
#include <cmath>

#include "distributions/distribution.h"
#include "distributions/extremes.h"
#include "distributions/families.h"
#include "distributions/family_formulas.h"
#include "distributions/library_messages.h"
#include "distributions/tables.h"
#include "numerics/adaptive_integral.h"
#include "numerics/constants.h"

namespace korvelt {

namespace {

// The means of u, u^2, ... for u = (x - center) / scale, as sums over values of x.
struct PowerMeans {
  double center = 0;
  double scale = 1;
  std::array<double, 5> sums{};        // sums[0]: of the weights
  std::array<double, 5> magnitudes{};  // the same of |u|^k

  double scaled(double x) const { return (x - center) / scale; }

  // Returns how much the highest wanted power got, in parts of what it has.
  double add(double x, double weight, int power) {
    double term = weight;
    sums[0] += term;
    magnitudes[0] += term;
    for (int k = 1; k <= power; ++k) {
      term *= scaled(x);
      sums[k] += term;
      magnitudes[k] += std::abs(term);
    }
    return std::abs(term) / magnitudes[power];
  }

  double mean(int power) const { return sums[power] / sums[0]; }

  // From moments around the center to moments around the mean. False when there is no spread.
  bool moment(Moment which, double& value) const {
    const double m = mean(1);
    if (which == Moment::Mean) {
      value = center + scale * m;
      return true;
    }
    const double variance = mean(2) - m * m;
    if (!(variance > 0)) return false;
    if (which == Moment::Deviation) {
      value = scale * std::sqrt(variance);
    } else if (which == Moment::Skewness) {
      value = (mean(3) - 3 * m * mean(2) + 2 * m * m * m) / (variance * std::sqrt(variance));
    } else {
      value = (mean(4) - 4 * m * mean(3) + 6 * m * m * mean(2) - 3 * m * m * m * m) /
              (variance * variance);
    }
    return true;
  }
};

// Middle and half distance of the values at the fractiles -z and z, for numbers of order 1.
Status setScale(const Distribution& distribution, double z, PowerMeans& means) {
  double below = 0, above = 0;
  if (DISVTZ(distribution, -z, below, Report::Off) != Status::Ok ||
      DISVTZ(distribution, z, above, Report::Off) != Status::Ok)
    return Status::Failed;
  means.center = below + 0.5 * (above - below);
  means.scale = 0.5 * (above - below);
  return Status::Ok;
}

// Adds x(z)^k phi(z) at z = first, first + step, ... until nothing more comes. Fails when it
// doesn't end, so that the moment doesn't exist.
Status addTail(const Distribution& distribution, double first, double step, int power,
               PowerMeans& means) {
  constexpr double farthest = 36;
  for (double z = first; std::abs(z) <= farthest; z += step) {
    double x = 0;
    if (DISVTZ(distribution, z, x, Report::Off) != Status::Ok) return Status::Failed;
    const double share = means.add(x, std::exp(-0.5 * z * z), power);
    if (std::abs(z) > 8 && share < 1e-20) return Status::Ok;
  }
  return Status::Failed;
}

// The trapezoidal rule in z, which converges faster than any power of the step for smooth x(z).
Status integrateMoment(const Distribution& distribution, Moment moment, double& value) {
  const int power = highestPower(moment);
  PowerMeans means;
  means.scale = 0;
  // Where a bound holds most of the probability, only values further out differ from it.
  for (double z = 1; z <= 8 && means.scale == 0; z *= 2)
    if (setScale(distribution, z, means) != Status::Ok) return Status::Failed;
  if (means.scale == 0 && moment == Moment::Mean) {
    value = means.center;
    return Status::Ok;
  }
  if (!(means.scale > 0)) return Status::Failed;
  // Not finer than the last digits of the values, which a narrow distribution far from 0 feels.
  const double tolerance = std::max(1e-10, guard::epsilon * std::abs(means.center) / means.scale);
  PowerMeans before = means;
  for (double step = 0.5; step >= 1.0 / 1024; step /= 2) {
    // First all multiples of the step, then those between the former ones.
    const bool isFirst = step == 0.5;
    const double stride = isFirst ? step : 2 * step;
    if (addTail(distribution, isFirst ? 0 : step, stride, power, means) != Status::Ok ||
        addTail(distribution, -step, -stride, power, means) != Status::Ok)
      return Status::Failed;
    bool converged = !isFirst;
    for (int k = 1; k <= power; ++k) {
      const double change = std::abs(means.mean(k) - before.mean(k));
      if (!(change * means.sums[0] <= tolerance * means.magnitudes[k])) converged = false;
    }
    if (converged) return means.moment(moment, value) ? Status::Ok : Status::Failed;
    before = means;
  }
  return Status::Failed;
}

// The same over the values of a spline, from one of these fractiles to the next. Its density may be
// next to 0 between two tops, and there the value jumps with z.
Status integrateSpline(const Distribution& distribution, Moment moment, double& value) {
  constexpr double accuracy = 1e-10;
  constexpr std::array fractiles{-8, -4, -2, -1, 0, 1, 2, 4, 8};
  std::array<double, fractiles.size()> ends;
  for (std::size_t i = 0; i < ends.size(); ++i)
    if (DISVTZ(distribution, fractiles[i], ends[i], Report::Off) != Status::Ok)
      return Status::Failed;
  PowerMeans means;
  means.center = ends[4];  // the median, so that no part has values on both sides of it
  means.scale = 0.5 * (ends[5] - ends[3]);
  if (!(means.scale > 0)) return Status::Failed;
  for (int power = 0; power <= highestPower(moment); ++power) {
    const auto density = [&](double u) {
      DensityResult at;
      if (DISDDI(distribution, DensityMode::Density, means.center + means.scale * u, at,
                 Report::Off) != Status::Ok)
        return notANumber;
      return means.scale * at.density * std::pow(u, power);
    };
    for (std::size_t i = 1; i < ends.size(); ++i) {
      double part = 0;
      if (integrate(density, means.scaled(ends[i - 1]), means.scaled(ends[i]), {}, accuracy,
                    part) != Integration::Done)
        return Status::Failed;
      means.sums[power] += part;
    }
  }
  return means.moment(moment, value) ? Status::Ok : Status::Failed;
}

// The sum over the values of a discrete variable. Of very many values every m-th will do, because
// their probabilities change slowly.
Status sumMoment(const Distribution& distribution, Moment moment, double& value) {
  constexpr double everything = 37;
  constexpr double valuesInScale = 20;
  PowerMeans means;
  double first = 0, last = 0;
  if (setScale(distribution, 1, means) != Status::Ok ||
      DISVTZ(distribution, -everything, first, Report::Off) != Status::Ok ||
      DISVTZ(distribution, everything, last, Report::Off) != Status::Ok)
    return Status::Failed;
  means.scale = std::max(means.scale, 1.0);  // nearly all of the probability may be at one value
  if (means.scale < 1e-11 * means.center)
    return Status::Failed;  // the values have no digits left to differ in
  const double stride = std::max(1.0, std::floor(means.scale / valuesInScale));
  const double count = std::floor((last - first) / stride);
  for (double i = 0; i <= count; ++i) {
    const double x = first + i * stride;
    DensityResult mass;
    if (DISDDI(distribution, DensityMode::Density, x, mass, Report::Off) != Status::Ok)
      return Status::Failed;
    means.add(x, mass.density, highestPower(moment));
  }
  return means.moment(moment, value) ? Status::Ok : Status::Failed;
}

Status compute(const Distribution& distribution, Moment moment, double& value) {
  const FamilyRoutines& routines = distribution.routines();
  if (routines.mom && !isExtreme(distribution.extreme())) {
    const std::optional<double> found = routines.mom(distribution.parameters(), moment);
    if (found) {
      value = *found;
      return Status::Ok;
    }
  }
  if (moment == Moment::Median) return DISVTZ(distribution, 0, value, Report::Off);
  if (distribution.family() == family::spline) return integrateSpline(distribution, moment, value);
  return DISPRP(distribution.family(), FamilyProperty::Discrete)
             ? sumMoment(distribution, moment, value)
             : integrateMoment(distribution, moment, value);
}

}  // namespace

Status DISMOM(const Distribution& distribution, Moment moment, double& value) {
  if (!isOneDimensional(distribution, "DISMOM", Report::On)) return Status::Failed;
  std::optional<double>& known = distribution.knownMoment(moment);
  if (!known) {
    double found = 0;
    if (compute(distribution, moment, found) != Status::Ok || !std::isfinite(found))
      return Status::Failed;
    known = found;
  }
  value = *known;
  return Status::Ok;
}

Status DISMOM(const Distribution& distribution, std::span<double> means) {
  if (distribution.family() == family::multiNormal) return MNOMOM(distribution.parameters(), means);
  return means.size() == 1 ? DISMOM(distribution, Moment::Mean, means[0]) : Status::Failed;
}

}  // namespace korvelt
