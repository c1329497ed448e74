#include "engine/system/shared_factor.h"

#include <algorithm>
#include <cmath>

#include "distributions/standard_normal.h"

namespace korvelt {
namespace {

constexpr double widest = 10, step = 0.1;
constexpr int count = 201;

double valueOf(int i) { return i * step - widest; }

}  // namespace

SharedFactor::SharedFactor() : likelihoods_(count, 1) {}

void SharedFactor::learn(const std::vector<Part>& parts, double rest) {
  std::vector<double> sums(count);  // each part lies between two of them
  for (const auto& [place, probability] : parts) {
    const double at = std::clamp((place + widest) / step, 0.0, count - 1.001);
    const int i = static_cast<int>(at);
    sums[i] += (i + 1 - at) * probability;
    sums[i + 1] += (at - i) * probability;
  }
  const double deviation = std::max(rest, step);
  for (int i = 0; i < count; ++i) {
    double likelihood = 0;
    for (int k = 0; k < count; ++k) {
      if (sums[k] == 0) continue;
      const double away = (valueOf(i) - valueOf(k)) / deviation;
      likelihood += sums[k] * std::exp(logNormalDensity(away) - logNormalDensity(valueOf(i)));
    }
    likelihoods_[i] *= likelihood / deviation;
  }
}

MonotoneCurve SharedFactor::logLikelihood(double rest) const {
  std::vector<double> places, logs;
  const double deviation = std::max(rest, step);
  for (int i = 0; i < count; ++i) {
    double all = 0, seen = 0;
    for (int k = 0; k < count; ++k) {
      const double density = normalDensity((valueOf(k) - valueOf(i)) / deviation);
      all += density;
      seen += density * likelihoods_[k];
    }
    places.push_back(valueOf(i));
    constexpr double smallest = 1e-300;
    logs.push_back(std::log(std::max(seen / all, smallest)));
  }
  return {std::move(places), std::move(logs)};
}

}  // namespace korvelt
