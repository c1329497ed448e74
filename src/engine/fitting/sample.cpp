#include "engine/fitting/sample.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace korvelt {
namespace {

double medianOf(std::span<const double> values, std::span<const double> weights, double total) {
  double running = 0;
  std::size_t before = values.size();  // the last point so far that has a weight
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (running + weights[i] > 0.5 * total) {
      if (before == values.size()) return values[i];
      const double share = (0.5 * total - running) / weights[i];
      return values[before] + (values[i] - values[before]) * share;
    }
    running += weights[i];
    if (weights[i] > 0) before = i;
  }
  return values.back();
}

}  // namespace

WeightedMoments PIFTST(std::span<const double> values, std::span<const double> weights) {
  WeightedMoments moments;
  if (values.empty()) return moments;
  const double total = std::accumulate(weights.begin(), weights.end(), 0.0);
  const auto average = [&](auto&& of) {
    double sum = 0;
    for (std::size_t i = 0; i < values.size(); ++i) sum += weights[i] * of(values[i]);
    return sum / total;
  };
  moments.smallest = values.front();
  moments.largest = values.back();
  moments.median = medianOf(values, weights, total);
  // About the first value, so that a large mean costs no digits.
  moments.mean = values[0] + average([&](double x) { return x - values[0]; });
  moments.deviation = std::sqrt(average([&](double x) { return std::pow(x - moments.mean, 2); }));
  if (moments.smallest == moments.largest) moments.deviation = 0;
  if (moments.deviation > 0) {
    const auto standardised = [&](double x) { return (x - moments.mean) / moments.deviation; };
    moments.skewness = average([&](double x) { return std::pow(standardised(x), 3); });
    moments.kurtosis = average([&](double x) { return std::pow(standardised(x), 4); });
  }
  return moments;
}

void PIFTSO(std::vector<double>& values, std::vector<double>& companion,
            std::vector<double>& another) {
  std::vector<std::size_t> order(values.size());
  std::iota(order.begin(), order.end(), std::size_t{0});
  std::ranges::stable_sort(order, {}, [&](std::size_t i) { return values[i]; });
  const auto reorder = [&](std::vector<double>& numbers) {
    std::vector<double> sorted;
    if (numbers.empty()) return;
    for (const std::size_t i : order) sorted.push_back(numbers[i]);
    numbers = std::move(sorted);
  };
  reorder(companion);
  reorder(another);
  reorder(values);
}

}  // namespace korvelt
