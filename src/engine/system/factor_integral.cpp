// Given the factors x the variables are independent, so that
//
//   P = integral of phi(x) * product of Phi((c_i - a_i x) / s_i)
//
// with the shares a_i and the own deviations s_i. The derivative by a bound, or by a correlation,
// has the density of one variable, or of two, in place of Phi. All these integrands are smooth and
// vanish far out: there the sum over evenly spaced points has all digits as soon as the points are
// near enough (trapezoidal rule).
#include "engine/system/factor_integral.h"

#include <algorithm>
#include <cmath>

#include "base/function_ref.h"
#include "distributions/standard_normal.h"
#include "engine/system/common_factors.h"
#include "numerics/constants.h"
#include "numerics/eigenvalues.h"
#include "numerics/linear_systems.h"
#include "numerics/log_tails.h"
#include "numerics/vectors.h"
#include "ui/dialogs/interrupt.h"

namespace korvelt {
namespace {

// A variable without a deviation of its own would make the integrand jump. This much changes P in
// the sixth digit.
constexpr double leastOwn = 1e-3;
// The density of a factor this far from where it is largest doesn't count.
constexpr double reach = 6;

class FactorSum {
 public:
  FactorSum(const CommonFactors& factors, Numbers bounds)
      : n_(static_cast<int>(bounds.size())),
        count_(factors.shares.columns()),
        shares_(factors.shares),
        own_(factors.own),
        limits_(bounds.begin(), bounds.end()),
        margins_(bounds.size()) {
    for (int i = 0; i < n_; ++i) {
      own_[i] = std::max(own_[i], leastOwn);
      limits_[i] /= own_[i];
      for (int f = 0; f < count_; ++f) shares_(i, f) /= own_[i];
    }
  }

  // Gives each factor the points that it needs.
  bool settle() {
    if (!turnToMainDirections()) return false;
    findRange();
    if (!sum()) return false;
    for (int f = 0; f < count_; ++f) {
      // The error is squared each time the points come this much nearer.
      constexpr double accuracy = 1e-4;
      double change = 1;
      while (change > accuracy) {
        const double below = logBelow_, above = logAbove_;
        steps_[f] *= 0.7;
        if (!sum()) return false;
        change = std::max(std::abs(logBelow_ - below), std::abs(logAbove_ - above));
      }
    }
    return true;
  }

  double log() const { return logAbove_ < -ln2 ? logComplement(logAbove_) : logBelow_; }

  bool findSlopes(FactorIntegral& result) {
    result.byBounds.assign(n_, 0);
    result.byCorrelations.reset(n_, n_);
    std::vector<double> ratios(n_);
    return visit([&](double logDensity) {
      const double weight = std::exp(logDensity + logProduct() - logBelow_);
      for (int i = 0; i < n_; ++i) ratios[i] = DISMRT(margins_[i]) / own_[i];
      DAXPY(weight, ratios, result.byBounds);
      for (int i = 0; i < n_; ++i) {
        DAXPY(weight * ratios[i], std::span(ratios).subspan(i + 1),
              result.byCorrelations.column(i).subspan(i + 1));
      }
    });
  }

 private:
  // The integrand then bends most along the last factor, and hardly along those that tell nearly
  // the same as others.
  bool turnToMainDirections() {
    if (count_ < 2) return true;
    Matrix products(count_, count_), directions;
    for (int f = 0; f < count_; ++f) {
      for (int g = 0; g < count_; ++g) products(f, g) = DDOT(shares_.column(f), shares_.column(g));
    }
    std::vector<double> sizes;
    if (RSEIG(products, sizes, directions) != 0) return false;
    Matrix turned(n_, count_);
    for (int f = 0; f < count_; ++f) {
      for (int g = 0; g < count_; ++g) {
        DAXPY(directions(g, f), shares_.column(g), turned.column(f));
      }
    }
    shares_ = std::move(turned);
    return true;
  }

  // Around the peak of the integrand, and around those of the densities of single variables.
  void findRange() {
    std::vector<double> curvature(count_);
    from_ = to_ = findPeak(curvature);
    for (int f = 0; f < count_; ++f) {
      for (const double share : shares_.column(f)) {
        curvature[f] = std::max(curvature[f], 1 + share * share);
      }
      steps_.push_back(std::sqrt(2 / curvature[f]));
    }
    double lowest = infinity;
    for (int i = 0; i < n_; ++i) lowest = std::min(lowest, limits_[i] * own_[i]);
    for (int i = 0; i < n_; ++i) {
      const double bound = limits_[i] * own_[i];
      if (bound * bound > std::max(lowest, 0.0) * lowest + reach * reach) continue;
      for (int f = 0; f < count_; ++f) {
        const double there = bound * shares_(i, f) * own_[i];
        from_[f] = std::min(from_[f], there);
        to_[f] = std::max(to_[f], there);
      }
    }
    // P is nearly as large as the space around the peak, and 1 - P at least what a single variable
    // gives: points that are far less likely than both don't count.
    double logSpace = 0;
    for (int f = 0; f < count_; ++f) {
      from_[f] -= reach;
      to_[f] += reach;
      logSpace += std::log(steps_[f] / 2);
    }
    negligible_ = std::min(logTop_ + logSpace, DISLNP(-lowest)) - 0.5 * reach * reach;
  }

