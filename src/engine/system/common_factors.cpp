// Factor analysis by alternating least squares: each variable in turn gets the shares that suit its
// covariances with the others. Where there are few factors among many variables this converges
// fast, and as the variances are left out, it finds what a variable has of its own.
#include "engine/system/common_factors.h"

#include <algorithm>
#include <cmath>

#include "numerics/linear_systems.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

// Correlations come from design points, but what they have in common is right to more digits.
constexpr double exact = 1e-8;
// Fewer variables for each factor are integrated as fast without them.
constexpr int variablesForEach = 8;

class FactorSearch {
 public:
  explicit FactorSearch(const Matrix& covariances)
      : covariances_(covariances), n_(covariances.columns()) {}

  // False: so many factors don't explain the covariances.
  bool explain(int mostFactors) {
    findLargestMiss();
    while (miss_.size > exact) {
      if (std::ssize(shares_) == mostFactors || !addFactor()) return false;
      improve();
    }
    for (int i = 0; i < n_; ++i)
      if (ownVariance(i) < -exact) return false;
    return true;
  }

  const std::vector<std::vector<double>>& shares() const { return shares_; }  // of each factor
  double ownVariance(int i) const { return covariances_(i, i) - explained(i, i); }

 private:
  double explained(int i, int j) const {
    double sum = 0;
    for (const std::vector<double>& factor : shares_) sum += factor[i] * factor[j];
    return sum;
  }
  double missOf(int i, int j) const { return covariances_(i, j) - explained(i, j); }

  void findLargestMiss() {
    miss_ = {};
    for (int i = 0; i < n_; ++i) {
      for (int j = 0; j < i; ++j) {
        const double size = std::abs(missOf(i, j));
        if (size > miss_.size) miss_ = {size, i, j};
      }
    }
  }

  // It explains the covariance that is farthest off, with as much as both variables have left.
  bool addFactor() {
    const int a = miss_.a, b = miss_.b;
    const double left = ownVariance(a) / ownVariance(b);
    if (!(left > 0)) return false;
    const double shareOfB = std::sqrt(std::abs(missOf(a, b)) / std::sqrt(left));
    std::vector<double> factor;
    for (int i = 0; i < n_; ++i) factor.push_back(i == b ? shareOfB : missOf(i, b) / shareOfB);
    shares_.push_back(std::move(factor));
    return true;
  }

  void improve() {
    constexpr int mostRounds = 200;
    for (int round = 0; round < mostRounds; ++round) {
      const double before = miss_.size;
      for (int i = 0; i < n_; ++i)
        if (!fit(i)) return;
      findLargestMiss();
      if (miss_.size <= exact || (round > 3 && miss_.size > 0.9 * before)) return;
    }
  }

  bool fit(int i) {
    const int count = static_cast<int>(shares_.size());
    Matrix products(count, count);
    std::vector<double> best(shares_.size());
    for (int f = 0; f < count; ++f) {
      for (int g = 0; g <= f; ++g)
        products(g, f) = DDOT(shares_[f], shares_[g]) - shares_[f][i] * shares_[g][i];
      best[f] = DDOT(covariances_.column(i), shares_[f]) - covariances_(i, i) * shares_[f][i];
    }
    if (DPOFA(products) != 0) return false;
    DPOSL(products, best);
    for (int f = 0; f < count; ++f) shares_[f][i] = best[f];
    return true;
  }

  const Matrix& covariances_;
  int n_;
  std::vector<std::vector<double>> shares_;
  struct {
    double size = 0;
    int a = 0, b = 0;
  } miss_;
};

// The shares of one factor that explains the correlations of each variable with most others; some
// may have more in common.
class MainFactor {
 public:
  explicit MainFactor(const Matrix& correlations)
      : correlations_(correlations), n_(correlations.columns()) {}

  std::vector<double> find() {
    for (int i = 0; i < n_; ++i) {
      const double others = DASUM(correlations_.column(i)) - 1;
      shares_.push_back(std::sqrt(std::min(1.0, others / (n_ - 1))));
    }
    for (int round = 0; round < 20; ++round) takeMedians();
    // Least squares of those that fit, which are told apart better each time.
    for (double miss = 0.1; miss > exact; miss /= 2)
      for (int round = 0; round < 3; ++round) fitWithin(miss);
    return std::move(shares_);
  }

