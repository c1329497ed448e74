// t = x - mean is Student-t distributed. w = degrees / (degrees + t^2) is a beta variable with the
// shapes degrees / 2 and 1/2, and P(|T| > |t|) is its lower tail.
#include "distributions/family_formulas.h"
#include "distributions/standard_variables.h"
#include "numerics/incomplete_beta.h"
#include "numerics/special_functions.h"

namespace korvelt {

namespace {

struct Parameters {
  double degrees;
  double mean;

  explicit Parameters(Values values) : degrees(values[0]), mean(values[1]) {}
  bool areUsable() const { return isPositive(degrees); }

  // w and what it lacks of 1, also where t^2 would overflow.
  struct Share {
    double w, rest;
  };
  Share share(double t) const {
    const double root = std::sqrt(degrees), length = std::hypot(root, t);
    return {(root / length) * (root / length), (t / length) * (t / length)};
  }
  // ln P(T > t) for t >= 0
  double logTail(double t) const {
    const auto [w, rest] = share(t);
    return logIncompleteBeta(w, rest, degrees / 2, 0.5).lower - ln2;
  }
};

}  // namespace

Status STUPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::degreesMean) return Status::Failed;
  if (!(input[0] >= 2 && input[0] < infinity)) return Status::Failed;
  parameters = ValueList(input);
  return Status::Ok;
}

ValuePlace STUVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  if (z == 0) {
    x = p.mean;
    return ValuePlace::Inside;
  }
  // The fractile of w: Phi is 2 Phi(-|z|) there, and its complement erf(|z| / sqrt(2)).
  const double logOutside = DISLNP(-std::abs(z)) + ln2;
  const double zOfW = logOutside < -ln2
                          ? DISLNI(logOutside)
                          : -DISLNI(std::log(std::erf(std::abs(z) / std::numbers::sqrt2)));
  const double logOdds = betaFromFractile(p.degrees / 2, 0.5, zOfW);
  const double t = std::sqrt(p.degrees) * std::exp(-0.5 * logOdds);
  // The mean is no bound.
  const ValuePlace place = valueAtDistance(p.mean, std::copysign(t, z), x);
  return place == ValuePlace::OnBound ? ValuePlace::Inside : place;
}

Status STUZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !std::isfinite(x)) return Status::Failed;
  const double t = x - p.mean;
  const double logTail = p.logTail(std::abs(t));
  if (!std::isfinite(logTail)) return Status::Failed;
  z = std::copysign(DISLNI(logTail), t);
  return Status::Ok;
}

Status STUDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!(p.areUsable() && p.degrees >= 1)) return Status::Failed;
  if (std::isnan(x)) return Status::Failed;
  const double t = x - p.mean;
  const auto tail = [&](bool beyond) {  // beyond t, seen from the mean
    const double probability = std::exp(p.logTail(std::abs(t)));
    return beyond ? probability : 1 - probability;
  };
  return densityInside(
      mode, result,
      [&] {
        const double ratio = t / std::sqrt(p.degrees);
        return -0.5 * std::log(p.degrees) - DLBETA(0.5, 0.5 * p.degrees) -
               0.5 * (p.degrees + 1) * std::log1p(ratio * ratio);
      },
      [&] { return tail(t < 0); }, [&] { return tail(t >= 0); });
}

std::optional<double> STUMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  const auto [degrees, mean] = p;
  return momentFrom(moment,
                    {.mean = degrees > 1 ? mean : notANumber,
                     .deviation = degrees > 2 ? std::sqrt(degrees / (degrees - 2)) : notANumber,
                     .skewness = 0,
                     .kurtosis = degrees > 4 ? 3 * (degrees - 2) / (degrees - 4) : notANumber,
                     .median = mean});
}

Status STUZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!(p.degrees > 1)) return Status::Failed;
  if (dxdz && slopeFromDensity(STUDDI, at.parameters, at.z, at.x, *dxdz) != Status::Ok)
    return Status::Failed;
  if (positions.empty()) return Status::Ok;
  // t^2 = degrees (1 - w) / w, and w has the shapes m total and (1 - m) total.
  const double t = at.x - p.mean;
  const auto [w, rest] = p.share(t);
  double toDegrees = 0;
  if (t != 0) {
    const double total = 0.5 * p.degrees + 0.5;
    const BetaSlopes logOdds = betaShapeSlopes(0.5 * p.degrees, 0.5, w, rest);
    const double slope = 0.5 * (logOdds.toMean * 0.5 / total + logOdds.toTotal) / total;
    toDegrees = 0.5 * t * (1 / p.degrees - slope);
  }
  return storeDerivatives({toDegrees, 1}, positions, dxdp);
}

}  // namespace korvelt
