#include "distributions/correlation.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

#include "base/messages.h"
#include "distributions/standard_normal.h"
#include "distributions/tables.h"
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

struct AngleRule {
  std::array<double, 24> nodes, weights;

  AngleRule() {
    if (GAUSRL(WeightFunction::Legendre, nodes, weights) != Status::Ok) weights.fill(0);
  }
};

// A discrete variable: where its fractile passes z, its value rises.
struct Step {
  double z, rise;
};

constexpr double manyValues = 10;  // in a standard deviation
// From this deviation on, a series gives two counts the correlation that their steps have, and a
// hundred times faster: parameters that are variables ask for it in each simulation.
constexpr double leastForSeries = 5;

// Of very many values every m-th will do, because the density hardly changes from one to the next.
Status stepsOf(const Distribution& distribution, std::vector<Step>& steps) {
  constexpr double everything = 37, negligible = 1e-10, most = 1e6;
  double first = 0, last = 0, deviation = 0;
  if (DISVTZ(distribution, -everything, first) != Status::Ok ||
      DISVTZ(distribution, everything, last) != Status::Ok ||
      DISMOM(distribution, Moment::Deviation, deviation) != Status::Ok)
    return Status::Failed;
  const double stride = std::max(1.0, std::floor(deviation / manyValues));
  const double count = std::ceil((last - first) / stride);
  if (count > most) return Status::Failed;  // doubles can't tell such large values apart
  for (double i = 0; i < count; ++i) {
    double z = 0;  // none where all probability lies on one side, as far as doubles tell
    if (DISZTV(distribution, first + i * stride, z, Report::Off) != Status::Ok) continue;
    if (normalDensity(z) * stride > negligible * deviation) steps.push_back({z, stride});
  }
  return steps.empty() ? Status::Failed : Status::Ok;
}

bool isDiscrete(const Distribution& distribution) {
  return DISPRP(distribution.family(), FamilyProperty::Discrete);
}

// The correlation of the values, by that of the fractiles.
class CorrelationCurve {
 public:
  Status set(const Distribution& first, const Distribution& second) {
    double deviation1 = 0, deviation2 = 0;
    for (const Status status : {DISMOM(first, Moment::Deviation, deviation1),
                                DISMOM(second, Moment::Deviation, deviation2)})
      if (status != Status::Ok) return status;
    scale_ = 1 / deviation1 / deviation2;
    const bool areCounts = isDiscrete(first) && isDiscrete(second);
    if (areCounts && std::min(deviation1, deviation2) < leastForSeries) {
      const Status status = stepsOf(first, first_);
      return status == Status::Ok ? stepsOf(second, second_) : status;
    }
    if (areCounts) slack_ = scale_ / 12;
    std::array<double, terms> a, b;
    for (const Status status : {DISHEX(first, a), DISHEX(second, b)})
      if (status != Status::Ok) return status;
    double factorial = 1;
    for (std::size_t k = 0; k < terms; ++k) {
      factorial *= static_cast<double>(k + 1);
      coefficients_[k] = (a[k] / deviation1) * (b[k] / deviation2) / factorial;
    }
    return Status::Ok;
  }

  // What the curve may lack of a correlation of 1; so it goes on that far beyond.
  double slack() const { return slack_; }

  double at(double r) const {
    if (!first_.empty()) {
      const double possible = std::clamp(r, -1.0, 1.0);
      return sumOfSteps(std::asin(possible)) * (r / (r == 0 ? 1 : possible));
    }
    double sum = 0;
    for (std::size_t k = terms; k-- > 0;) sum = (sum + coefficients_[k]) * r;
    return sum;
  }

  double slope(double r) const {
    if (!first_.empty()) return byAngle(std::asin(r)) / std::sqrt(1 - r * r);
    double sum = 0;
    for (std::size_t k = terms; k-- > 0;)
      sum = sum * r + static_cast<double>(k + 1) * coefficients_[k];
    return sum;
  }

 private:
  // Two steps give the covariance P(both are passed) - P(first) P(second), whose derivative by the
  // correlation sin(angle) of the fractiles is their joint density.
  double byAngle(double angle) const {
    const double half = 0.25 * std::numbers::pi - 0.5 * angle;
    const double apart = 2 * std::pow(std::sin(half), 2),
                 together = 2 * std::pow(std::cos(half), 2);
    const auto part = [](double distance, double width) {
      return distance == 0 ? 0 : distance * distance / width;
    };
    double sum = 0;
    for (const Step& one : first_)
      for (const Step& other : second_)
        sum += one.rise * other.rise *
               std::exp(-0.25 * (part(one.z - other.z, apart) + part(one.z + other.z, together)));
    return scale_ * sum / (2 * std::numbers::pi);
  }

  double sumOfSteps(double angle) const {
    static const AngleRule rule;
    double sum = 0;
    for (std::size_t i = 0; i < rule.nodes.size(); ++i)
      sum += rule.weights[i] * byAngle(0.5 * angle * (1 + rule.nodes[i]));
    return 0.5 * angle * sum;
  }

  static constexpr std::size_t terms = 9;
  std::array<double, terms> coefficients_{};  // of a power series
  std::vector<Step> first_, second_;          // of two discrete variables: it would need too many
  double scale_ = 1, slack_ = 1e-5;
};

}  // namespace

Status DISHEX(const Distribution& distribution, std::span<double> coefficients) {
  std::array<double, highestOrder> sums{};
  const std::size_t orders = std::min(coefficients.size(), sums.size());
  if (isDiscrete(distribution)) {
    std::vector<Step> steps;
    if (const Status status = stepsOf(distribution, steps); status != Status::Ok) return status;
    for (const auto& [z, rise] : steps) {
      double before = 0, polynomial = 1;
      for (std::size_t k = 0; k < orders; ++k) {
        sums[k] += rise * normalDensity(z) * polynomial;
        const double next = z * polynomial - static_cast<double>(k) * before;
        before = polynomial;
        polynomial = next;
      }
    }
  } else {
    static const NormalRule rule;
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
  }
  std::ranges::fill(coefficients, 0);
  std::copy_n(sums.begin(), orders, coefficients.begin());
  return Status::Ok;
}

Status DISCOR(CorrelationOf wanted, const Distribution& first, const Distribution& second,
              double given, double& result) {
  constexpr double largest = 0.9999999999;
  if (std::isnan(given)) {
    fill("Cannot calculate normalized correlation from: $$G$$$$$$$$", given);
    MSGUSE(Level::Note);
    return Status::Failed;
  }
  if (wanted == CorrelationOf::Values && std::abs(given) > 1) return Status::Failed;
  CorrelationCurve curve;
  if (curve.set(first, second) != Status::Ok) return Status::Failed;
  if (wanted == CorrelationOf::Values) {
    result = curve.at(given);
    return Status::Ok;
  }
  // The curve rises with the correlation of the fractiles.
  const double end = std::copysign(1 + curve.slack(), given);
  if (std::abs(given) > std::abs(curve.at(end)) || curve.at(end) * given < 0) {
    result = std::copysign(largest, given);
    return Status::Failed;
  }
  const double r = BRZERO(
      -end, end, [&](double at) { return curve.at(at) - given; }, 1e-14);
  result = std::clamp(r, -largest, largest);
  return Status::Ok;
}

Status correlationSlope(const Distribution& first, const Distribution& second, double ofFractiles,
                        double& slope) {
  CorrelationCurve curve;
  if (const Status status = curve.set(first, second); status != Status::Ok) return status;
  slope = curve.slope(ofFractiles);
  return Status::Ok;
}

}  // namespace korvelt
