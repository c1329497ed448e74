// The inverse Gauss distribution of y = x - low, with mean ksi and shape lambda. All that it needs
// follows from two numbers, c = sqrt(ksi / lambda) and
//
//   f = sqrt(lambda / y) (y / ksi - 1) = (2 / c) sinh(ln(y / ksi) / 2),
//
// which is nearly a standard normal variable when the coefficient of variation c is small. With
// g = sqrt(f^2 + 4 / c^2) and R(u) = (1 - Phi(u)) / phi(u)
//
//   F = phi(f) (R(-f) + R(g)),   1 - F = phi(f) (R(f) - R(g)).
#include <algorithm>

#include "distributions/family_formulas.h"
#include "numerics/tail_integral.h"

namespace korvelt {

namespace {

// ln(R(f) - R(f + difference))
double logMillsDifference(double f, double difference) {
  if (difference > 0.1 * (1 + std::abs(f)))
    return std::log(1 / DISMRT(-f) - 1 / DISMRT(-f - difference));
  // R(u) is the integral of exp(-u s - s^2 / 2) from 0 on.
  return logTailIntegral(f, 1, infinity, [=](double s) {
    return -s * (f + s / 2) + std::log(-std::expm1(-difference * s));
  });
}

struct Parameters {
  double ksi;
  double lambda;
  double low;
  double c;

  explicit Parameters(Values values)
      : ksi(values[0]), lambda(values[1]), low(values[2]), c(std::sqrt(ksi / lambda)) {}
  bool areUsable() const { return isPositive(ksi) && isPositive(lambda) && isPositive(c); }

  double fAt(double x) const { return 2 / c * std::sinh(0.5 * std::log((x - low) / ksi)); }
  double distance(double f) const { return ksi * std::exp(2 * std::asinh(0.5 * c * f)); }
  double g(double f) const { return std::hypot(f, 2 / c); }

  // Of the two logarithms only the one is set that has the digits; the other is 0.
  LogTails tails(double f) const {
    const double logDensity = logNormalDensity(f);
    if (logDensity == -infinity) return f < 0 ? LogTails{-infinity, 0} : LogTails{0, -infinity};
    if (f <= 0) {
      const double lower = logDensity + std::log(1 / DISMRT(f) + 1 / DISMRT(-g(f)));
      if (lower < -ln2) return {lower, 0};
    }
    const double difference = f > 0 ? 4 / (c * c) / (g(f) + f) : g(f) - f;
    return {0, logDensity + logMillsDifference(f, difference)};
  }
};

double probability(double logTail, double otherLogTail) {
  return logTail < 0 ? std::exp(logTail) : -std::expm1(otherLogTail);
}

}  // namespace

Status IGAPAR(int sequence, Values input, ValueList& parameters) {
  const double low = input[2];
  double ksi = input[0], lambda = input[1];
  if (sequence == sequence::meanDeviationLow || sequence == sequence::meanCoVLow) {
    ksi = input[0] - low;
    const double cov = deviationOf(sequence, input) / ksi;
    if (!isPositive(cov)) return Status::Failed;
    lambda = ksi / (cov * cov);
  } else if (sequence != sequence::ksiLambdaLow) {
    return Status::Failed;
  }
  const std::array values{ksi, lambda, low};
  if (!Parameters(values).areUsable()) return Status::Failed;
  parameters = ValueList(values);
  return Status::Ok;
}

// Newton's method in f, whose fractile is nearly f itself. F lies between Phi(f) and 2 Phi(f).
ValuePlace IGAVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  if (!std::isfinite(z)) return ValuePlace::None;
  double least = -halfNormalFractile(-z), most = z;
  double f = p.c < 1 ? most : least;
  for (int step = 0; step < 100; ++step) {
    const double at = fractileOfTails(p.tails(f));
    (at > z ? most : least) = f;
    // The density of f is phi(f) (1 - f / g(f)).
    const double share = f > 0 ? 4 / (p.c * p.c) / (p.g(f) + f) / p.g(f) : 1 - f / p.g(f);
    double next = f - (at - z) * std::exp(0.5 * (f - at) * (f + at)) / share;
    const bool inside = next >= least && next <= most;
    if (!inside) next = 0.5 * (least + most);
    const double change = std::abs(next - f);
    f = next;
    if (inside && change <= 1e-8 * std::min(1.0, p.g(f))) break;
  }
  return valueAtDistance(p.low, p.distance(f), x);
}

Status IGAZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  z = fractileOfTails(p.tails(p.fAt(x)));
  return Status::Ok;
}

Status IGADDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double f = p.fAt(x);
  return densityInside(
      mode, result,
      [&] { return 0.5 * std::log(p.lambda) - 1.5 * std::log(x - p.low) + logNormalDensity(f); },
      [&] {
        const LogTails tails = p.tails(f);
        return probability(tails.lower, tails.upper);
      },
      [&] {
        const LogTails tails = p.tails(f);
        return probability(tails.upper, tails.lower);
      });
}

std::optional<double> IGAMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(moment, {.mean = p.low + p.ksi,
                             .deviation = p.ksi * p.c,
                             .skewness = 3 * p.c,
                             .kurtosis = 3 + 15 * p.c * p.c});
}

}  // namespace korvelt
