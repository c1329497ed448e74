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
  if (exponent < -1) {
    return std::log(1 / DISMRT(-u) - std::exp(exponent) / DISMRT(-u - length));
  }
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

}  // namespace

int TRNPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::muSigmaLimits && sequence != sequence::muCoVLimits) return 2;
  const std::array values{input[0], deviationOf(sequence, input), input[2], input[3]};
  const Parameters p(values);
  if (!p.areUsable() || !Truncated(p).isUsable()) return 1;
  parameters = ValueList(values);
  return 0;
}

// Newton's method for the logarithm of the tail that z lies in. x is sought as a distance d from
// the nearest of the bounds and the mean, so that it keeps its digits there.
int TRNVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  if (std::isnan(z)) return 2;
  const Truncated t(p);
  if (!t.isUsable()) return 1;
  if (t.mirrored) z = -z;
  const bool below = z <= 0;
  const double wanted = DISLNP(-std::abs(z));

  Place place = t.guess(z);
  enum { low, mean, up } from = mean;
  if (place.fromLow <= std::min(std::abs(place.at), place.fromUp)) from = low;
  if (place.fromUp < std::min(std::abs(place.at), place.fromLow)) from = up;
  double d = from == low ? place.fromLow : from == up ? -place.fromUp : place.at;
  if (from == (below ? low : up) && std::abs(d) < 1e-6 * std::min(1.0, t.width)) {
    // The density hardly changes from the bound to x.
    const Place bound = below ? Place{0, t.a, t.width} : Place{t.width, t.b, 0};
    d = std::copysign(std::exp(wanted - t.logDensity(bound)), below ? 1.0 : -1.0);
  }
  for (int step = 0; step < 50 && (d != 0 || from == mean); ++step) {
    place = from == low  ? Place{d, t.a + d, t.width - d}
            : from == up ? Place{t.width + d, t.b + d, -d}
                         : Place{d - t.a, d, t.b - d};
    const double logTail = below ? t.logLower(place) : t.logUpper(place);
    const double change =
        (below ? wanted - logTail : logTail - wanted) * std::exp(logTail - t.logDensity(place));
    if (!std::isfinite(change)) return 2;
    d = from == mean ? d + change : d * std::exp(std::clamp(change / d, -2.0, 2.0));
    if (std::abs(change) <= 1e-8 * std::min(1.0, std::abs(d))) break;
  }

  if (t.mirrored) d = -d;
  const bool fromLow = from == (t.mirrored ? up : low);
  const double anchor = from == mean ? p.mu : fromLow ? p.low : p.up;
  const double value = std::clamp(anchor + p.sigma * d, p.low, p.up);
  x = value;
  return value == p.low || value == p.up ? -1 : 0;
}

int TRNZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < p.up)) return 1;
  const Truncated t(p);
  if (!t.isUsable()) return 1;
  z = fractileOfTails(t.tails(t.place(p, x)));
  return 0;
}

int TRNDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  if (!(x > p.low && x < p.up)) return densityOutside(mode, x, p.low, result);
  const Truncated t(p);
  if (!t.isUsable()) return 1;
  const Place place = t.place(p, x);
  return densityInside(
      mode, result, [&] { return t.logDensity(place) - std::log(p.sigma); },
      [&] { return std::exp(t.tails(place).lower); },
      [&] { return std::exp(t.tails(place).upper); });
}

// Integrates over the part of the density that counts, in the distance s from the mean or, in the
// tail, from the bound.
int TRNMOM(Values parameters, Moment moment, double& value) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  if (moment == Moment::Median) return 3;
  const Truncated t(p);
  if (!t.isUsable()) return 1;
  const double origin = std::max(t.a, 0.0);
  const double reach = 90 / (origin + std::sqrt(origin * origin + 90));  // density below exp(-45)
  const double from = std::max(std::min(t.a, 0.0), -reach);
  const double to = std::min(t.a < 0 ? t.b : t.width, reach);
  const double quarter = (to - from) / 4;
  const auto integral = [&](auto function) {
    double sum = 0;
    for (const double middle : {from + quarter, to - quarter}) {
      for (const auto& [node, weight] : tailRule) {
        for (const double s : {middle - quarter * node, middle + quarter * node}) {
          sum += weight * std::exp(-s * (origin + s / 2)) * function(s);
        }
      }
    }
    return sum;
  };
  const double whole = integral([](double) { return 1; });
  const double mean = integral([](double s) { return s; }) / whole;
  const auto central = [&](int power) {
    return integral([&](double s) { return std::pow(s - mean, power); }) / whole;
  };
  const double sign = t.mirrored ? -1 : 1;
  const double deviation = std::sqrt(central(2));
  switch (moment) {
    case Moment::Mean:
      value = (t.a < 0 ? p.mu : t.mirrored ? p.up : p.low) + sign * p.sigma * mean;
      break;
    case Moment::Deviation:
      value = p.sigma * deviation;
      break;
    case Moment::Skewness:
      value = sign * central(3) / std::pow(deviation, 3);
      break;
    default:
      value = central(4) / std::pow(deviation, 4);
      break;
  }
  return 0;
}

int TRNZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
           std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return 1;
  const Truncated t(p);
  if (!t.isUsable()) return 1;
  if (dxdz) {
    *dxdz = p.sigma * std::exp(logNormalDensity(at.z) - t.logDensity(t.place(p, at.x)));
  }
  if (positions.empty()) return 0;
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
