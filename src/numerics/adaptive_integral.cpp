#include "numerics/adaptive_integral.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace korvelt {

namespace {

constexpr int levels = 5;
constexpr int intervals = 1 << levels;
constexpr int mostHalvings = 20;
constexpr double mostUnresolved = 1e-5;

using Samples = std::array<double, intervals + 1>;

struct Estimate {
  double value;
  double error;
};

// Extrapolates the trapezoid sums with 1, 2, 4, ... intervals. The error is the change that the
// last sum has made: more than the true one where f is smooth. Where f bends, that change is small
// now and then by chance; so the error never falls faster from sum to sum than it does for smooth
// f.
Estimate romberg(const Samples& f, double width) {
  std::array<double, levels + 1> row{};  // by the number of extrapolations
  double sum = (f[0] + f[intervals]) / 2;
  double error = 0;
  for (int level = 0; level <= levels; ++level) {
    const int step = intervals >> level;
    if (level > 0)
      for (int i = step; i < intervals; i += 2 * step) sum += f[i];
    double refined = sum * step * (width / intervals);
    const double before = row[std::max(level - 1, 0)];
    double weight = 1;
    for (int k = 0; k < level; ++k) {
      weight *= 4;
      const double next = refined + (refined - row[k]) / (weight - 1);
      row[k] = refined;
      refined = next;
    }
    row[level] = refined;
    error = std::max(std::abs(refined - before), error / 100);
  }
  return {row[levels], error};
}

class AdaptiveSum {
 public:
  AdaptiveSum(FunctionRef<double(double)> f, double accuracy) : f_(f), accuracy_(accuracy) {}

  // Adds the integral over one part. False where f is no number.
  bool add(double from, double to) {
    Samples f;
    for (int i = 0; i <= intervals; ++i)
      if (!sample(i == intervals ? to : from + (to - from) * i / intervals, f[i])) return false;
    const Estimate first = romberg(f, to - from);
    whole_ += first.value;
    return refine(f, first, from, to, mostHalvings);
  }

  double whole() const { return whole_; }
  bool isResolved() const { return unresolved_ <= mostUnresolved * std::abs(whole_); }

 private:
  bool sample(double x, double& y) {
    y = f_(x);
    return !std::isnan(y);
  }

  // Halves the part as long as it is needed, and corrects the whole integral by what comes out.
  bool refine(const Samples& f, Estimate estimate, double from, double to, int halvings) {
    const bool isCoarse = estimate.error > accuracy_ * std::abs(whole_);  // no if not a number
    if (!isCoarse) return true;
    if (halvings == 0) {
      unresolved_ += estimate.error;
      return true;
    }
    const double middle = (from + to) / 2;
    if (!(from < middle && middle < to)) return true;  // no number lies between them
    Samples left, right;
    if (!sampleHalf(f, 0, from, middle, left) || !sampleHalf(f, intervals / 2, middle, to, right))
      return false;
    const Estimate first = romberg(left, middle - from);
    const Estimate second = romberg(right, to - middle);
    whole_ += first.value + second.value - estimate.value;
    return refine(left, first, from, middle, halvings - 1) &&
           refine(right, second, middle, to, halvings - 1);
  }

  // Every second sample of a half is known.
  bool sampleHalf(const Samples& f, int first, double from, double to, Samples& half) {
    for (int i = 0; i <= intervals; ++i)
      if (i % 2 == 0)
        half[i] = f[first + i / 2];
      else if (!sample(from + (to - from) * i / intervals, half[i]))
        return false;
    return true;
  }

  FunctionRef<double(double)> f_;
  double accuracy_;
  double whole_ = 0;
  double unresolved_ = 0;  // the errors of the smallest parts
};

}  // namespace

Integration integrate(FunctionRef<double(double x)> f, double from, double to,
                      std::span<const double> jumps, double accuracy, double& integral) {
  if (to < from) {
    const Integration outcome = integrate(f, to, from, jumps, accuracy, integral);
    if (outcome == Integration::Done) integral = -integral;
    return outcome;
  }
  // Below this rounding decides, and halving would never end.
  constexpr double finest = 1e-12;
  AdaptiveSum sum(f, std::max(accuracy, finest));
  while (from < to) {
    double end = to, next = to;
    for (const double jump : jumps) {
      // The parts keep off the jump, so that each sees its own side.
      const double margin = 1e-13 * std::max(1.0, std::abs(jump));
      if (jump - margin > from && jump + margin < next) {
        end = jump - margin;
        next = jump + margin;
      }
    }
    if (!sum.add(from, end)) return Integration::FunctionFailed;
    from = next;
  }
  if (!sum.isResolved()) return Integration::NotResolved;
  integral = sum.whole();
  return Integration::Done;
}

}  // namespace korvelt
