#include "engine/system/union_bounds.h"

#include <gtest/gtest.h>

namespace korvelt {
namespace {

TEST(UnionBounds, IndependentParts) {
  // X > 2, Y > 2.5, Z > 3
  const double p[] = {0.0227501319, 0.00620966533, 0.00134989803};
  Matrix common(3, 3);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j) common(i, j) = i == j ? p[i] : p[i] * p[j];
  const UnionBounds bounds = YDTBOU(common);
  EXPECT_NEAR(bounds.lower, 0.0301293318, 1e-9);
  EXPECT_NEAR(bounds.upper, 0.0301377142, 1e-9);
}

TEST(UnionBounds, ExactCases) {
  struct {
    Matrix common;
    double lower, upper;
  } cases[] = {
      {{{0.1}}, 0.1, 0.1},
      {{{0.1, 0.02}, {0.02, 0.05}}, 0.13, 0.13},
      {{{0.1, 0, 0}, {0, 0.2, 0}, {0, 0, 0.3}}, 0.6, 0.6},
      // The second contains the first, and both are apart from the third.
      {{{0.1, 0.1, 0}, {0.1, 0.2, 0}, {0, 0, 0.3}}, 0.5, 0.5},
      // Neighbours overlap in a row: the spanning tree gives the exact value.
      {{{0.1, 0.05, 0}, {0.05, 0.1, 0.05}, {0, 0.05, 0.1}}, 0.2, 0.2},
  };
  for (const auto& c : cases) {
    const UnionBounds bounds = YDTBOU(c.common);
    EXPECT_NEAR(bounds.lower, c.lower, 1e-12);
    EXPECT_NEAR(bounds.upper, c.upper, 1e-12);
  }
}

}  // namespace
}  // namespace korvelt
