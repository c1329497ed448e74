// Separation of variables (Genz): in independent directions w, found by a pivoted Cholesky
// factorisation, each constraint limits the last direction that it depends on, given those before.
// So one direction after the other is drawn between its limits, and the product of the
// probabilities between them is averaged.
//
// Directions are drawn around shifted means (Botev), and the constraints that hold the point
// nearest to the origin come first. Then these products are nearly equal, also far out in the
// tails, and two thousand points give four digits.
#include "engine/system/plane_integral.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/interrupt.h"
#include "distributions/standard_normal.h"
#include "numerics/constants.h"
#include "numerics/linear_systems.h"
#include "numerics/log_tails.h"
#include "numerics/quadratic_program.h"

namespace korvelt {
namespace {

// Below this variance a variable follows from those before it.
constexpr double noVariance = 1e-11;

// A rank-1 lattice, built component by component for smooth integrands.
constexpr int latticePoints = 2039;
constexpr std::array generator{1,   462, 711, 140, 398, 886, 947, 180, 762, 414, 893, 170, 519,
                               136, 786, 14,  497, 158, 508, 591, 610, 804, 225, 528, 600, 558,
                               336, 702, 208, 662, 246, 409, 794, 115, 835, 909, 824, 499, 163,
                               230, 884, 652, 210, 307, 103, 354, 682, 628, 59,  151, 673, 964,
                               799, 744, 841, 730, 938, 954, 265, 370, 188, 997, 318, 403};

// With more directions than the lattice has, each takes a step whose ratio to the others is
// irrational: the square root of a prime number (Richtmyer).
std::vector<double> irrationalSteps(int count) {
  std::vector<double> steps;
  for (int number = 2; std::ssize(steps) < count; ++number) {
    bool isPrime = true;
    for (int factor = 2; factor * factor <= number; ++factor) isPrime &= number % factor != 0;
    if (isPrime) steps.push_back(std::sqrt(number));
  }
  return steps;
}

// What lies between two limits under the standard normal density, measured from the nearer tail.
class Interval {
 public:
  Interval(double lower, double upper) : lower_(lower), upper_(upper), mirrored_(lower > -upper) {
    if (mirrored_) std::tie(lower_, upper_) = std::pair(-upper, -lower);
    if (lower_ >= upper_) return;
    logUpper_ = DISLNP(upper_);
    if (lower_ > -infinity) below_ = std::exp(DISLNP(lower_) - logUpper_);
    logProbability_ = logUpper_ + std::log1p(-below_);
  }

  double logProbability() const { return logProbability_; }

  // The value with the part `u` of the probability on one side of it.
  double fractile(double u) const {
    const double z = std::clamp(DISLNI(logUpper_ + std::log(u + (1 - u) * below_)), lower_, upper_);
    return mirrored_ ? -z : z;
  }

  // The derivatives of ln P by the limits.
  double byUpper() const { return mirrored_ ? -slope(lower_) : slope(upper_); }
  double byLower() const { return mirrored_ ? slope(upper_) : -slope(lower_); }

 private:
  double slope(double limit) const { return std::exp(logNormalDensity(limit) - logProbability_); }

  double lower_, upper_;
  bool mirrored_;
  double logUpper_ = 0, below_ = 0;  // the part of Phi(upper) that lies below the lower limit
  double logProbability_ = -infinity;
};

class SeparatedPlanes {
 public:
  SeparatedPlanes(const Matrix& correlations, Numbers bounds)
      : constraints_(correlations.columns()), correlations_(correlations), bounds_(bounds) {}

  std::optional<double> logProbability() {
    rates_.assign(constraints_, 0);
    factorise();
    if (!findNearestPoint()) return {};
    factorise();
    chooseMeans();

    std::vector<double> logs(latticePoints);
    for (int point = 0; point < latticePoints; ++point) {
      if (XSSTOP()) return {};
      logs[point] = sample(point);
    }
    const double largest = *std::ranges::max_element(logs);
    if (largest == -infinity) return {};
    double sum = 0;
    for (const double log : logs) sum += std::exp(log - largest);
    return largest + std::log(sum / latticePoints);
  }

