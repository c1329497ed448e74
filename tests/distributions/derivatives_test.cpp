#include <gtest/gtest.h>

#include <cmath>

#include "distributions/distribution.h"

namespace korvelt {
namespace {

TEST(Derivatives, OfTheLargestOfSeveralValuesCarryTheChainFactor) {
  Distribution load;
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{10.0, 2.0}, load),
            Status::Ok);
  DISATR(load, 5);
  const double z = 1.5, h = 1e-4;
  double x = 0, above = 0, below = 0;
  ASSERT_EQ(DISVTZ(load, z, x), Status::Ok);
  ASSERT_EQ(DISVTZ(load, z + h, above), Status::Ok);
  ASSERT_EQ(DISVTZ(load, z - h, below), Status::Ok);
  double dxdz = 0;
  std::array<double, 2> dxdp{};
  ASSERT_EQ(DISZVP(load, {&z, 1}, {&x, 1}, {&dxdz, 1}, std::array{2, 1}, dxdp), Status::Ok);
  EXPECT_NEAR(dxdz, (above - below) / (2 * h), 1e-7);
  EXPECT_NEAR(dxdp[0], (x - 10) / 2, 1e-12);  // the fractile of one value stays
  EXPECT_EQ(dxdp[1], 1);
}

TEST(Derivatives, OfCorrelatedNormalValues) {
  // Correlation, deviations, means.
  const std::array input{0.6, 2.0, 1e-6, 100.0, 1e-3};
  Distribution pair;
  ASSERT_EQ(DISPAR(family::multiNormal, sequence::correlationsDeviationsMeans, input, pair),
            Status::Ok);
  const std::array z{0.5, -1.0};
  std::array<double, 2> x{};
  ASSERT_EQ(DISVTZ(pair, z, x), Status::Ok);
  EXPECT_DOUBLE_EQ(x[0], 101);
  EXPECT_DOUBLE_EQ(x[1], 1e-3 + 1e-6 * (0.6 * 0.5 - 0.8));

  std::array<double, 4> dxdz{};
  std::array<double, 10> dxdp{};
  ASSERT_EQ(DISZVP(pair, z, x, dxdz, std::array{1, 2, 3, 4, 5}, dxdp), Status::Ok);
  const std::array right{2.0, 0.6e-6, 0.0, 0.8e-6};
  for (std::size_t i = 0; i < 4; ++i) EXPECT_NEAR(dxdz[i], right[i], 1e-15);
  const std::array rightInput{0.0, 1e-6 * (0.5 + 0.75), 0.5, 0.0, 0.0, -0.5, 1.0, 0.0, 0.0, 1.0};
  for (std::size_t i = 0; i < 10; ++i)
    EXPECT_NEAR(dxdp[i], rightInput[i], 1e-7 * std::abs(rightInput[i]) + 1e-14) << i;

  // The first value is given by its fractile, the second one by itself.
  std::array<double, 2> fractiles{0.5, 0};
  std::array<double, 2> values{0, x[1]};
  ASSERT_EQ(DISZTV(pair, values, std::array{1, 2}, fractiles), Status::Ok);
  EXPECT_DOUBLE_EQ(values[0], 101);
  EXPECT_NEAR(fractiles[1], -1, 1e-9);
}

}  // namespace
}  // namespace korvelt
