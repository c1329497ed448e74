// A normal distribution (mu, sigma) of which only the part between two bounds is left.
//
// Everything is computed in standard deviations from mu, and turned so that the lower bound a is
// the one closer to the mean: a + b >= 0. The bounds may be anywhere, also close together or both
// in one tail. There the differences of Phi have no digits left, so probabilities come from the
// integral of
//
//   phi(u + s) = phi(u) exp(-s (u + s / 2))
//
// over the distance s from a bound or from x.
#include <algorithm>

#include "distributions/family_formulas.h"
#include "numerics/tail_integral.h"

namespace korvelt {

namespace {

struct Parameters {
  double mu;
  double sigma;
  double low;
  double up;

  explicit Parameters(Values values)
      : mu(values[0]), sigma(values[1]), low(values[2]), up(values[3]) {}
  bool areUsable() const { return isPositive(sigma) && low < up; }
};

// ln of the integral of exp(-s (u + s / 2)) over s from 0 to `length`, u >= 0
double logSlice(double u, double length) {
  const double exponent = -length * (u + length / 2);
  if (exponent < -1) return std::log(1 / DISMRT(-u) - std::exp(exponent) / DISMRT(-u - length));
  return logTailIntegral(u, 1, length, [u](double s) { return -s * (u + s / 2); });
}

// ln(Phi(v) - Phi(u)) for u < 0 < v
double logAcross(double u, double v) {
  return std::log(0.5 * (std::erf(v / std::numbers::sqrt2) + std::erf(-u / std::numbers::sqrt2)));
}

// A place between the bounds. Each number is exact where the others have lost their digits.
struct Place {
  double fromLow;
  double at;
  double fromUp;
};

// Where the distance of a place is taken from, so that it keeps its digits.
enum class Origin { Low, Mean, Up };

Origin nearestOrigin(const Place& x) {
  if (x.fromLow <= std::min(std::abs(x.at), x.fromUp)) return Origin::Low;
  if (x.fromUp < std::min(std::abs(x.at), x.fromLow)) return Origin::Up;
  return Origin::Mean;
}

struct Truncated {
  bool mirrored;
  double a;
  double b;
  double width;
  double logWhole;  // ln of the probability between the bounds

  explicit Truncated(const Parameters& p)
      : mirrored((p.low - p.mu) + (p.up - p.mu) < 0),
        a((mirrored ? p.mu - p.up : p.low - p.mu) / p.sigma),
        b((mirrored ? p.mu - p.low : p.up - p.mu) / p.sigma),
        width((p.up - p.low) / p.sigma),
        logWhole(a < 0 ? logAcross(a, b) : logNormalDensity(a) + logSlice(a, width)) {}

  // False where the bounds leave nothing that a double could hold.
  bool isUsable() const { return logWhole > guard::logTiny; }

  Place place(const Parameters& p, double x) const {
    const double fromLow = (x - p.low) / p.sigma, fromUp = (p.up - x) / p.sigma;
    const double at = (x - p.mu) / p.sigma;
    return mirrored ? Place{fromUp, -at, fromLow} : Place{fromLow, at, fromUp};
  }
  Place place(Origin origin, double distance) const {
    switch (origin) {
      case Origin::Low:
        return {distance, a + distance, width - distance};
      case Origin::Up:
        return {width + distance, b + distance, -distance};
      case Origin::Mean:
        break;
    }
    return {distance - a, distance, b - distance};
  }
  double value(const Parameters& p, Origin origin, double distance) const {
    const double bound = (origin == Origin::Low) == mirrored ? p.up : p.low;
    const double x =
        (origin == Origin::Mean ? p.mu : bound) + p.sigma * (mirrored ? -distance : distance);
    return std::clamp(x, p.low, p.up);
  }

  // Of the standardised value.
  double logDensity(const Place& x) const { return logNormalDensity(x.at) - logWhole; }
  double logLower(const Place& x) const {
    if (a >= 0) return logNormalDensity(a) + logSlice(a, x.fromLow) - logWhole;
    return x.at > 0 ? logAcross(a, x.at) - logWhole : logSlice(-x.at, x.fromLow) + logDensity(x);
  }
  double logUpper(const Place& x) const {
    return x.at < 0 ? logAcross(x.at, b) - logWhole : logSlice(x.at, x.fromUp) + logDensity(x);
  }
  LogTails tails(const Place& x) const {
    return mirrored ? LogTails{logUpper(x), logLower(x)} : LogTails{logLower(x), logUpper(x)};
  }

  // Where z is, but for the digits that the differences of Phi have lost.
  Place guess(double z) const {
    const double lower = normalProbability(z), upper = normalProbability(-z);
    if (width < 1e-3) return {width * lower, a + width * lower, width * upper};
    const double below = normalProbability(a) * upper + normalProbability(b) * lower;
    const double above = normalProbability(-a) * upper + normalProbability(-b) * lower;
    const double at = below < 0.5 ? DISLNI(std::log(below)) : -DISLNI(std::log(above));
    const double fromLow = std::clamp(at - a, 0.0, width);
    return {fromLow, at, width - fromLow};
  }
};

// The mean of f(s) for a variable s between two bounds with a density like exp(-s (u + s / 2)).
template <typename Function>
double meanOf(double u, double from, double to, Function f) {
  const double quarter = (to - from) / 4;
  double sum = 0, whole = 0;
  for (const double middle : {from + quarter, to - quarter}) {
    for (const auto& [node, weight] : tailRule) {
      for (const double s : {middle - quarter * node, middle + quarter * node}) {
        const double density = weight * std::exp(-s * (u + s / 2));
        sum += density * f(s);
        whole += density;
      }
    }
  }
  return sum / whole;
}

}  // namespace

Status TRNPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::muSigmaLimits && sequence != sequence::muCoVLimits)
    return Status::Failed;
  const std::array values{input[0], deviationOf(sequence, input), input[2], input[3]};
  const Parameters p(values);
  if (!p.areUsable() || !Truncated(p).isUsable()) return Status::Failed;
  parameters = ValueList(values);
  return Status::Ok;
}

