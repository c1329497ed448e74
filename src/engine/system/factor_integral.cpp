// Given the factors x the variables are independent, so that
//
//   P = integral of phi(x) * product of Phi((c_i - a_i x) / s_i)
//
// with the shares a_i and the own deviations s_i. The members of a group have an integral over
// their own factor in place of their Phi. The derivative by a bound, or by a correlation, has the
// density of one variable, or of two, in place of Phi. All these integrands are smooth and vanish
// far out: there the sum over evenly spaced points has all digits as soon as the points are near
// enough (trapezoidal rule).
#include "engine/system/factor_integral.h"

#include <algorithm>
#include <cmath>

#include "base/function_ref.h"
#include "base/interrupt.h"
#include "distributions/standard_normal.h"
#include "engine/system/common_factors.h"
#include "numerics/constants.h"
#include "numerics/eigenvalues.h"
#include "numerics/linear_systems.h"
#include "numerics/log_tails.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

// A variable without a deviation of its own would make the integrand jump. This much changes P in
// the sixth digit.
constexpr double leastOwn = 1e-3;
// The density of a factor this far from where it is largest doesn't count.
constexpr double reach = 6;

// A probability as a sum over the points of a factor. It keeps its digits where it is far below the
// smallest double, and where it is nearly 1.
class ProbabilitySum {
 public:
  // ln of the density times the space around the point, and ln P there.
  void add(double logDensity, double log) {
    above_ -= std::exp(logDensity) * std::expm1(log);
    const double all = logDensity + log;
    if (all > top_) {
      below_ *= std::exp(top_ - all);
      top_ = all;
    }
    below_ += std::exp(all - top_);
  }

  double log() const { return above_ < 0.5 ? std::log1p(-above_) : top_ + std::log(below_); }
  // How much ln P, or ln(1 - P), differs.
  double distance(const ProbabilitySum& other) const {
    return std::max(std::abs(top_ + std::log(below_) - other.top_ - std::log(other.below_)),
                    std::abs(std::log(above_ / other.above_)));
  }

 private:
  double below_ = 0, top_ = -infinity, above_ = 0;
};

// Evenly spaced values of a factor.
struct FactorPoints {
  double from = 0, to = 0, step = 1;

  int count() const { return 1 + static_cast<int>(std::ceil((to - from) / step)); }
  double at(int i) const { return from + i * step; }
  double logSpace() const { return std::log(step) - logSqrt2Pi; }
};

class FactorSum {
 public:
  FactorSum(const CommonFactors& factors, Numbers bounds)
      : n_(static_cast<int>(bounds.size())),
        common_(factors.shares.columns()),
        shares_(n_, common_ + static_cast<int>(factors.groups.size())),
        own_(factors.own),
        limits_(bounds.begin(), bounds.end()),
        margins_(bounds.size()),
        points_(shares_.columns()) {
    std::vector<char> isGrouped(n_, 0);
    for (int f = 0; f < common_; ++f)
      std::ranges::copy(factors.shares.column(f), shares_.column(f).begin());
    for (const CommonFactors::Group& group : factors.groups) {
      const int factor = common_ + static_cast<int>(groups_.size());
      groups_.push_back(group.members);
      for (std::size_t k = 0; k < group.members.size(); ++k) {
        shares_(group.members[k], factor) = group.shares[k];
        isGrouped[group.members[k]] = 1;
      }
    }
    for (int i = 0; i < n_; ++i) {
      if (!isGrouped[i]) single_.push_back(i);
      own_[i] = std::max(own_[i], leastOwn);
      limits_[i] /= own_[i];
      for (int f = 0; f < shares_.columns(); ++f) shares_(i, f) /= own_[i];
    }
  }

  // Gives each factor the points that it needs; those of groups get them together. False: these are
  // too many points, or the person has stopped it.
  bool settle() {
    if (!turnToMainDirections()) return false;
    findRange();
    if (!sum()) return false;
    for (int f = 0; f < common_; ++f)
      if (!refine(std::span(points_).subspan(f, 1))) return false;
    return groups_.empty() || refine(std::span(points_).subspan(common_));
  }

  double log() const { return total_.log(); }

  bool findSlopes(FactorIntegral& result) {
    result.byBounds.assign(n_, 0);
    result.byCorrelations.reset(n_, n_);
    std::vector<double> ratios(n_);  // of density and probability
    return visit([&](double logDensity) {
      const double weight = std::exp(logDensity + logProduct() - log());
      for (const int i : single_) ratios[i] = ratioOf(i);
      for (int g = 0; g < std::ssize(groups_); ++g)
        addWithinGroup(g, weight, ratios, result.byCorrelations);
      DAXPY(weight, ratios, result.byBounds);
      for (int i = 0; i < n_; ++i)
        DAXPY(weight * ratios[i], std::span(ratios).subspan(i + 1),
              result.byCorrelations.column(i).subspan(i + 1));
    });
  }

