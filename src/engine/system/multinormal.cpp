#include "engine/system/multinormal.h"

#include <algorithm>
#include <cmath>

#include "base/interrupt.h"
#include "distributions/standard_normal.h"
#include "engine/system/factor_integral.h"
#include "engine/system/plane_integral.h"
#include "numerics/adaptive_integral.h"
#include "numerics/constants.h"
#include "numerics/log_tails.h"
#include "numerics/root_search.h"

namespace korvelt {
namespace {

// Design points are found to some digits only: variables whose correlation misses 1 by this much
// are one variable, and their bounds are equal when they differ by no more.
constexpr double sameVariable = 1e-6;
// A bound that is met with certainty, as far as numbers go.
const double certain = std::sqrt(-2 * guard::logTiny);

// ln P(x1 <= h, x2 <= k): the density of x1 times the conditional probability of x2 is integrated
// around its peak. Its logarithm is concave, with at least the curvature of the density.
std::optional<double> ofTwo(double h, double k, double correlation) {
  if (h > k) std::swap(h, k);
  const double variance = (1 - correlation) * (1 + correlation);
  if (variance < 1e-20) {
    if (correlation > 0) return DISLNP(h);
    if (h + k <= 0) return {};
    const double top = DISLNP(h);  // x1 between -k and h
    return top + logComplement(DISLNP(-k) - top);
  }
  const double deviation = std::sqrt(variance);
  const auto rest = [&](double x) { return (k - correlation * x) / deviation; };
  const auto slope = [&](double x) { return -x - correlation / deviation * DISMRT(rest(x)); };
  const auto logarithm = [&](double x) { return -0.5 * x * x + DISLNP(rest(x)); };

  double peak = h;
  const double slopeAtBound = slope(h);
  if (slopeAtBound < 0) {
    // The slope falls by 1 at least for each unit of x.
    const double lowest = h + slopeAtBound - 1;
    peak = std::min(h, YZEROR(lowest, slope(lowest), h, slopeAtBound, slope, 1e-9));
  }
  constexpr double negligible = 40;  // in the logarithm
  const double falls = std::max(0.0, slope(peak));
  const double from = peak - 2 * negligible / (falls + std::sqrt(falls * falls + 2 * negligible));
  const double to = std::min(h, peak + std::sqrt(2 * negligible));
  const double top = logarithm(peak);
  double integral = 0;
  const double bends[] = {peak, correlation == 0 ? peak : k / correlation};
  if (integrate([&](double x) { return std::exp(logarithm(x) - top); }, from, to, bends, 1e-10,
                integral) != Integration::Done ||
      !(integral > 0))
    return {};
  return top - logSqrt2Pi + std::log(integral);
}

bool areIndependent(const Matrix& correlations) {
  for (int i = 0; i < correlations.columns(); ++i) {
    for (int j = 0; j < i; ++j)
      if (correlations(i, j) != 0) return false;
  }
  return true;
}

std::optional<double> below(const Matrix& correlations, Numbers bounds) {
  if (areIndependent(correlations)) {
    double sum = 0;
    for (const double bound : bounds) sum += DISLNP(bound);
    return sum;
  }
  return bounds.size() == 2 ? ofTwo(bounds[0], bounds[1], correlations(0, 1))
                            : integrateByLattice(correlations, bounds);
}

// 1 - P as a sum of its parts: variable k is the first that is above its bound.
double notAllBelow(const Matrix& correlations, Numbers bounds) {
  const int n = static_cast<int>(bounds.size());
  double sum = 0;
  for (int k = 0; k < n && !XSSTOP(); ++k) {
    Matrix part(k + 1, k + 1);
    for (int i = 0; i <= k; ++i)
      for (int j = 0; j <= k; ++j)
        part(i, j) = (i == k) != (j == k) ? -correlations(i, j) : correlations(i, j);
    std::vector<double> turned(bounds.begin(), bounds.begin() + k + 1);
    turned[k] = -turned[k];
    if (const auto log = below(part, turned)) sum += std::exp(*log);
  }
  return sum;
}

}  // namespace

std::optional<ConditionedVariables> conditioned(int equalities, const Matrix& correlations,
                                                Numbers bounds) {
  const int n = static_cast<int>(bounds.size());
  Matrix covariance = correlations;
  std::vector<double> left(bounds.begin(), bounds.end());
  ConditionedVariables result;

  for (int e = 0; e < equalities; ++e) {
    const double variance = covariance(e, e);
    if (variance <= 2 * sameVariable) {  // it follows from those before: twice the same, or wrong
      if (std::abs(left[e]) > sameVariable * std::max(1.0, std::abs(bounds[e]))) return {};
      continue;
    }
    const double deviation = std::sqrt(variance);
    result.logDensity += logNormalDensity(left[e] / deviation) - std::log(deviation);
    for (int i = e + 1; i < n; ++i) {
      const double slope = covariance(i, e) / variance;
      left[i] -= slope * left[e];
      for (int j = e + 1; j < n; ++j) covariance(i, j) -= slope * covariance(e, j);
    }
  }

  std::vector<double> deviations(n, 0);
  for (int i = equalities; i < n; ++i) {
    if (covariance(i, i) <= 2 * sameVariable) {  // it is known
      if (left[i] < -sameVariable * std::max(1.0, std::abs(bounds[i]))) return {};
      continue;
    }
    deviations[i] = std::sqrt(covariance(i, i));
    if (left[i] < certain * deviations[i]) result.which.push_back(i);
  }
  const int m = static_cast<int>(result.which.size());
  result.correlations = Matrix::identity(m);
  for (int i = 0; i < m; ++i) {
    const int a = result.which[i];
    result.bounds.push_back(left[a] / deviations[a]);
    for (int j = 0; j < i; ++j) {
      const int b = result.which[j];
      const double correlation =
          std::clamp(covariance(a, b) / (deviations[a] * deviations[b]), -1.0, 1.0);
      result.correlations(i, j) = result.correlations(j, i) = correlation;
    }
  }
  return result;
}

std::optional<double> YNORE(int equalities, const Matrix& correlations, Numbers bounds,
                            MultinormalDigits digits) {
  const auto variables = conditioned(equalities, correlations, bounds);
  if (!variables) return {};
  const Matrix& r = variables->correlations;
  const std::vector<double>& c = variables->bounds;
  if (digits != MultinormalDigits::Few) {
    const auto whole = integrateOverFactors(r, c, FactorSlopes::None);
    if (whole) return variables->logDensity + whole->log;
  }
  double above = 0;  // at least 1 - P
  for (const double bound : c) above += std::exp(DISLNP(-bound));
  const bool byComplement = digits == MultinormalDigits::OfBoth && above < 0.3 && c.size() > 1;
  const auto log = byComplement ? std::log1p(-notAllBelow(r, c)) : below(r, c);
  if (!log || XSSTOP()) return {};
  return variables->logDensity + *log;
}

}  // namespace korvelt
