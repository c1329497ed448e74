// The functions of the constraints and their derivatives. a, b, c, d are the constraint's
// parameters in order.
#include <cmath>

#include "distributions/constraints.h"
#include "distributions/library_messages.h"
#include "distributions/standard_normal.h"

namespace korvelt {

namespace {

using Arguments = std::span<const double>;
using Gradient = std::span<double>;

// A transformation of a standard normal variable by cubic Hermite polynomials with skewness a and
// kurtosis b is one-to-one where this is negative. Below a kurtosis of 3 the second order model
// corrects the coefficient h. `gradient` may be empty.
double hermiteCondition(Arguments v, int order, Gradient gradient) {
  const double skewness = v[0];
  const double excess = v[1] - 3;
  double s, sToA, sToB, value, toB;
  if (std::abs(excess) < 1e-6) {  // only the normal distribution has this kurtosis
    s = skewness / 6;
    sToA = 1.0 / 6;
    value = skewness == 0 ? -1e-6 : 4 * s * s;
    sToB = toB = 0;
  } else if (excess < 0) {
    double h = excess / 24;
    double hToB = 1.0 / 24;
    double scale = 1;
    if (order == 2) {
      hToB *= 1 - 54 * h;
      h -= 27 * h * h;
      scale = 24 * h + 1;
    }
    s = skewness / (6 * std::abs(scale));
    sToA = 1 / (6 * std::abs(scale));
    sToB = order == 2 ? -s * 24 * hToB / scale : 0;
    value = 4 * s * s + 12 * (3 * h + 1) * h;
    toB = (72 * h + 12) * hToB;
  } else {
    const double root = std::sqrt(1.5 * excess + 1);
    const double h = (root - 1) / 18;
    const double hToB = 1 / (24 * root);
    const double scale = 36 * h + 6;
    s = skewness / scale;
    sToA = 1 / scale;
    sToB = -s * 36 * hToB / scale;
    value = 4 * s * s - 12 * (1 - 3 * h) * h;
    toB = -12 * (1 - 6 * h) * hToB;
  }
  if (!gradient.empty()) {
    gradient[0] = 8 * s * sToA;
    gradient[1] = 8 * s * sToB + toB;
  }
  return value;
}

// Probability between the standard normal fractiles `from` and `to`, from the nearer tail.
double normalInterval(double from, double to) {
  return from > 0 ? normalProbability(-from) - normalProbability(-to)
                  : normalProbability(to) - normalProbability(from);
}

void set(Gradient gradient, std::initializer_list<double> values) {
  std::size_t i = 0;
  for (const double value : values) gradient[i++] = value;
}

struct ConstraintFunction {
  double (*value)(Arguments v);
  void (*gradient)(Arguments v, Gradient g);
};

constexpr ConstraintFunction functions[] = {
    // 1: a - b
    {[](Arguments v) { return v[0] - v[1]; },
     [](Arguments, Gradient g) {
       set(g, {1, -1});
     }},
    // 2: a - b + c
    {[](Arguments v) { return v[0] - v[1] + v[2]; },
     [](Arguments, Gradient g) {
       set(g, {1, -1, 1});
     }},
    // 3: a + b - c
    {[](Arguments v) { return v[0] + v[1] - v[2]; },
     [](Arguments, Gradient g) {
       set(g, {1, 1, -1});
     }},
    // 4: 3a - 2b - c
    {[](Arguments v) { return 3 * v[0] - 2 * v[1] - v[2]; },
     [](Arguments, Gradient g) {
       set(g, {3, -2, -1});
     }},
    // 5: a + 2b - 3c
    {[](Arguments v) { return v[0] + 2 * v[1] - 3 * v[2]; },
     [](Arguments, Gradient g) {
       set(g, {1, 2, -3});
     }},
    // 6: 8/9 kurtosis - 1 - skewness^2
    {[](Arguments v) { return 8.0 / 9 * v[0] - 1 - v[1] * v[1]; },
     [](Arguments v, Gradient g) {
       set(g, {8.0 / 9, -2 * v[1]});
     }},
    // 7 and 8: Hermite transformations of first and second order
    {[](Arguments v) { return hermiteCondition(v, 1, {}); },
     [](Arguments v, Gradient g) { hermiteCondition(v, 1, g); }},
    {[](Arguments v) { return hermiteCondition(v, 2, {}); },
     [](Arguments v, Gradient g) { hermiteCondition(v, 2, g); }},
    // 9: a b
    {[](Arguments v) { return v[0] * v[1]; },
     [](Arguments v, Gradient g) {
       set(g, {v[1], v[0]});
     }},
    // 10: the largest variance that a mean a between c and d allows, less the variance b^2
    {[](Arguments v) { return (v[0] - v[2]) * (v[3] - v[0]) - v[1] * v[1]; },
     [](Arguments v, Gradient g) {
       set(g, {v[3] + v[2] - 2 * v[0], -2 * v[1], v[0] - v[3], v[0] - v[2]});
     }},
    // 11: the same with the coefficient of variation b
    {[](Arguments v) { return (v[0] - v[2]) * (v[3] - v[0]) - v[0] * v[0] * v[1] * v[1]; },
     [](Arguments v, Gradient g) {
       set(g, {v[3] + v[2] - 2 * v[0] * (1 + v[1] * v[1]), -2 * v[0] * v[0] * v[1], v[0] - v[3],
               v[0] - v[2]});
     }},
    // 12: the same, times 36, for mean (a + 4b + c) / 6 and deviation (c - a) / 6
    {[](Arguments v) {
       const double width = v[2] - v[0];
       return (v[2] + 4 * v[1] - 5 * v[0]) * (5 * v[2] - 4 * v[1] - v[0]) - width * width;
     },
     [](Arguments v, Gradient g) {
       const double below = v[2] + 4 * v[1] - 5 * v[0];
       const double above = 5 * v[2] - 4 * v[1] - v[0];
       const double width = v[2] - v[0];
       set(g, {-5 * above - below + 2 * width, 4 * (above - below), above + 5 * below - 2 * width});
     }},
    // 13: c - b - a
    {[](Arguments v) { return v[2] - v[1] - v[0]; },
     [](Arguments, Gradient g) {
       set(g, {-1, -1, 1});
     }},
    // 14: d - c - |a| b
    {[](Arguments v) { return v[3] - v[2] - std::abs(v[0]) * v[1]; },
     [](Arguments v, Gradient g) {
       set(g, {v[0] < 0 ? v[1] : -v[1], -std::abs(v[0]), -1, 1});
     }},
    // 15: b - a
    {[](Arguments v) { return v[1] - v[0]; },
     [](Arguments, Gradient g) {
       set(g, {-1, 1});
     }},
    // 16: the probability between d and c of a normal variable with mean a, deviation b
    {[](Arguments v) { return normalInterval((v[3] - v[0]) / v[1], (v[2] - v[0]) / v[1]); },
     [](Arguments v, Gradient g) {
       const double upper = (v[2] - v[0]) / v[1];
       const double lower = (v[3] - v[0]) / v[1];
       const double atUpper = normalDensity(upper) / v[1];
       const double atLower = normalDensity(lower) / v[1];
       set(g, {atLower - atUpper, lower * atLower - upper * atUpper, atUpper, -atLower});
     }},
};

const ConstraintFunction* find(int function, std::string_view routine) {
  if (function >= 1 && function <= static_cast<int>(std::size(functions)))
    return &functions[function - 1];
  reportIllegal(LibraryMessage::IllegalFunction, function, routine);
  return nullptr;
}

}  // namespace

Status DISFU(int function, std::span<const double> v, double& value) {
  const ConstraintFunction* found = find(function, "DISFU");
  if (!found) return Status::Failed;
  value = found->value(v);
  return Status::Ok;
}

Status DISDFU(int function, std::span<const double> v, std::span<double> gradient) {
  const ConstraintFunction* found = find(function, "DISDFU");
  if (!found) return Status::Failed;
  found->gradient(v, gradient);
  return Status::Ok;
}

}  // namespace korvelt
