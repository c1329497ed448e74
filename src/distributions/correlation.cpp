#include "distributions/correlation.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "base/messages.h"
#include "numerics/constants.h"
#include "numerics/gauss_rules.h"
#include "numerics/root_search.h"

namespace korvelt {

namespace {

constexpr int highestOrder = 19;

// Means over a standard normal variable by 20 points.
struct NormalRule {
  std::array<double, highestOrder + 1> nodes, weights;

  NormalRule() {
    if (GAUSRL(WeightFunction::Hermite, nodes, weights) != Status::Ok) weights.fill(0);
    for (double& node : nodes) node *= std::numbers::sqrt2;
    for (double& weight : weights) weight /= sqrtPi;
  }
};

// The correlation of the values as a power series of that of the fractiles.
class CorrelationSeries {
 public:
  Status set(const Distribution& first, const Distribution& second) {
    std::array<double, terms> a, b;
    double deviation1 = 0, deviation2 = 0;
    for (const Status status :
         {DISHEX(first, a), DISHEX(second, b), DISMOM(first, Moment::Deviation, deviation1),
          DISMOM(second, Moment::Deviation, deviation2)})
      if (status != Status::Ok) return status;
    double factorial = 1;
    for (std::size_t k = 0; k < terms; ++k) {
      factorial *= static_cast<double>(k + 1);
      coefficients_[k] = (a[k] / deviation1) * (b[k] / deviation2) / factorial;
    }
    return Status::Ok;
  }

  double at(double r) const {
    double sum = 0;
    for (std::size_t k = terms; k-- > 0;) sum = (sum + coefficients_[k]) * r;
    return sum;
  }

 private:
  static constexpr std::size_t terms = 9;
  std::array<double, terms> coefficients_{};
};

}  // namespace

Status DISHEX(const Distribution& distribution, std::span<double> coefficients) {
  static const NormalRule rule;
  std::array<double, highestOrder> sums{};
  const std::size_t orders = std::min(coefficients.size(), sums.size());
  for (std::size_t j = 0; j < rule.nodes.size(); ++j) {
    const double z = rule.nodes[j];
    double x = 0;
    if (const Status status = DISVTZ(distribution, z, x); status != Status::Ok) return status;
    double before = 1, polynomial = z;
    for (std::size_t k = 0; k < orders; ++k) {
      sums[k] += rule.weights[j] * x * polynomial;
      const double next = z * polynomial - static_cast<double>(k + 1) * before;
      before = polynomial;
      polynomial = next;
    }
  }
  std::ranges::fill(coefficients, 0);
  std::copy_n(sums.begin(), orders, coefficients.begin());
  return Status::Ok;
}

Status DISCOR(CorrelationOf wanted, const Distribution& first, const Distribution& second,
              double given, double& result) {
  constexpr double slack = 1e-5;  // what the series may lack of a correlation of 1
  constexpr double largest = 0.9999999999;
  if (std::isnan(given)) {
    fill("Cannot calculate normalized correlation from: $$G$$$$$$$$", given);
    MSGUSE(Level::Note);
    return Status::Failed;
  }
  if (wanted == CorrelationOf::Values && std::abs(given) > 1) return Status::Failed;
  CorrelationSeries series;
  if (series.set(first, second) != Status::Ok) return Status::Failed;
  if (wanted == CorrelationOf::Values) {
    result = series.at(given);
    return Status::Ok;
  }
  // The series grows with the correlation of the fractiles.
  const double end = std::copysign(1 + slack, given);
  if (std::abs(given) > std::abs(series.at(end)) || series.at(end) * given < 0) {
    result = std::copysign(largest, given);
    return Status::Failed;
  }
  const double r = BRZERO(
      -end, end, [&](double at) { return series.at(at) - given; }, 1e-14);
  result = std::clamp(r, -largest, largest);
  return Status::Ok;
}

}  // namespace korvelt
