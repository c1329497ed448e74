#pragma once

#include <array>
#include <cmath>
#include <map>

#include "numerics/constants.h"

namespace korvelt {

// What one stage of a computation keeps of a smooth function of one number that takes long, such as
// the logarithm of a damage against that of a stress:
//
//   KeptFunction<DamageInputs> logDamage;
//   const double y = logDamage.of(inputs, x, [&](double at) { return logDamageOf(inputs, at); });
//
// `Key` holds all other inputs. Whoever asks often with the same ones gets values from polynomials
// through some that were computed. Their error is about 1e-12, and hardly ever above 1e-11.
template <typename Key>
class KeptFunction {
 public:
  template <typename Compute>
  double of(const Key& key, double x, const Compute& compute) {
    constexpr int often = 100;
    if (!(key == key_)) {
      *this = {};
      key_ = key;
    }
    if (x == x_) return y_;
    x_ = x;
    y_ = ++asked_ > often && std::isfinite(x) ? interpolate(x / step, compute) : notANumber;
    if (!std::isfinite(y_)) y_ = compute(x);
    return y_;
  }

 private:
  static constexpr double step = 1.0 / 64;

  // Through the values at the 12 nearest steps, by Neville's scheme. No number where the function
  // isn't smooth enough: there the polynomials without the first and without the last one differ.
  template <typename Compute>
  double interpolate(double place, const Compute& compute) {
    std::array<double, 12> y;
    const double first = std::floor(place) - 5;
    for (int i = 0; i < 12; ++i) {
      const auto [known, isNew] = atSteps_.try_emplace(first + i);
      if (isNew) known->second = compute((first + i) * step);
      y[i] = known->second;
    }
    for (int span = 1; span < 11; ++span)
      for (int i = 0; i + span < 12; ++i) y[i] += (place - first - i) * (y[i + 1] - y[i]) / span;
    const double difference = y[1] - y[0];
    return std::abs(difference) < 1e-12 ? y[0] + (place - first) * difference / 11 : notANumber;
  }

  Key key_{};
  long asked_ = 0;
  double x_ = notANumber, y_ = notANumber;  // the last ones
  std::map<double, double> atSteps_;        // by the number of the step
};

}  // namespace korvelt
