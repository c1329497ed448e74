#include "engine/optim/quasi_newton_matrix.h"

#include <gtest/gtest.h>

#include <random>

using namespace korvelt;

TEST(QuasiNewtonMatrix, ChangesItsFactors) {
  Matrix lower{{0, 0}, {0.5, 0}};
  std::vector<double> diagonal{4, 2}, z{1, 2}, w{1, 0};
  LDLUPD(lower, diagonal, z, w);
  EXPECT_NEAR(lower(1, 0), 1, 1e-14);
  EXPECT_NEAR(diagonal[0], 4, 1e-14);
  EXPECT_NEAR(diagonal[1], 3, 1e-14);

  w = {100, 0};  // more than the matrix has
  z = {0, 0};
  LDLUPD(lower, diagonal, z, w);
  EXPECT_GT(diagonal[0], 0);
  EXPECT_GT(diagonal[1], 0);
}

// Both forms hold the same matrix, whatever is added.
TEST(QuasiNewtonMatrix, FormsAgree) {
  std::mt19937 generator(31);
  std::normal_distribution<double> normal;
  const int n = 8;
  QuasiNewtonMatrix plain, factored;
  plain.reset(n, QuasiNewtonMatrix::Form::Plain);
  factored.reset(n, QuasiNewtonMatrix::Form::Factored);
  std::vector<double> x(n), expected(n), product(n);
  for (int round = 0; round < 50; ++round) {
    std::vector<double> y(n), w(n);
    for (int i = 0; i < n; ++i) {
      x[i] = normal(generator);
      y[i] = std::pow(10, round % 5 - 2) * normal(generator);
    }
    const double curvature = plain.multiply(x, w);  // B x x'B / x'B x can always be taken away
    for (double& value : w) value *= 0.9 / std::sqrt(curvature);
    std::vector<double> y2 = y, w2 = w;
    ASSERT_TRUE(plain.update(y, w));
    ASSERT_TRUE(factored.update(y2, w2));
    const double size = plain.multiply(x, expected);
    EXPECT_NEAR(factored.multiply(x, product), size, 1e-9 * size);
    for (int i = 0; i < n; ++i) EXPECT_NEAR(product[i], expected[i], 1e-9 * (1 + size));
  }
}