 private:
  bool refine(std::span<FactorPoints> points) {
    // Each time the points come this much nearer, the error is taken to its power 1.4 to 2, which
    // leaves some 1E-6.
    constexpr double nearer = 0.7, accuracy = 1e-4;
    for (double change = 1; change > accuracy;) {
      const ProbabilitySum before = total_;
      for (FactorPoints& each : points) each.step *= nearer;
      if (!sum()) return false;
      change = total_.distance(before);
    }
    return true;
  }

  // The integrand then bends most along the last common factor, and hardly along one that tells
  // nearly the same as others.
  bool turnToMainDirections() {
    if (common_ < 2) return true;
    Matrix products(common_, common_), directions;
    for (int f = 0; f < common_; ++f)
      for (int g = 0; g < common_; ++g) products(f, g) = DDOT(shares_.column(f), shares_.column(g));
    std::vector<double> sizes;
    if (RSEIG(products, sizes, directions) != 0) return false;
    const Matrix before = shares_;
    for (int f = 0; f < common_; ++f) {
      std::ranges::fill(shares_.column(f), 0);
      for (int g = 0; g < common_; ++g)
        DAXPY(directions(g, f), before.column(g), shares_.column(f));
    }
    return true;
  }

  // Around the peak of the integrand, and around those of the densities of single variables.
  void findRange() {
    std::vector<double> curvature(points_.size(), 1);
    const std::vector<double> peak = findPeak(curvature);
    double lowest = infinity;
    for (int i = 0; i < n_; ++i) lowest = std::min(lowest, limits_[i] * own_[i]);
    // P is nearly as large as the space around the peak, and 1 - P at least what a single variable
    // gives: points that are far less likely than both don't count.
    double logPeak = logIntegrand(peak);
    for (int f = 0; f < shares_.columns(); ++f) {
      FactorPoints& points = points_[f];
      points.from = points.to = peak[f];
      for (int i = 0; i < n_; ++i) {
        const double share = shares_(i, f), bound = limits_[i] * own_[i];
        curvature[f] = std::max(curvature[f], 1 + share * share);
        if (bound * bound > std::max(lowest, 0.0) * lowest + reach * reach) continue;
        points.from = std::min(points.from, bound * share * own_[i]);
        points.to = std::max(points.to, bound * share * own_[i]);
      }
      points.from -= reach;
      points.to += reach;
      points.step = std::sqrt(2 / curvature[f]);
      logPeak += std::log(points.step / 2);
    }
    negligible_ = std::min(logPeak, DISLNP(-lowest)) - 0.5 * reach * reach;
  }

  // Newton's method: the logarithm of the integrand is concave.
  std::vector<double> findPeak(std::vector<double>& bends) {
    const int count = shares_.columns();
    std::vector<double> x(count, 0);
    double top = logIntegrand(x);
    for (int step = 0; step < 100; ++step) {
      std::vector<double> move = x;
      Matrix curvature = Matrix::identity(count);
      for (int i = 0; i < n_; ++i) {
        const double ratio = DISMRT(margins_[i]);
        const double bend = ratio * (margins_[i] + ratio);
        for (int f = 0; f < count; ++f) {
          if (shares_(i, f) == 0) continue;
          move[f] += shares_(i, f) * ratio;
          for (int g = 0; g <= f; ++g) curvature(g, f) += shares_(i, f) * shares_(i, g) * bend;
        }
      }
      for (int f = 0; f < count; ++f) bends[f] = curvature(f, f);
      if (DPOFA(curvature) != 0) break;
      DPOSL(curvature, move);
      const std::vector<double> from = x;
      const double before = top;
      for (double part = 1; part > 1e-6; part /= 2) {
        x = from;
        DAXPY(-part, move, x);
        top = logIntegrand(x);
        if (top >= before) break;
      }
      if (!(top > before + 1e-6)) break;
    }
    return x;
  }

  double logIntegrand(const std::vector<double>& x) {
    setMargins(x);
    double sum = -0.5 * DDOT(x, x);
    for (const double margin : margins_) sum += DISLNP(margin);
    return sum;
  }

  // How far the variables are from their bounds, in own deviations, given the first factors.
  void setMargins(const std::vector<double>& x) {
    margins_ = limits_;
    for (std::size_t f = 0; f < x.size(); ++f)
      DAXPY(-x[f], shares_.column(static_cast<int>(f)), margins_);
  }
  double ratioOf(int i) const { return DISMRT(margins_[i]) / own_[i]; }

  bool sum() {
    total_ = {};
    return visit([&](double logDensity) { total_.add(logDensity, logProduct()); });
  }

  // ln P given the common factors.
  double logProduct() {
    double sum = 0;
    for (const int i : single_) sum += DISLNP(margins_[i]);
    for (int g = 0; g < std::ssize(groups_); ++g) sum += sumOfGroup(g).log();
    return sum;
  }

  ProbabilitySum sumOfGroup(int g) {
    ProbabilitySum sum;
    visitGroup(g, [&](double logDensity, double log) { sum.add(logDensity, log); });
    return sum;
  }