// Newton's method for the logarithm of the tail that z lies in.
ValuePlace TRNVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  if (std::isnan(z)) return ValuePlace::None;
  const Truncated t(p);
  if (!t.isUsable()) return ValuePlace::None;
  if (t.mirrored) z = -z;
  const bool below = z <= 0;
  const double wanted = DISLNP(-std::abs(z));

  const Place guess = t.guess(z);
  const Origin origin = nearestOrigin(guess);
  double distance = origin == Origin::Low  ? guess.fromLow
                    : origin == Origin::Up ? -guess.fromUp
                                           : guess.at;
  if (origin == (below ? Origin::Low : Origin::Up) &&
      std::abs(distance) < 1e-6 * std::min(1.0, t.width)) {
    // The density hardly changes from the bound to x.
    const double fromBound = std::exp(wanted - t.logDensity(t.place(origin, 0)));
    distance = below ? fromBound : -fromBound;
  }
  for (int step = 0; step < 50 && (distance != 0 || origin == Origin::Mean); ++step) {
    const Place place = t.place(origin, distance);
    const double logTail = below ? t.logLower(place) : t.logUpper(place);
    const double change =
        (below ? wanted - logTail : logTail - wanted) * std::exp(logTail - t.logDensity(place));
    if (!std::isfinite(change)) return ValuePlace::None;
    // Beside a bound in the logarithm of the distance, which stays on its side.
    distance = origin == Origin::Mean
                   ? distance + change
                   : distance * std::exp(std::clamp(change / distance, -2.0, 2.0));
    if (std::abs(change) <= 1e-8 * std::min(1.0, std::abs(distance))) break;
  }

  x = t.value(p, origin, distance);
  return x == p.low || x == p.up ? ValuePlace::OnBound : ValuePlace::Inside;
}

Status TRNZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < p.up)) return Status::Failed;
  const Truncated t(p);
  if (!t.isUsable()) return Status::Failed;
  z = fractileOfTails(t.tails(t.place(p, x)));
  return Status::Ok;
}

Status TRNDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < p.up)) return densityOutside(mode, x, p.low, result);
  const Truncated t(p);
  if (!t.isUsable()) return Status::Failed;
  const Place place = t.place(p, x);
  return densityInside(
      mode, result, [&] { return t.logDensity(place) - std::log(p.sigma); },
      [&] { return std::exp(t.tails(place).lower); },
      [&] { return std::exp(t.tails(place).upper); });
}

// Over the part of the density that counts, in the distance s from the mean or, in the tail, from
// the bound.
std::optional<double> TRNMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  if (moment == Moment::Median) return {};
  const Truncated t(p);
  if (!t.isUsable()) return notANumber;
  const double origin = std::max(t.a, 0.0);
  const double reach = 90 / (origin + std::sqrt(origin * origin + 90));  // density below exp(-45)
  const double from = std::max(std::min(t.a, 0.0), -reach);
  const double to = std::min(t.a < 0 ? t.b : t.width, reach);
  const double mean = meanOf(origin, from, to, [](double s) { return s; });
  const auto central = [&](int power) {
    return meanOf(origin, from, to, [&](double s) { return std::pow(s - mean, power); });
  };
  const double sign = t.mirrored ? -1 : 1;
  const double deviation = std::sqrt(central(2));
  switch (moment) {
    case Moment::Mean:
      return (t.a < 0 ? p.mu : t.mirrored ? p.up : p.low) + sign * p.sigma * mean;
    case Moment::Deviation:
      return p.sigma * deviation;
    case Moment::Skewness:
      return sign * central(3) / std::pow(deviation, 3);
    default:
      return central(4) / std::pow(deviation, 4);
  }
}

Status TRNZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  const Truncated t(p);
  if (!t.isUsable()) return Status::Failed;
  if (dxdz) *dxdz = p.sigma * std::exp(logNormalDensity(at.z) - t.logDensity(t.place(p, at.x)));
  if (positions.empty()) return Status::Ok;
  const double a = (p.low - p.mu) / p.sigma, b = (p.up - p.mu) / p.sigma;
  const double x = (at.x - p.mu) / p.sigma;
  const double fromLow = (at.x - p.low) / p.sigma, fromUp = (p.up - at.x) / p.sigma;
  const double toLow = std::exp(DISLNP(-at.z) + 0.5 * fromLow * (x + a));
  const double toUp = std::exp(DISLNP(at.z) - 0.5 * fromUp * (x + b));
  double toMu = 1 - toLow - toUp, toSigma = x * toMu + fromLow * toLow - fromUp * toUp;
  deriveToCoV(at, toMu, toSigma);
  return storeDerivatives({toMu, toSigma, toLow, toUp}, positions, dxdp);
}

}  // namespace korvelt
