#include "engine/system/weighted_lines.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "numerics/vectors.h"

namespace korvelt {

void moveCoordinates(const std::vector<int>& from, const std::vector<int>& places, std::size_t size,
                     std::vector<double>& v) {
  const std::vector<double> last = std::exchange(v, std::vector<double>(size));
  for (std::size_t i = 0; i < places.size(); ++i) v[places[i]] = last[from[i]];
}

WeightedLines::WeightedLines(std::vector<double> direction, std::vector<int> coordinates)
    : along_(std::move(direction)), none_(along_.size()), coordinates_(std::move(coordinates)) {}

void WeightedLines::draw(const Centre& centre, int count) {
  drawn_.push_back({centre, count});
  for (std::size_t i = 0; i < size(); ++i) excess_[i] += excessOf(drawn_.back(), lines_[i].across);
  for (int i = 0; i < count; ++i) {
    std::vector<double>& v = lines_.emplace_back(ParallelLines{along_, centre.v, none_}).across;
    for (const int k : coordinates_) v[k] += centre.spreads[k] * random_.RNDNOR();
    DAXPY(-DDOT(v, along_), along_, v);
    double& excess = excess_.emplace_back(0);
    for (const Drawn& each : drawn_) excess += excessOf(each, v);
  }
}

double WeightedLines::excessOf(const Drawn& around, Numbers v) const {
  double log = 0;
  for (const int k : coordinates_) {
    const double spread = around.centre.spreads[k], along = along_[k],
                 off = (v[k] - around.centre.v[k]) / spread;
    log += (v[k] * v[k] - off * off) / 2 - (1 - along * along) * std::log(spread);
  }
  return around.count * std::exp(log);
}

WeightedLines::Sum WeightedLines::sum(Numbers integrals) const {
  Sum result{.counting = {none_, std::vector<double>(none_.size(), 1)}};
  auto& [middle, spreads] = result.counting;
  double total = 0, squares = 0;
  std::vector<double> farOut = none_;
  for (std::size_t i = 0; i < size(); ++i) {
    const double part = integrals[i] * weightOf(i);
    const std::vector<double>& v = lines_[i].across;
    total += part;
    squares += part * part;
    for (const int k : coordinates_) {
      middle[k] += part * v[k];
      farOut[k] += part * v[k] * v[k];
    }
  }
  if (total == 0) return result;
  DSCAL(1 / total, middle);
  result.log = std::log(total);
  result.error = std::sqrt(squares) / total;
  // A few lines tell little of how far those that count lie apart.
  constexpr double wider = 1.2, least = 0.2;
  const double unknown = result.error * result.error;
  for (const int k : coordinates_) {
    const double variance = farOut[k] / total - middle[k] * middle[k];
    // Across lines that aren't parallel to an axis all must be alike.
    if (along_[k] == 0) spreads[k] = std::max(least, std::sqrt(std::lerp(variance, 1.0, unknown)));
    spreads[k] *= wider;
  }
  return result;
}

void WeightedLines::move(const std::vector<int>& places, std::size_t size) {
  const auto moveOne = [&](std::vector<double>& v) {
    moveCoordinates(coordinates_, places, size, v);
  };
  for (std::vector<double>* each : {&along_, &none_}) moveOne(*each);
  for (ParallelLines& each : lines_) {
    moveOne(each.across);
    each.along = along_;
    each.aside = none_;
  }
  for (Drawn& each : drawn_) {
    moveOne(each.centre.v);
    moveOne(each.centre.spreads);
  }
  coordinates_ = places;
}

}  // namespace korvelt
