#include "envfatigue/reports/cosine_shares.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numbers>

namespace korvelt {
namespace {

// Also where a step doesn't fit into the half circle, or so many points are not shown.
TEST(CosineShares, StandNoFartherApartThanAskedFor) {
  constexpr double degree = std::numbers::pi / 180;
  for (const double spacing : {90.0, 53.0, 7.2, 0.51, 0.3}) {
    SeaFunction function;
    tabulateCosine(2, spacing, function);
    const std::vector<double>& angles = function.abscissae;
    ASSERT_LE(angles.size(), 360);
    EXPECT_DOUBLE_EQ(angles.front(), -90 * degree);
    EXPECT_DOUBLE_EQ(angles.back(), 90 * degree);
    for (std::size_t i = 1; i < angles.size(); ++i)
      ASSERT_LE(angles[i] - angles[i - 1], 1.001 * std::max(spacing, 180.0 / 359) * degree)
          << spacing;
  }
}

}  // namespace
}  // namespace korvelt