  // Newton's method: the logarithm of the integrand is concave.
  std::vector<double> findPeak(std::vector<double>& bends) {
    std::vector<double> x(count_, 0);
    logTop_ = logIntegrand(x);
    for (int step = 0; step < 100; ++step) {
      std::vector<double> move = x;
      Matrix curvature = Matrix::identity(count_);
      for (int i = 0; i < n_; ++i) {
        const double ratio = DISMRT(margins_[i]);
        const double bend = ratio * (margins_[i] + ratio);
        for (int f = 0; f < count_; ++f) {
          move[f] += shares_(i, f) * ratio;
          for (int g = 0; g <= f; ++g) curvature(g, f) += shares_(i, f) * shares_(i, g) * bend;
        }
      }
      for (int f = 0; f < count_; ++f) bends[f] = curvature(f, f);
      if (DPOFA(curvature) != 0) break;
      DPOSL(curvature, move);
      const std::vector<double> from = x;
      const double before = logTop_;
      for (double part = 1; part > 1e-6; part /= 2) {
        x = from;
        DAXPY(-part, move, x);
        logTop_ = logIntegrand(x);
        if (logTop_ >= before) break;
      }
      if (!(logTop_ > before + 1e-6)) break;
    }
    return x;
  }

  // Of all variables being below their bounds, given the factors; how far they are from there, in
  // own deviations, stays in margins_.
  double logIntegrand(const std::vector<double>& x) {
    margins_ = limits_;
    for (int f = 0; f < count_; ++f) DAXPY(-x[f], shares_.column(f), margins_);
    return -0.5 * DDOT(x, x) + logProduct();
  }
  double logProduct() const {
    double sum = 0;
    for (const double margin : margins_) sum += DISLNP(margin);
    return sum;
  }

  bool sum() {
    double below = 0, above = 0;
    const bool isDone = visit([&](double logDensity) {
      const double log = logProduct();
      below += std::exp(logDensity + log - logTop_);
      above -= std::exp(logDensity) * std::expm1(log);
    });
    logBelow_ = logTop_ + std::log(below);
    logAbove_ = std::log(above);
    return isDone;
  }

  // Calls `add` at each point with ln of the density of the factors there, times the space around
  // it. False: these are too many points, or the person has stopped it.
  bool visit(FunctionRef<void(double logDensity)> add) {
    constexpr double mostPoints = 1e5;
    std::vector<int> counts, at(count_, 0);
    std::vector<double> x = from_;
    double points = 1, logSpace = 0;
    for (int f = 0; f < count_; ++f) {
      const double count = std::ceil((to_[f] - from_[f]) / steps_[f]);
      points *= count + 1;
      if (points > mostPoints) return false;
      counts.push_back(static_cast<int>(count));
      logSpace += std::log(steps_[f]) - logSqrt2Pi;
    }
    for (;;) {
      if (XSSTOP()) return false;
      const double log = -0.5 * DDOT(x, x);
      if (log > negligible_) {
        margins_ = limits_;
        for (int f = 0; f < count_; ++f) DAXPY(-x[f], shares_.column(f), margins_);
        add(logSpace + log);
      }
      int f = 0;
      while (f < count_ && at[f] == counts[f]) {
        at[f] = 0;
        x[f] = from_[f];
        ++f;
      }
      if (f == count_) return true;
      x[f] = from_[f] + ++at[f] * steps_[f];
    }
  }

  int n_, count_;  // of the variables and the factors
  // In own deviations of the variables.
  Matrix shares_;
  std::vector<double> own_, limits_, margins_;
  // Of the points.
  std::vector<double> from_, to_, steps_;
  double negligible_ = 0;
  double logTop_ = 0, logBelow_ = 0, logAbove_ = 0;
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
  for (int i = 0; i < n; ++i) {
    for (int j = 0; j < n; ++j) among(i, j) = correlations(which[i], which[j]);
  }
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
    for (int j = 0; j < i; ++j) {
      result.byCorrelations(which[i], which[j]) = found.byCorrelations(i, j);
    }
  }
  return result;
}

}  // namespace korvelt