 private:
  // Takes the constraints that hold the nearest point first, and among equals the one that is least
  // likely to be met, given the expected values of those before.
  void factorise() {
    factor_.reset(constraints_, constraints_);
    std::vector<double> variance(constraints_, 1), left(bounds_.begin(), bounds_.end());
    std::vector<char> open(constraints_, 1);
    for (directions_ = 0; directions_ < constraints_; ++directions_) {
      int pivot = -1;
      std::pair<bool, double> first;
      for (int i = 0; i < constraints_; ++i) {
        if (!open[i] || variance[i] <= noVariance) continue;
        const std::pair rank(rates_[i] <= 0, left[i] / std::sqrt(variance[i]));
        if (pivot < 0 || rank < first) {
          pivot = i;
          first = rank;
        }
      }
      if (pivot < 0) break;
      open[pivot] = 0;
      const double deviation = std::sqrt(variance[pivot]);
      const double expected = -DISMRT(first.second);
      factor_(directions_, pivot) = deviation;
      for (int i = 0; i < constraints_; ++i) {
        if (!open[i]) continue;
        double covariance = correlations_(i, pivot);
        for (int k = 0; k < directions_; ++k) covariance -= factor_(k, i) * factor_(k, pivot);
        const double coefficient = covariance / deviation;
        factor_(directions_, i) = coefficient;
        variance[i] -= coefficient * coefficient;
        left[i] -= coefficient * expected;
      }
    }

    limiting_.assign(directions_, {});
    for (int i = 0; i < constraints_; ++i) {
      int last = directions_ - 1;
      while (last > 0 && std::abs(factor_(last, i)) < std::sqrt(noVariance)) --last;
      limiting_[last].push_back(i);
    }
    means_.assign(directions_, 0);
    w_.assign(directions_, 0);
    if (directions_ > std::ssize(generator)) steps_ = irrationalSteps(directions_);
  }

  // False: no point meets all constraints. There, far out, the variables behind their bounds are
  // exponential with the multipliers as rates.
  bool findNearestPoint() {
    QuadraticProgram nearest{.hessian = Matrix::identity(directions_),
                             .gradient = std::vector<double>(directions_, 0),
                             .constraints = Matrix(directions_, constraints_),
                             .isFactored = true,
                             .tolerance = 1e-9};
    for (int i = 0; i < constraints_; ++i) {
      for (int k = 0; k < directions_; ++k) nearest.constraints(k, i) = -factor_(k, i);
      nearest.bounds.push_back(-bounds_[i]);
    }
    QuadraticSolution solution;
    if (QpSolve(nearest, solution) < 0) return false;
    for (std::size_t i = 0; i < solution.active.size(); ++i)
      rates_[solution.active[i]] = solution.multipliers[i];
    return true;
  }

  // What the constraints leave for a direction, given w of those before, around its mean; and which
  // constraints these are.
  struct Free {
    double lower = -infinity, upper = infinity;
    int lowerBy = -1, upperBy = -1;
  };
  Free freeIn(int direction) const {
    Free free;
    for (const int i : limiting_[direction]) {
      const std::span<const double> factor = factor_.column(i);
      double left = bounds_[i];
      for (int k = 0; k < direction; ++k) left -= factor[k] * w_[k];
      const double coefficient = factor[direction];
      const double limit = left / coefficient - means_[direction];
      if (coefficient > 0 && limit < free.upper) {
        free.upper = limit;
        free.upperBy = i;
      } else if (coefficient < 0 && limit > free.lower) {
        free.lower = limit;
        free.lowerBy = i;
      }
    }
    return free;
  }

  // Between 0 and 1.
  double placeIn(int direction, int point) const {
    if (steps_.empty()) return 1.0 * (point * generator[direction] % latticePoints) / latticePoints;
    const double way = (point + 0.5) * steps_[direction];
    return way - std::floor(way);
  }

