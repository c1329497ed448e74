#include "distributions/weibull_fit.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "distributions/numbers.h"

namespace korvelt {
namespace {

using Result = std::array<double, 3>;

void expectNear(const Result& result, const Result& expected) {
  for (int i = 0; i < 3; ++i) EXPECT_NEAR(result[i], expected[i], 1e-9 * std::abs(expected[i]));
}

// Weibull (alpha 2, beta 1.5) above 10.
double exceedance(double x) { return std::exp(-std::pow((x - 10) / 2, 1.5)); }

TEST(WeibullFit, PointsOfADistributionGiveItBack) {
  const std::vector values{10.5, 12.0, 13.0, 17.0};
  std::vector<double> probabilities;
  for (const double x : values) probabilities.push_back(exceedance(x));
  const double mean = 10 + 2 * std::tgamma(1 + 1 / 1.5);
  const double deviation =
      2 * std::sqrt(std::tgamma(1 + 2 / 1.5) - std::pow(std::tgamma(1 + 1 / 1.5), 2));
  const std::pair<int, Result> sequences[] = {
      {sequence::deltaBetaLow, {std::pow(2, -1.5), 1.5, 10}},
      {sequence::alphaBetaLow, {2, 1.5, 10}},
      {sequence::meanDeviationLow, {mean, deviation, 10}},
      {sequence::meanCoVLow, {mean, deviation / mean, 10}}};
  for (const auto& [sequence, expected] : sequences) {
    Result result{};
    ASSERT_EQ(WBLFTN(sequence, values, probabilities, {}, 10, result), Status::Ok);
    expectNear(result, expected);
    ASSERT_EQ(WBLFTN(sequence, values, probabilities, std::vector{1.0, 5.0, 0.1, 2.0}, 10, result),
              Status::Ok);
    expectNear(result, expected);
    // At 12 the probability is 1 - 1/e, where the double logarithm is 0.
    ASSERT_EQ(WBLFT2(sequence, 12, 17, 1 - exceedance(12), 1 - exceedance(17), 10, result),
              Status::Ok);
    expectNear(result, expected);
  }
}

TEST(WeibullFit, RefusesWhatIsNoDistribution) {
  Result result{7, 7, 7};
  const auto fit = [&](std::vector<double> x, std::vector<double> q) {
    return WBLFTN(sequence::alphaBetaLow, x, q, {}, 0, result);
  };
  EXPECT_EQ(fit({1}, {0.5}), Status::Failed);
  EXPECT_EQ(fit({1, 0}, {0.5, 0.9}), Status::Failed);  // on the lower bound
  EXPECT_EQ(fit({1, 2}, {0.5, 1}), Status::Failed);    // certain
  EXPECT_EQ(fit({1, 1}, {0.5, 0.4}), Status::Failed);  // one value
  EXPECT_EQ(fit({1, 2}, {0.5, 0.6}), Status::Failed);  // falls
  EXPECT_EQ(fit({1, 2}, {0.5, std::nan("")}), Status::Failed);
  for (const double p : {0.0, 0.5, 0.4, 1.0, std::nan("")})
    EXPECT_EQ(WBLFT2(sequence::alphaBetaLow, 1, 2, 0.5, p, 0, result), Status::Failed);
  EXPECT_EQ(WBLFT2(sequence::limits, 1, 2, 0.5, 0.6, 0, result), Status::Failed);
  EXPECT_EQ(result, (Result{7, 7, 7}));
}

}  // namespace
}  // namespace korvelt
