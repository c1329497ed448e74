// Expected values: 40-digit arithmetic.
#include "distributions/standard_normal.h"

#include <gtest/gtest.h>

#include <cmath>

namespace korvelt {
namespace {

struct FractileCase {
  double z, logProbability;
};

TEST(StandardNormal, LogarithmAndItsInverseAreRightInBothTails) {
  const FractileCase cases[] = {
      {-1e4, -50000010.129279119}, {-40, -804.608442013754},    {-38, -726.5572160188201},
      {-10, -53.23128515051247},   {-1, -1.841021645009264},    {0, -0.6931471805599453},
      {5, -2.866516129637636e-07}, {8, -6.220960574271786e-16}, {30, -4.906713927148187e-198}};
  for (const auto& [z, logProbability] : cases) {
    EXPECT_NEAR(DISLNP(z) / logProbability, 1, 1e-13) << z;
    EXPECT_NEAR(DISLNI(logProbability), z, 1e-13 * (1 + std::abs(z)));
  }
}

TEST(StandardNormal, LogarithmInverseEndsAtTheLimitsOfDoubles) {
  EXPECT_NEAR(DISLNI(0), 36.5639, 1e-4);
  EXPECT_NEAR(DISLNI(1), 36.5639, 1e-4);
  EXPECT_EQ(DISLNI(-1e300), -2.6362588671825285e+146);
  EXPECT_EQ(DISLNI(-INFINITY), -2.6362588671825285e+146);
  EXPECT_TRUE(std::isnan(DISLNI(std::nan(""))));
  EXPECT_TRUE(std::isnan(DISLNP(std::nan(""))));
}

TEST(StandardNormal, RelatedFunctions) {
  EXPECT_NEAR(DISLLP(0), -0.36651292058166435, 1e-15);
  EXPECT_NEAR(DISLLP(-40), 6.690355751648, 1e-12);
  EXPECT_NEAR(DISLLP(8), -35.01343715991, 1e-11);
  EXPECT_NEAR(DISLLP(40), -804.608442013754, 1e-11);
  EXPECT_NEAR(DISMRT(-40), 40.02496884721, 1e-11);
  double z = 7;
  EXPECT_EQ(DISNIP(1e-9, z), Status::Ok);
  EXPECT_NEAR(z, -5.997807015, 1e-9);
  EXPECT_EQ(DISNIP(1e-300, z), Status::Ok);
  EXPECT_NEAR(z, -37.0470962994, 1e-10);
  EXPECT_EQ(DISNIP(0.5, z), Status::Ok);
  EXPECT_EQ(z, 0);
  EXPECT_EQ(DISNIP(1, z), Status::Failed);
}

TEST(StandardNormal, DensityAndTailsHaveTheirLimitsFarOut) {
  DensityResult result;
  EXPECT_EQ(DISNOR(DensityMode::DensityAndUpper, 40, result), Status::Failed);
  EXPECT_EQ(result.density, 0);
  EXPECT_EQ(result.probability, 0);
  EXPECT_EQ(DISNOR(DensityMode::Lower, 40, result), Status::Ok);
  EXPECT_EQ(result.probability, 1);
  EXPECT_EQ(DISNOR(DensityMode::DensityAndLower, -37, result), Status::Failed);
  EXPECT_NEAR(result.probability / 5.725571222e-300, 1, 1e-9);
  EXPECT_EQ(DISNOR(DensityMode::LogDensity, 50, result), Status::Ok);
  EXPECT_NEAR(result.density, -1250.9189385332047, 1e-12);
}

TEST(StandardNormal, SumOfExponentialsNeitherOverflowsNorCancels) {
  double sign = 7;
  EXPECT_EQ(DISLSE(3, 3, 1, -1, sign), 0);
  EXPECT_EQ(sign, 0);
  EXPECT_NEAR(DISLSE(0, -1e-20, 1, -1, sign), std::log(1e-20), 1e-12);
  EXPECT_EQ(sign, 1);
  EXPECT_NEAR(DISLSE(5000, 5001, 1, -1, sign), 5001 + std::log(1 - std::exp(-1)), 1e-11);
  EXPECT_EQ(sign, -1);
  EXPECT_NEAR(DISLSE(-5000, -5000, -1, -1, sign), -5000 + std::log(2), 1e-11);
  EXPECT_EQ(sign, -1);
}

}  // namespace
}  // namespace korvelt
