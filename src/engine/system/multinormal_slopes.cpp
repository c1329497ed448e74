// The derivative of a multinormal probability by a bound is the density of that variable there
// times the probability of the others, given its value; that by a correlation is the same for the
// two variables together (Plackett). Equalities only change the conditional distribution.
#include "engine/system/multinormal_slopes.h"

#include <algorithm>
#include <cmath>

#include "base/interrupt.h"
#include "distributions/standard_normal.h"
#include "engine/system/factor_integral.h"
#include "numerics/constants.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

// The density of some variables at their bounds times the probability of the others. Where all
// slopes can't be had at once, common factors don't help with a single one either.
double logDensity(const ConditionedVariables& variables, std::initializer_list<int> given) {
  if (XSSTOP()) return -infinity;
  const int n = static_cast<int>(variables.bounds.size());
  std::vector<int> order(given);
  for (int i = 0; i < n; ++i)
    if (std::ranges::count(given, i) == 0) order.push_back(i);
  Matrix correlations(n, n);
  std::vector<double> bounds;
  for (int i = 0; i < n; ++i) {
    bounds.push_back(variables.bounds[order[i]]);
    for (int j = 0; j < n; ++j) correlations(i, j) = variables.correlations(order[i], order[j]);
  }
  return YNORE(static_cast<int>(given.size()), correlations, bounds, MultinormalDigits::Few)
      .value_or(-infinity);
}

// Of two variables at their bounds.
double logDensityOfTwo(double b, double c, double correlation) {
  const double variance = (1 - correlation) * (1 + correlation);
  if (variance < 1e-12) return -infinity;
  return logNormalDensity(b) + logNormalDensity((c - correlation * b) / std::sqrt(variance)) -
         0.5 * std::log(variance);
}

}  // namespace

std::optional<MultinormalSlopes> MultinormalSlopes::at(const PlaneVariables& variables) {
  auto given = conditioned(variables.equalities, variables.correlations, variables.bounds);
  if (!given) return {};
  MultinormalSlopes slopes(variables, *std::move(given));
  if (!slopes.findAtOnce() && !slopes.findOneByOne()) return {};
  return slopes;
}

MultinormalSlopes::MultinormalSlopes(const PlaneVariables& variables, ConditionedVariables given)
    : at_(variables), given_(std::move(given)) {
  const int n = static_cast<int>(variables.bounds.size());
  byBounds_.assign(n, 0);
  byCorrelations_.reset(n, n, notANumber);
}

bool MultinormalSlopes::findAtOnce() {
  const auto whole = integrateOverFactors(given_.correlations, given_.bounds, FactorSlopes::Wanted);
  if (!whole) return false;
  for (int i = 0; i < static_cast<int>(given_.which.size()); ++i) {
    byBounds_[given_.which[i]] = whole->byBounds[i];
    for (int j = 0; j < i; ++j)
      byCorrelations_(given_.which[i], given_.which[j]) = whole->byCorrelations(i, j);
  }
  return true;
}

bool MultinormalSlopes::findOneByOne() {
  const auto log = YNORE(0, given_.correlations, given_.bounds);
  if (!log) return false;
  log_ = *log;
  for (int i = 0; i < static_cast<int>(given_.bounds.size()); ++i) {
    repeats_.push_back(isRepeated(given_.correlations, given_.bounds, i));
    if (!repeats_[i]) byBounds_[given_.which[i]] = std::exp(logDensity(given_, {i}) - log_);
  }
  return true;
}

double MultinormalSlopes::byCorrelation(int a, int b) {
  double& slope = byCorrelations_(a, b);
  if (!std::isnan(slope)) return slope;
  slope = 0;
  if (XSSTOP()) return slope;
  const auto i = std::ranges::find(given_.which, a) - given_.which.begin();
  const auto j = std::ranges::find(given_.which, b) - given_.which.begin();
  const auto count = std::ssize(given_.which);
  if (i == count || j == count || repeats_[i] || repeats_[j]) return slope;
  constexpr double negligible = 1e-7;
  const double most =
      logDensityOfTwo(given_.bounds[i], given_.bounds[j], given_.correlations(i, j));
  if (std::exp(most - log_) < negligible * std::ranges::max(byBounds_)) return slope;
  constexpr int many = 30;
  if (count <= many) {
    const double log = logDensity(given_, {static_cast<int>(i), static_cast<int>(j)});
    return slope = std::exp(log - log_);
  }
  // So many integrals would take minutes, for a term that is small beside those of the bounds.
  if (!sample_) sample_.emplace(given_.correlations);
  const double others = sample_->partBelow(given_.bounds, static_cast<int>(i), static_cast<int>(j));
  return slope = others * std::exp(most - log_);
}

// Without equalities the variables change as they stand.
double MultinormalSlopes::alongPlain(const Matrix& correlations, Numbers bounds) {
  double sum = DDOT(byBounds_, bounds);
  for (int b = 0; b < correlations.columns(); ++b) {
    for (int a = b + 1; a < correlations.columns(); ++a)
      if (correlations(a, b) != 0) sum += byCorrelation(a, b) * correlations(a, b);
  }
  return sum;
}

double MultinormalSlopes::along(const Matrix& correlations, Numbers bounds) {
  if (at_.equalities == 0) return alongPlain(correlations, bounds);
  double largest = DASUM(bounds);
  for (const double slope : correlations.elements()) largest = std::max(largest, std::abs(slope));
  if (largest == 0) return 0;
  // Conditioning costs next to nothing, so its derivative is a difference of two.
  const double step = 1e-5 / largest;
  const auto moved = [&](double distance) {
    PlaneVariables there = at_;
    DAXPY(distance, correlations.elements(), there.correlations.elements());
    DAXPY(distance, bounds, there.bounds);
    return conditioned(there.equalities, there.correlations, there.bounds);
  };
  const auto up = moved(step), down = moved(-step);
  if (!up || !down) return 0;
  double sum = up->logDensity - down->logDensity;
  // A variable that counts on one side only is certain, or follows from the equalities.
  std::vector<std::pair<int, int>> both;
  for (std::size_t i = 0; i < up->which.size(); ++i) {
    const auto same = std::ranges::find(down->which, up->which[i]);
    if (same != down->which.end())
      both.emplace_back(static_cast<int>(i), static_cast<int>(same - down->which.begin()));
  }
  for (const auto& [i, j] : both) {
    const int a = up->which[i];
    sum += byBounds_[a] * (up->bounds[i] - down->bounds[j]);
    for (const auto& [k, l] : both) {
      const int b = up->which[k];
      const double change = up->correlations(i, k) - down->correlations(j, l);
      if (b < a && change != 0) sum += byCorrelation(a, b) * change;
    }
  }
  return sum / (2 * step);
}

}  // namespace korvelt
