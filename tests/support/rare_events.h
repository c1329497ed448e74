// How likely rare events are, for tests of whoever computes that otherwise: by samples of standard
// normal numbers, most of them from where the events happen. Nothing here searches for a point or
// replaces a surface by a plane.
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <numeric>
#include <random>
#include <span>
#include <vector>

#include "distributions/standard_normal.h"

namespace korvelt {

class RareEvents {
 public:
  // Fills for each event the logarithm of its probability, given the numbers `u`.
  using Chances = std::function<void(std::span<const double> u, std::span<double> logChances)>;

  // The first samples lie around the medians, up to far away; the next ones around those that have
  // counted most, for each event.
  RareEvents(int numbers, int events, const Chances& chances, int samples = 250)
      : logProbabilities_(events), errors_(events) {
    for (const double spread : {1.0, 2.0, 3.0})
      centres_.push_back({std::vector<double>(numbers), spread});
    constexpr int rounds = 6;
    std::size_t done = 0;
    for (int round = 0; round < rounds; ++round) {
      for (; done < centres_.size(); ++done)
        for (int i = 0; i < samples; ++i) draw(centres_[done], events, chances);
      logExcess_.clear();
      for (const Sample& each : samples_) logExcess_.push_back(std::log(excessAt(each.u)));
      std::vector<Centre> next;
      for (int event = 0; event < events; ++event) next.push_back(sum(event));
      if (round + 1 < rounds) std::ranges::move(next, std::back_inserter(centres_));
    }
  }

  double logProbability(int event) const { return logProbabilities_[event]; }
  double relativeError(int event) const { return errors_[event]; }

 private:
  struct Centre {
    std::vector<double> u;
    double spread;
  };
  struct Sample {
    std::vector<double> u, logChances;
  };

  void draw(const Centre& centre, int events, const Chances& chances) {
    Sample& made = samples_.emplace_back(centre.u, std::vector<double>(events));
    for (double& u : made.u) u += centre.spread * normal_(random_);
    chances(made.u, made.logChances);
  }

  // How much more often the samples lie here than standard normal numbers do.
  double excessAt(std::span<const double> u) const {
    const double square = std::inner_product(u.begin(), u.end(), u.begin(), 0.0);
    double excess = 0;
    for (const auto& [centre, spread] : centres_) {
      double distance = 0;
      for (std::size_t i = 0; i < u.size(); ++i)
        distance += (u[i] - centre[i]) * (u[i] - centre[i]);
      excess += std::exp((square - distance / (spread * spread)) / 2) / std::pow(spread, u.size());
    }
    return excess / static_cast<double>(centres_.size());
  }

  // Sets the probability of an event, and returns where it happens.
  Centre sum(int event) {
    double largest = -std::numeric_limits<double>::infinity();
    std::vector<double> logWeights(samples_.size());
    for (std::size_t k = 0; k < samples_.size(); ++k) {
      logWeights[k] = samples_[k].logChances[event] - logExcess_[k];
      largest = std::max(largest, logWeights[k]);
    }
    Centre middle{std::vector<double>(centres_[0].u.size()), 1.2};
    logProbabilities_[event] = largest;
    if (!std::isfinite(largest)) return middle;
    double total = 0, squares = 0;
    for (std::size_t k = 0; k < samples_.size(); ++k) {
      const double weight = std::exp(logWeights[k] - largest);
      total += weight;
      squares += weight * weight;
      for (std::size_t i = 0; i < middle.u.size(); ++i) middle.u[i] += weight * samples_[k].u[i];
    }
    for (double& u : middle.u) u /= total;
    logProbabilities_[event] += std::log(total / static_cast<double>(samples_.size()));
    errors_[event] = std::sqrt(squares) / total;
    return middle;
  }

  std::mt19937 random_{7};
  std::normal_distribution<double> normal_;
  std::vector<Centre> centres_;
  std::vector<Sample> samples_;
  std::vector<double> logExcess_;  // at each of them
  std::vector<double> logProbabilities_, errors_;
};

}  // namespace korvelt
