#include "engine/fitting/newton_search.h"

#include <algorithm>
#include <cmath>

#include "numerics/linear_systems.h"

namespace korvelt {
namespace {

constexpr double usualDifference = 1e-3, leastDifference = 1e-8;
constexpr double longestStep = 1, shortestStep = 1e-9;
// Down here rounding hides whether a step goes down, but the step itself is still right.
constexpr double roundingStep = 1e-4, rounding = 1e-13;
constexpr int mostSteps = 200, mostRoundingSteps = 3;
constexpr double firstDamping = 1e-3, mostDamping = 1e12;

using Point = std::vector<double>;

class NewtonSearch {
 public:
  NewtonSearch(std::span<const SearchVariable> variables,
               FunctionRef<double(std::span<const double>)> function)
      : variables_(variables), function_(function) {
    for (const SearchVariable& variable : variables)
      best_.point.push_back(std::clamp(variable.start, variable.lower, variable.upper));
    best_.value = valueAt(best_.point);
  }

  FoundMinimum run() {
    best_.converged = variables_.empty() && std::isfinite(best_.value);
    if (variables_.empty() || !std::isfinite(best_.value)) return best_;
    for (int step = 0; step < mostSteps && differentiate(); ++step) {
      chooseFree();
      if (free_.empty() || !improve()) {
        best_.converged = true;
        break;
      }
    }
    return best_;
  }

 private:
  double valueAt(const Point& point) {
    const double value = function_(point);
    return std::isfinite(value) ? value : infinity;
  }

  double valueBeside(std::size_t i, double by, std::size_t j = 0, double byToo = 0) {
    Point beside = best_.point;
    beside[i] += by;
    beside[j] += byToo;
    return valueAt(beside);
  }

  // False where the function ends right beside the point.
  bool differentiate() {
    const std::size_t n = variables_.size();
    slopes_.assign(n, 0);
    curvatures_.reset(static_cast<int>(n), static_cast<int>(n));
    Point differences(n), above(n);
    for (std::size_t i = 0; i < n; ++i) {
      double h = usualDifference, below = 0;
      for (;; h /= 10) {
        if (h < leastDifference) return false;
        above[i] = valueBeside(i, h);
        below = valueBeside(i, -h);
        slopes_[i] =
            (8 * (above[i] - below) - valueBeside(i, 2 * h) + valueBeside(i, -2 * h)) / (12 * h);
        if (std::isfinite(slopes_[i])) break;
      }
      differences[i] = h;
      curvatures_(static_cast<int>(i), static_cast<int>(i)) =
          ((above[i] - best_.value) + (below - best_.value)) / (h * h);
      for (std::size_t j = 0; j < i; ++j) {
        const double both = valueBeside(i, h, j, differences[j]);
        const double curvature =
            ((both - above[i]) - (above[j] - best_.value)) / (h * differences[j]);
        curvatures_(static_cast<int>(j), static_cast<int>(i)) =
            std::isfinite(curvature) ? curvature : 0;
      }
    }
    return true;
  }

  void chooseFree() {
    free_.clear();
    for (std::size_t i = 0; i < variables_.size(); ++i) {
      const bool isHeld = (best_.point[i] <= variables_[i].lower && slopes_[i] >= 0) ||
                          (best_.point[i] >= variables_[i].upper && slopes_[i] <= 0);
      if (!isHeld) free_.push_back(i);
    }
  }

  // Where Newton's step with the present damping leads; false when it would not lead downwards.
  bool stepFrom(Point& point) const {
    const int n = static_cast<int>(free_.size());
    Matrix system(n, n);
    std::vector<double> step;
    double largest = 0;
    for (int i = 0; i < n; ++i) {
      const int row = static_cast<int>(free_[static_cast<std::size_t>(i)]);
      largest = std::max(largest, std::abs(curvatures_(row, row)));
    }
    for (int j = 0; j < n; ++j) {
      const int column = static_cast<int>(free_[static_cast<std::size_t>(j)]);
      for (int i = 0; i <= j; ++i)
        system(i, j) = curvatures_(static_cast<int>(free_[static_cast<std::size_t>(i)]), column);
      system(j, j) += damping_ * std::max(std::abs(system(j, j)), 1e-6 * largest);
      step.push_back(-slopes_[static_cast<std::size_t>(column)]);
    }
    if (DPOFA(system) != 0) return false;
    DPOSL(system, step);
    double length = 0;
    for (const double part : step) length = std::max(length, std::abs(part));
    if (!std::isfinite(length)) return false;
    const double scale = length > longestStep ? longestStep / length : 1;
    point = best_.point;
    for (std::size_t i = 0; i < free_.size(); ++i) {
      const SearchVariable& variable = variables_[free_[i]];
      double& x = point[free_[i]];
      x = std::clamp(x + scale * step[i], variable.lower, variable.upper);
    }
    return true;
  }

  // False when the point cannot be improved any more.
  bool improve() {
    for (;; damping_ = std::max(10 * damping_, firstDamping)) {
      if (damping_ > mostDamping) return false;
      Point point;
      if (!stepFrom(point)) continue;
      double length = 0;
      for (std::size_t i = 0; i < point.size(); ++i)
        length = std::max(length, std::abs(point[i] - best_.point[i]));
      if (length < shortestStep) return false;
      const double value = valueAt(point);
      const bool isLower = value < best_.value;
      const bool isRounding = length < roundingStep && roundingSteps_ < mostRoundingSteps &&
                              value - best_.value <= rounding * (1 + std::abs(best_.value));
      if (!isLower && !isRounding) continue;
      if (length < roundingStep) ++roundingSteps_;
      best_.point = point;
      best_.value = value;
      damping_ = damping_ <= firstDamping ? 0 : damping_ / 10;
      return roundingSteps_ < 2 * mostRoundingSteps;
    }
  }

  std::span<const SearchVariable> variables_;
  FunctionRef<double(std::span<const double>)> function_;
  FoundMinimum best_;
  std::vector<double> slopes_;
  Matrix curvatures_;              // the upper triangle
  std::vector<std::size_t> free_;  // variables that are not held at a limit
  double damping_ = 0;
  int roundingSteps_ = 0;
};

}  // namespace

FoundMinimum findMinimum(std::span<const SearchVariable> variables,
                         FunctionRef<double(std::span<const double>)> function) {
  return NewtonSearch(variables, function).run();
}

}  // namespace korvelt
