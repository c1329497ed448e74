#include <gtest/gtest.h>

#include <cmath>

#include "distributions/distribution.h"

namespace korvelt {
namespace {

struct DensityCase {
  int extreme;
  DensityMode mode;
  double x, density, probability;  // NaN: not asked for
};

TEST(Density, OfTheExtremeOfSeveralNormalValues) {
  const double nan = std::nan("");
  const DensityCase cases[] = {
      {0, DensityMode::DensityAndLower, 0, 0.3989422804014327, 0.5},
      {3, DensityMode::Density, 0, 0.2992067103010745, nan},
      {3, DensityMode::DensityAndLower, 0, 0.2992067103010745, 0.125},
      {3, DensityMode::LogDensity, 0, std::log(0.2992067103010745), nan},
      {-2, DensityMode::Upper, 0, nan, 0.25},
      {-2, DensityMode::Lower, -10, nan, 2 * 7.61985302416052607e-24},
      {10, DensityMode::Upper, 10, nan, 7.61985302416052607e-23},
  };
  for (const DensityCase& c : cases) {
    SCOPED_TRACE(testing::Message() << c.extreme << " at " << c.x);
    Distribution variable;
    ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{0.0, 1.0}, variable),
              Status::Ok);
    DISATR(variable, c.extreme);
    DensityResult result{nan, nan};
    ASSERT_EQ(DISDDI(variable, c.mode, c.x, result), Status::Ok);
    for (const auto& [found, right] :
         {std::pair{result.density, c.density}, std::pair{result.probability, c.probability}})
      if (std::isnan(right)) {
        EXPECT_TRUE(std::isnan(found));
      } else
        EXPECT_NEAR(found, right, 1e-13 * std::abs(right));
  }
}

}  // namespace
}  // namespace korvelt