 private:
  // Each variable tells the share of each other one.
  void takeMedians() {
    const std::vector<double> before = shares_;
    std::vector<double> told;
    for (int i = 0; i < n_; ++i) {
      told.clear();
      for (int j = 0; j < n_; ++j)
        if (j != i && std::abs(before[j]) > 0.01) told.push_back(correlations_(i, j) / before[j]);
      const auto middle = told.begin() + std::ssize(told) / 2;
      std::ranges::nth_element(told, middle);
      shares_[i] = told.empty() ? 0 : 0.5 * (shares_[i] + *middle);
    }
  }

  void fitWithin(double miss) {
    for (int i = 0; i < n_; ++i) {
      double product = 0, square = 0;
      for (int j = 0; j < n_; ++j) {
        if (j == i || std::abs(correlations_(i, j) - shares_[i] * shares_[j]) > miss) continue;
        product += correlations_(i, j) * shares_[j];
        square += shares_[j] * shares_[j];
      }
      if (square > 0) shares_[i] = product / square;
    }
  }

  const Matrix& correlations_;
  int n_;
  std::vector<double> shares_;
};

// Variables that have something in common, directly or through others.
std::vector<std::vector<int>> connected(const Matrix& covariances) {
  const int n = covariances.columns();
  std::vector<char> taken(n, 0);
  std::vector<std::vector<int>> groups;
  for (int first = 0; first < n; ++first) {
    if (taken[first]) continue;
    taken[first] = 1;
    std::vector<int> group{first};
    for (std::size_t k = 0; k < group.size(); ++k) {
      for (int i = 0; i < n; ++i) {
        if (taken[i] || std::abs(covariances(i, group[k])) <= exact) continue;
        taken[i] = 1;
        group.push_back(i);
      }
    }
    std::ranges::sort(group);
    if (group.size() > 1) groups.push_back(std::move(group));
  }
  return groups;
}

std::optional<CommonFactors> findGroups(const Matrix& correlations) {
  const int n = correlations.columns();
  const std::vector<double> main = MainFactor(correlations).find();
  CommonFactors factors{Matrix(n, 1), {}, {}};
  Matrix left = correlations;
  for (int i = 0; i < n; ++i) {
    factors.shares(i, 0) = main[i];
    DAXPY(-main[i], main, left.column(i));
    factors.own.push_back(left(i, i));
  }
  for (const std::vector<int>& members : connected(left)) {
    const int size = static_cast<int>(members.size());
    Matrix among(size, size);
    for (int i = 0; i < size; ++i)
      for (int j = 0; j < size; ++j) among(i, j) = left(members[i], members[j]);
    FactorSearch search(among);
    if (!search.explain(1)) return {};
    for (int i = 0; i < size; ++i) factors.own[members[i]] = search.ownVariance(i);
    factors.groups.push_back({members, search.shares()[0]});
  }
  for (double& own : factors.own) {
    if (own < -exact) return {};
    own = std::sqrt(std::max(0.0, own));
  }
  return factors;
}

std::optional<CommonFactors> findFactors(const Matrix& correlations, int mostFactors) {
  FactorSearch search(correlations);
  if (!search.explain(mostFactors)) return {};
  const int n = correlations.columns();
  CommonFactors factors{Matrix(n, static_cast<int>(search.shares().size())), {}, {}};
  for (int f = 0; f < factors.shares.columns(); ++f)
    std::ranges::copy(search.shares()[f], factors.shares.column(f).begin());
  for (int i = 0; i < n; ++i)
    factors.own.push_back(std::sqrt(std::max(0.0, search.ownVariance(i))));
  return factors;
}

}  // namespace

std::optional<CommonFactors> findCommonFactors(const Matrix& correlations) {
  const int most = correlations.columns() / variablesForEach;
  if (most < 1) return {};
  auto factors = findFactors(correlations, 1);
  if (!factors && most > 1) factors = findGroups(correlations);
  if (!factors && most > 1) factors = findFactors(correlations, std::min(most, 3));
  return factors;
}

}  // namespace korvelt