  // The means of the ratios of a group, and what the derivatives by correlations in the group have
  // beyond the products of these means.
  void addWithinGroup(int g, double weight, std::vector<double>& ratios, Matrix& byCorrelations) {
    const std::vector<int>& members = groups_[g];
    const double log = sumOfGroup(g).log();
    std::vector<double> means(members.size(), 0), here(members.size());
    visitGroup(g, [&](double logDensity, double logHere) {
      const double part = std::exp(logDensity + logHere - log);
      for (std::size_t k = 0; k < members.size(); ++k) here[k] = ratioOf(members[k]);
      DAXPY(part, here, means);
      for (std::size_t k = 0; k < members.size(); ++k)
        for (std::size_t l = 0; l < k; ++l)
          byCorrelations(members[k], members[l]) += weight * part * here[k] * here[l];
    });
    for (std::size_t k = 0; k < members.size(); ++k) {
      ratios[members[k]] = means[k];
      for (std::size_t l = 0; l < k; ++l)
        byCorrelations(members[k], members[l]) -= weight * means[k] * means[l];
    }
  }

  // Calls `add` at each point of the group's own factor, with ln of the density times the space
  // around it, and ln P of the members there; margins_ holds theirs meanwhile.
  void visitGroup(int g, FunctionRef<void(double logDensity, double log)> add) {
    const FactorPoints& points = points_[common_ + g];
    const std::span<const double> shares = shares_.column(common_ + g);
    const double logSpace = points.logSpace();
    double x = 0;
    const auto moveTo = [&](double next) {
      for (const int i : groups_[g]) margins_[i] -= (next - x) * shares[i];
      x = next;
    };
    for (int k = 0; k < points.count(); ++k) {
      moveTo(points.at(k));
      double log = 0;
      for (const int i : groups_[g]) log += DISLNP(margins_[i]);
      add(logSpace - 0.5 * x * x, log);
    }
    moveTo(0);
  }

  // Calls `add` at each point of the common factors with ln of their density there, times the space
  // around it.
  bool visit(FunctionRef<void(double logDensity)> add) {
    // Without factors many variables take longer.
    const double mostPoints = std::clamp(2500.0 * n_, 1e5, 3e5);
    std::vector<int> at(common_, 0);
    std::vector<double> x;
    double count = 1, logSpace = 0;
    for (int f = 0; f < common_; ++f) {
      count *= points_[f].count();
      logSpace += points_[f].logSpace();
      x.push_back(points_[f].from);
    }
    if (count > mostPoints) return false;
    for (;;) {
      if (XSSTOP()) return false;
      const double log = -0.5 * DDOT(x, x);
      if (log > negligible_) {
        setMargins(x);
        add(logSpace + log);
      }
      int f = 0;
      while (f < common_ && ++at[f] == points_[f].count()) {
        at[f] = 0;
        x[f] = points_[f].from;
        ++f;
      }
      if (f == common_) return true;
      x[f] = points_[f].at(at[f]);
    }
  }

  int n_, common_;  // the variables, and the factors that all may share
  std::vector<std::vector<int>> groups_;
  std::vector<int> single_;  // variables that are in no group
  // In own deviations of the variables; a column for each common factor, then for each group.
  Matrix shares_;
  std::vector<double> own_, limits_, margins_;
  std::vector<FactorPoints> points_;
  double negligible_ = 0;
  ProbabilitySum total_;
};

}  // namespace

bool isRepeated(const Matrix& correlations, Numbers bounds, int i) {
  // Design points are found to some digits only.
  constexpr double same = 1e-6;
  for (int j = 0; j < correlations.columns(); ++j) {
    if (j == i || correlations(i, j) <= 1 - same) continue;
    const double higher = bounds[i] - bounds[j];
    if (higher >= same || (higher > -same && j < i)) return true;
  }
  return false;
}

std::optional<FactorIntegral> integrateOverFactors(const Matrix& correlations, Numbers bounds,
                                                   FactorSlopes slopes) {
  std::vector<int> which;
  std::vector<double> their;
  for (int i = 0; i < correlations.columns(); ++i) {
    if (isRepeated(correlations, bounds, i)) continue;
    which.push_back(i);
    their.push_back(bounds[i]);
  }
  const int n = static_cast<int>(which.size());
  Matrix among(n, n);
  for (int i = 0; i < n; ++i)
    for (int j = 0; j < n; ++j) among(i, j) = correlations(which[i], which[j]);
  const auto factors = findCommonFactors(among);
  if (!factors) return {};
  FactorSum sum(*factors, their);
  if (!sum.settle()) return {};
  FactorIntegral found{sum.log(), {}, {}};
  if (slopes == FactorSlopes::None) return found;
  if (!sum.findSlopes(found)) return {};

  FactorIntegral result{found.log, std::vector<double>(bounds.size(), 0),
                        Matrix(correlations.columns(), correlations.columns())};
  for (int i = 0; i < n; ++i) {
    result.byBounds[which[i]] = found.byBounds[i];
    for (int j = 0; j < i; ++j)
      result.byCorrelations(which[i], which[j]) = found.byCorrelations(i, j);
  }
  return result;
}

}  // namespace korvelt
