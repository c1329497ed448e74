#include "engine/form/importance_factors.h"

#include <gtest/gtest.h>

#include "engine/form/orthonormal_basis.h"
#include "numerics/matrix_products.h"

namespace korvelt {
namespace {

TEST(ImportanceFactors, GroupsComeLast) {
  struct {
    std::vector<double> alpha;
    std::vector<int> groups;
    std::vector<double> expected;
  } cases[] = {
      {{0.6, -0.8}, {}, {36, 64}},
      {{3, 0, 4, 5}, {0, 0, 0, 0}, {18, 0, 32, 50}},
      {{3, 5, 4, 0}, {1, 0, 1, 2}, {50, 50, 0}},
      {{7}, {}, {100}},
      {{0, 0}, {}, {}},
  };
  for (const auto& c : cases) {
    const std::vector<double> percent = DBTOIM(c.alpha, c.groups).percent;
    ASSERT_EQ(percent.size(), c.expected.size());
    for (std::size_t i = 0; i < percent.size(); ++i) EXPECT_NEAR(percent[i], c.expected[i], 1e-12);
  }
}

TEST(ImportanceFactors, DeviationsOfAnEstimate) {
  // Two factors add up to 100, so they vary alike: 100 * d(a^2 / (a^2 + b^2)) = 100 * 2ab (b da - a
  // db) / (a^2 + b^2)^2.
  const std::vector<double> alpha{0.6, 0.8}, deviations{0.01, 0.02};
  const ImportanceFactors factors = DBTOIM(alpha, {}, deviations);
  const double expected = 100 * 0.96 * std::hypot(0.8 * 0.01, 0.6 * 0.02);
  ASSERT_EQ(factors.deviations.size(), 2U);
  EXPECT_NEAR(factors.deviations[0], expected, 1e-10);
  EXPECT_NEAR(factors.deviations[1], expected, 1e-10);
}

TEST(OrthonormalBasis, SpansTheGivenColumnsFirst) {
  const Matrix given{{1, 1}, {2, 0}, {0, 3}, {1, 1}};
  const auto basis = YORTHN(given);
  ASSERT_TRUE(basis);
  Matrix product;
  FKMMTA(*basis, *basis, product);
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j) EXPECT_NEAR(product(i, j), i == j, 1e-14);
  FKMMTA(*basis, given, product);  // triangular
  for (const auto& [row, column] : {std::pair{1, 0}, {2, 0}, {3, 0}, {2, 1}, {3, 1}})
    EXPECT_NEAR(product(row, column), 0, 1e-14);
  EXPECT_FALSE(YORTHN({{1, 2}, {1, 2}}));
  EXPECT_FALSE(YORTHN({{0}, {0}}));
}

}  // namespace
}  // namespace korvelt
