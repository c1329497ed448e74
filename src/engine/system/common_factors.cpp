// Factor analysis by alternating least squares: each variable in turn gets the shares that suit its
// correlations with the others. Where there are few factors among many variables this converges
// fast, and as correlations with itself are left out, it finds what a variable has of its own.
#include "engine/system/common_factors.h"

#include <algorithm>
#include <cmath>

#include "numerics/linear_systems.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

class FactorSearch {
 public:
  explicit FactorSearch(const Matrix& correlations)
      : correlations_(correlations), n_(correlations.columns()) {}

  std::optional<CommonFactors> run() {
    constexpr int variablesForEach = 8, mostFactors = 3;
    const int limit = std::min(n_ / variablesForEach, mostFactors);
    findLargestMiss();
    while (miss_.size > exact) {
      if (std::ssize(shares_) == limit || !addFactor()) return {};
      improve();
    }
    CommonFactors factors{Matrix(n_, static_cast<int>(shares_.size())), {}};
    for (int i = 0; i < n_; ++i) {
      const double own = ownVariance(i);
      if (own < -exact) return {};
      factors.own.push_back(std::sqrt(std::max(0.0, own)));
      for (int f = 0; f < factors.shares.columns(); ++f) factors.shares(i, f) = shares_[f][i];
    }
    return factors;
  }

 private:
  // Correlations come from design points, but what they have in common is right to more digits.
  static constexpr double exact = 1e-8;

  double explained(int i, int j) const {
    double sum = 0;
    for (const std::vector<double>& factor : shares_) sum += factor[i] * factor[j];
    return sum;
  }
  double ownVariance(int i) const { return 1 - explained(i, i); }
  double missOf(int i, int j) const { return correlations_(i, j) - explained(i, j); }

  void findLargestMiss() {
    miss_ = {};
    for (int i = 0; i < n_; ++i) {
      for (int j = 0; j < i; ++j) {
        const double size = std::abs(missOf(i, j));
        if (size > miss_.size) miss_ = {size, i, j};
      }
    }
  }

  // It explains the correlation that is farthest off, with as much as both variables have left.
  bool addFactor() {
    const int a = miss_.a, b = miss_.b;
    const double left = ownVariance(a) / ownVariance(b);
    if (!(left > 0)) return false;
    const double missing = missOf(a, b);
    const double shareOfB = std::sqrt(std::abs(missing) / std::sqrt(left));
    std::vector<double> factor;
    for (int i = 0; i < n_; ++i) factor.push_back(i == b ? shareOfB : missOf(i, b) / shareOfB);
    shares_.push_back(std::move(factor));
    return true;
  }

  void improve() {
    constexpr int mostRounds = 200;
    for (int round = 0; round < mostRounds; ++round) {
      const double before = miss_.size;
      for (int i = 0; i < n_; ++i) {
        if (!fit(i)) return;
      }
      findLargestMiss();
      if (miss_.size <= exact || (round > 3 && miss_.size > 0.9 * before)) return;
    }
  }

  bool fit(int i) {
    const int count = static_cast<int>(shares_.size());
    Matrix products(count, count);
    std::vector<double> best(shares_.size());
    for (int f = 0; f < count; ++f) {
      for (int g = 0; g <= f; ++g) {
        products(g, f) = DDOT(shares_[f], shares_[g]) - shares_[f][i] * shares_[g][i];
      }
      best[f] = DDOT(correlations_.column(i), shares_[f]) - shares_[f][i];
    }
    if (DPOFA(products) != 0) return false;
    DPOSL(products, best);
    for (int f = 0; f < count; ++f) shares_[f][i] = best[f];
    return true;
  }

  const Matrix& correlations_;
  int n_;
  std::vector<std::vector<double>> shares_;  // of each factor
  struct {
    double size = 0;
    int a = 0, b = 0;
  } miss_;
};

}  // namespace

std::optional<CommonFactors> findCommonFactors(const Matrix& correlations) {
  return FactorSearch(correlations).run();
}

}  // namespace korvelt
