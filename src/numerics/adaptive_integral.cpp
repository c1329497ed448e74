#include "numerics/adaptive_integral.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace korvelt {

namespace {

constexpr int levels = 5;
constexpr int intervals = 1 << levels;
constexpr int mostHalvings = 20;

using Samples = std::array<double, intervals + 1>;

struct Estimate {
  double value;
  double error;
};

// Extrapolates the trapezoid sums with 1, 2, 4, ... intervals.
Estimate romberg(const Samples& f, double width) {
  std::array<double, levels + 1> row{};  // by the number of extrapolations
  double sum = (f[0] + f[intervals]) / 2;
  double error = 0;
  for (int level = 0; level <= levels; ++level) {
    const int step = intervals >> level;
    if (level > 0) {
      for (int i = step; i < intervals; i += 2 * step) sum += f[i];
    }
    double refined = sum * step * (width / intervals);
    double weight = 1;
    for (int k = 0; k < level; ++k) {
      weight *= 4;
      const double next = refined + (refined - row[k]) / (weight - 1);
      row[k] = refined;
      error = std::abs(next - refined);
      refined = next;
    }
    row[level] = refined;
  }
  return {row[levels], error};
}

class Integration {
 public:
  Integration(FunctionRef<int(double, double&)> f, double accuracy) : f_(f), accuracy_(accuracy) {}

  int run(double from, double to, double& integral) {
    Samples f;
    for (int i = 0; i <= intervals; ++i) {
      const double x = i == intervals ? to : from + (to - from) * i / intervals;
      if (const int status = f_(x, f[i]); status != 0) return status;
    }
    const Estimate first = romberg(f, to - from);
    whole_ = first.value;
    if (const int status = refine(f, first, from, to, mostHalvings); status != 0) return status;
    integral = whole_;
    return 0;
  }

 private:
  // Halves the part as long as it is needed, and corrects the whole integral by what comes out.
  int refine(const Samples& f, Estimate estimate, double from, double to, int halvings) {
    const bool coarse = estimate.error > accuracy_ * std::abs(whole_);  // no if it isn't a number
    if (!coarse || halvings == 0) return 0;
    const double middle = (from + to) / 2;
    Samples left, right;
    if (const int status = sampleHalf(f, 0, from, middle, left); status != 0) return status;
    if (const int status = sampleHalf(f, intervals / 2, middle, to, right); status != 0) {
      return status;
    }
    const Estimate first = romberg(left, middle - from);
    const Estimate second = romberg(right, to - middle);
    whole_ += first.value + second.value - estimate.value;
    if (const int status = refine(left, first, from, middle, halvings - 1); status != 0) {
      return status;
    }
    return refine(right, second, middle, to, halvings - 1);
  }

  // Every second sample of a half is known.
  int sampleHalf(const Samples& f, int first, double from, double to, Samples& half) {
    for (int i = 0; i <= intervals; ++i) {
      if (i % 2 == 0) {
        half[i] = f[first + i / 2];
      } else if (const int status = f_(from + (to - from) * i / intervals, half[i]); status != 0) {
        return status;
      }
    }
    return 0;
  }

  FunctionRef<int(double, double&)> f_;
  double accuracy_;
  double whole_ = 0;
};

}  // namespace

int integrate(FunctionRef<int(double x, double& y)> f, double from, double to, double accuracy,
              double& integral) {
  if (from == to) {
    integral = 0;
    return 0;
  }
  // Below this rounding decides, and halving would never end.
  constexpr double finest = 1e-12;
  return Integration(f, std::max(accuracy, finest)).run(from, to, integral);
}

}  // namespace korvelt
