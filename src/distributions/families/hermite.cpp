// A variable that is given by four moments: a cubic transformation of a standard normal one, built
// on Hermite polynomials. With c = h3 and d = h4
//
//   p(u) = u + c (u^2 - 1) + d (u^3 - 3u),
//
// a kurtosis above 3 (hardening) has x = mean + deviation kappa p(z), and one below 3 (softening)
// z = p(u) with negative coefficients and x = mean + deviation kappa (u - shift).
#include "distributions/family_formulas.h"
#include "numerics/polynomial_roots.h"

namespace korvelt {

namespace {

class Transformation {
 public:
  Transformation(Values p, int order) : mean_(p[0]), scale_(p[1]) {
    const double skewness = p[2], excess = p[3] - 3;
    if (!isPositive(p[1]) || !isPositive(p[3]) || !std::isfinite(skewness)) {
      scale_ = 0;
    } else if (std::abs(excess) < 1e-6) {
      // The normal distribution, whatever the skewness.
    } else if (excess > 0) {
      d_ = excess / 12 / (1 + std::sqrt(1 + 1.5 * excess));
      c_ = skewness / (6 + 36 * d_);
      scale_ /= std::sqrt(1 + 2 * c_ * c_ + 6 * d_ * d_);
    } else {
      isSoftening_ = true;
      double h3 = skewness / 6, h4 = excess / 24;
      if (order == 2) {
        h4 -= 27 * h4 * h4;
        h3 /= std::abs(1 + 24 * h4);
        scale_ /= std::sqrt(1 + 10 * h3 * h3 + 42 * h4 * h4);
        shift_ = 6 * h3 * h4;
      }
      c_ = -h3;
      d_ = -h4;
    }
  }

  bool isUsable() const { return scale_ > 0; }
  double value(double normalised) const { return mean_ + scale_ * (normalised - shift_); }
  double normalised(double x) const { return (x - mean_) / scale_ + shift_; }
  double scale() const { return scale_; }
  bool isSoftening() const { return isSoftening_; }
  bool isNormal() const { return d_ == 0; }

  double polynomial(double u) const { return u + c_ * (u * u - 1) + d_ * u * (u * u - 3); }
  double slope(double u) const { return 1 + 2 * c_ * u + 3 * d_ * (u * u - 1); }

  // The u with polynomial(u) = value, where the polynomial grows everywhere.
  Status solve(double value, double& u) const {
    if (isNormal()) {
      u = value;
      return Status::Ok;
    }
    const auto roots = GRCUB3(c_ / d_, (1 - 3 * d_) / d_, (-c_ - value) / d_);
    if (roots[1].imag() == 0) return Status::Failed;
    u = roots[0].real();
    return std::isfinite(u) ? Status::Ok : Status::Failed;
  }

 private:
  double mean_;
  double scale_;  // the deviation times kappa
  double c_ = 0;
  double d_ = 0;
  double shift_ = 0;
  bool isSoftening_ = false;
};

}  // namespace

Status HERPAR(int sequence, Values input, ValueList& parameters) {
  double deviation = input[1], skewness = input[2], kurtosis = input[3];
  if (sequence == sequence::centralMoments) {
    const double variance = input[1];
    deviation = std::sqrt(variance);
    skewness = input[2] / variance / deviation;
    kurtosis = input[3] / variance / variance;
  } else if (sequence != sequence::moments) {
    return Status::Failed;
  }
  if (!isPositive(deviation) || !isPositive(kurtosis)) return Status::Failed;
  parameters = {input[0], deviation, skewness, kurtosis};
  return Status::Ok;
}

ValuePlace HERVTZ(Values parameters, int order, double z, double& x) {
  const Transformation t(parameters, order);
  if (!t.isUsable()) return ValuePlace::None;
  double u = t.polynomial(z);
  if (t.isSoftening() && t.solve(z, u) != Status::Ok) return ValuePlace::None;
  if (!std::isfinite(u)) return ValuePlace::None;
  x = t.value(u);
  return ValuePlace::Inside;
}

Status HERZTV(Values parameters, int order, double x, double& z) {
  const Transformation t(parameters, order);
  if (!t.isUsable()) return Status::Failed;
  const double u = t.normalised(x);
  if (!t.isSoftening()) return t.solve(u, z);
  const double fractile = t.polynomial(u);
  if (!std::isfinite(fractile)) return Status::Failed;
  z = fractile;
  return Status::Ok;
}

Status HERDDI(Values parameters, int order, DensityMode mode, double x, DensityResult& result) {
  const Transformation t(parameters, order);
  if (!t.isUsable()) return Status::Failed;
  double z = 0;
  if (HERZTV(parameters, order, x, z) != Status::Ok || std::isnan(z)) return Status::Failed;
  const double slope = t.isSoftening() ? t.slope(t.normalised(x)) : 1 / t.slope(z);
  if (!(slope > 0)) return Status::Failed;
  return densityInside(
      mode, result, [&] { return logNormalDensity(z) + std::log(slope / t.scale()); },
      [&] { return normalProbability(z); }, [&] { return normalProbability(-z); });
}

// Only what the transformation gives exactly.
std::optional<double> HERMOM(Values parameters, Moment moment) {
  const Transformation t(parameters, 1);
  if (!t.isUsable()) return notANumber;
  if (moment == Moment::Mean && !t.isSoftening()) return parameters[0];
  if (moment == Moment::Deviation && !t.isSoftening()) return parameters[1];
  if (moment == Moment::Skewness && t.isNormal()) return 0;
  if (moment == Moment::Kurtosis && t.isNormal()) return 3;
  return {};
}

}  // namespace korvelt