  // ln of the product at one point of the lattice.
  double sample(int point) {
    double log = 0;
    for (int k = 0;; ++k) {
      const Free free = freeIn(k);
      const Interval interval(free.lower, free.upper);
      log += interval.logProbability();
      if (k + 1 == directions_ || log == -infinity) return log;
      // Down and up again, so that the integrand is periodic; never 0, where the tail goes on.
      const double u = std::abs(2 * placeIn(k, point) - 1);
      const double mean = means_[k];
      w_[k] = mean + interval.fractile(u);
      log += mean * (0.5 * mean - w_[k]);
    }
  }

  // The best means make the product stationary where every direction has its expected value. Newton
  // steps lead there, as long as they go well. Far from these means the points hardly tell of the
  // probability; then it is better not to shift them at all.
  void chooseMeans() {
    for (int k = 0; k < directions_; ++k) {
      for (int later = k + 1; later < directions_; ++later)
        for (const int i : limiting_[later]) means_[k] -= factor_(k, i) * rates_[i];
    }
    constexpr double near = 0.5;
    if (improveMeans() < near) return;
    means_.assign(directions_, 0);
    if (improveMeans() > near) means_.assign(directions_, 0);
  }

  // Returns how far the means are from those that suit them.
  double improveMeans() {
    std::vector<double> misses;
    double distance = missesOfMeans(misses);
    for (int step = 0; step < 60 && distance > 0.01 && distance < infinity; ++step) {
      if (XSSTOP()) break;
      const std::vector<double> from = means_, move = newtonStep(misses);
      double part = 1, next = infinity;
      for (; part > 0.001; part *= 0.5) {
        for (std::size_t k = 0; k < move.size(); ++k) means_[k] = from[k] + part * move[k];
        next = missesOfMeans(misses);
        if (next < (1 - 0.1 * part) * distance) break;
      }
      if (part <= 0.001) {
        means_ = from;
        break;
      }
      distance = next;
    }
    return distance;
  }

  std::vector<double> newtonStep(const std::vector<double>& misses) {
    const int free = directions_ - 1;  // the mean of the last direction stays 0
    Matrix slopes(free, free);
    std::vector<double> moved, move(misses.begin(), misses.end() - 1);
    for (int k = 0; k < free; ++k) {
      const double before = means_[k], small = 1e-6 * std::max(1.0, std::abs(before));
      means_[k] += small;
      missesOfMeans(moved);
      means_[k] = before;
      for (int i = 0; i < free; ++i) slopes(i, k) = (misses[i] - moved[i]) / small;
    }
    std::vector<int> pivots(free);
    if (DGEFA(slopes, pivots) != 0) return misses;
    DGESL(slopes, pivots, move);
    move.push_back(0);
    return move;
  }

  // How much the means miss those that suit the expected values under them; returns the most.
  double missesOfMeans(std::vector<double>& misses) {
    misses.assign(directions_, 0);
    for (int j = 0; j < directions_; ++j) {
      const Free free = freeIn(j);
      const Interval interval(free.lower, free.upper);
      if (!(interval.logProbability() > -infinity)) return infinity;
      const double byUpper = free.upperBy < 0 ? 0 : interval.byUpper();
      const double byLower = free.lowerBy < 0 ? 0 : interval.byLower();
      w_[j] = means_[j] - byUpper - byLower;
      for (int k = 0; k < j; ++k) {
        if (free.upperBy >= 0) misses[k] -= byUpper * slope(free.upperBy, j, k);
        if (free.lowerBy >= 0) misses[k] -= byLower * slope(free.lowerBy, j, k);
      }
    }
    double most = 0;
    for (std::size_t k = 0; k < misses.size(); ++k) {
      misses[k] -= means_[k];
      most = std::max(most, std::abs(misses[k]));
    }
    return most;
  }
  double slope(int constraint, int direction, int before) const {
    return factor_(before, constraint) / factor_(direction, constraint);
  }

  int constraints_, directions_ = 0;
  const Matrix& correlations_;
  Numbers bounds_;
  Matrix factor_;                           // column i: variable i in the directions
  std::vector<std::vector<int>> limiting_;  // the constraints of each direction
  std::vector<double> rates_, means_, w_, steps_;
};

}  // namespace

std::optional<double> integrateByLattice(const Matrix& correlations, Numbers bounds) {
  return SeparatedPlanes(correlations, bounds).logProbability();
}

}  // namespace korvelt
