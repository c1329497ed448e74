// The density is half an ellipse over mean - scale to mean + scale. With t from 0 to 2 pi
//
//   x = mean - scale cos(t / 2),   F(x) = (t - sin t) / (2 pi).
//
// All formulas are for the half below the mean; the other half is its mirror image.
#include "base/messages.h"
#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

struct Parameters {
  double mean;
  double scale;

  explicit Parameters(Values values) : mean(values[0]), scale(values[1]) {}
  bool areUsable() const { return isPositive(scale); }
  // From the nearer bound, for a scale of 1.
  double distance(double x) const {
    return (x < mean ? x - (mean - scale) : (mean + scale) - x) / scale;
  }
  bool supports(double x) const { return distance(x) > 0; }
};

// t - sin t for t from 0 to pi
double segment(double t) {
  if (t > 1) return t - std::sin(t);
  const double square = t * t;
  double sum = 1;
  for (int k = 18; k >= 4; k -= 2) sum = 1 - square / (k * (k + 1)) * sum;
  return t * square / 6 * sum;
}

// ln of the probability below the value at this distance from the lower bound
double logTail(double distance) {
  const double t = 4 * std::asin(std::sqrt(distance / 2));
  if (t < 1e-50) return 3 * std::log(t) - std::log(12 * std::numbers::pi);  // t^3 underflows
  return std::log(segment(t) / (2 * std::numbers::pi));
}

// The t of a fractile z <= 0: Newton's method for the cube root of 6 (t - sin t), which is t but
// for a small part.
double angleOfLower(double z) {
  const double wanted = std::cbrt(12 * std::numbers::pi) * std::exp(DISLNP(z) / 3);
  double t = wanted;
  for (int step = 0; step < 20 && t > 1e-8; ++step) {
    const double root = std::cbrt(6 * segment(t));
    const double sine = std::sin(t / 2);
    const double change = (root - wanted) * root * root / (4 * sine * sine);
    t -= change;
    if (std::abs(change) < 1e-9 * t) break;
  }
  return t;
}

}  // namespace

Status OVAPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::meanScale) return Status::Failed;
  if (!Parameters(input).areUsable()) return Status::Failed;
  parameters = ValueList(input);
  return Status::Ok;
}

ValuePlace OVAVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  const double sine = std::sin(angleOfLower(-std::abs(z)) / 4);
  const double distance = 2 * p.scale * sine * sine;
  return z > 0 ? valueAtDistance(p.mean + p.scale, -distance, x)
               : valueAtDistance(p.mean - p.scale, distance, x);
}

Status OVAZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!p.supports(x)) {
    line("Error from OVAZTV: Oval distribution fractile is", CSDBLT(x, 4),
         "which yields (X-Mean)/Scale)=", CSDBLT((x - p.mean) / p.scale, 4));
    MSGTXT(0, ". This value is restricted to the open interval (-1,1).");
    MSGUSE(Level::Warning);
    return Status::Failed;
  }
  z = DISLNI(logTail(p.distance(x)));
  if (x > p.mean) z = -z;
  return Status::Ok;
}

Status OVADDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!p.supports(x)) return densityOutside(mode, x, p.mean, result);
  const double distance = p.distance(x);
  const double tail = std::exp(logTail(distance));
  return densityInside(
      mode, result,
      [&] {
        return std::log(2 / std::numbers::pi) - std::log(p.scale) +
               0.5 * std::log(distance * (2 - distance));
      },
      [&] { return x < p.mean ? tail : 1 - tail; }, [&] { return x < p.mean ? 1 - tail : tail; });
}

std::optional<double> OVAMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(
      moment,
      {.mean = p.mean, .deviation = p.scale / 2, .skewness = 0, .kurtosis = 2, .median = p.mean});
}

Status OVAZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable() || !p.supports(at.x)) return Status::Failed;
  const double distance = p.distance(at.x);
  if (dxdz) {
    *dxdz =
        std::numbers::pi / 2 * p.scale * normalDensity(at.z) / std::sqrt(distance * (2 - distance));
  }
  return storeDerivatives({1, (at.x - p.mean) / p.scale}, positions, dxdp);
}

}  // namespace korvelt
