#include "engine/simulation/sample_moments.h"

#include <cmath>

namespace korvelt {
namespace {

// The sum of a function of all defined values.
template <class Term>
double sumOver(Numbers values, Term&& term) {
  double sum = 0;
  for (const double x : values)
    if (x != undefinedNumber) sum += term(x);
  return sum;
}

// What is taken from the scaled fourth moment, so that it is 3 for normal samples.
double kurtosisShift(double n) { return 3 * (3 * n - 5) / ((n - 2) * (n - 3)); }

}  // namespace

MomentEstimates SMPMOM(Numbers values) {
  MomentEstimates moments;
  const double n = sumOver(values, [](double) { return 1; });
  if (n < 1) return moments;
  const double first = sumOver(values, [n](double x) { return x / n; });
  const double mean = first + sumOver(values, [=](double x) { return (x - first) / n; });
  moments[0] = mean;
  if (n < 2) return moments;
  const auto power = [&](int exponent, double scale) {
    return sumOver(values, [=](double x) { return std::pow((x - mean) / scale, exponent); });
  };
  const double s = std::sqrt(power(2, 1) / (n - 1));
  moments[1] = s;
  if (n < 3 || s == 0) return moments;
  moments[2] = power(3, s) * n / ((n - 1) * (n - 2));
  if (n < 4) return moments;
  moments[3] = power(4, s) * n * (n + 1) / ((n - 1) * (n - 2) * (n - 3)) - kurtosisShift(n);
  return moments;
}

MomentEstimates SMPDMO(int count, const MomentEstimates& moments,
                       const std::array<double, 4>& sums) {
  MomentEstimates slopes;
  const double n = count;
  const auto& [s0, s1, s2, s3] = sums;
  if (!moments[0]) return slopes;
  const double m = *moments[0], dm = s0 / n;
  slopes[0] = dm;
  if (!moments[1] || *moments[1] == 0) return slopes;
  const double s = *moments[1], ds = (s1 - m * s0) / ((n - 1) * s);
  slopes[1] = ds;
  if (!moments[2]) return slopes;
  const double w = *moments[2], third = s2 - m * (2 * s1 - m * s0);
  slopes[2] =
      n / ((n - 1) * (n - 2)) * (3 * third / (s * s * s) - 3 * dm * (n - 1) / s) - 3 * w * ds / s;
  if (!moments[3]) return slopes;
  const double k = *moments[3], fourth = s3 - m * (3 * s2 - (3 * s1 - m * s0) * m);
  slopes[3] = 4 * n * (n + 1) / ((n - 1) * (n - 2) * (n - 3)) * fourth / (s * s * s * s) -
              4 * w * (n + 1) / (n - 3) * dm / s - 4 * (k + kurtosisShift(n)) * ds / s;
  return slopes;
}

}  // namespace korvelt
