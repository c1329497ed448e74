#include "engine/system/quadratic_form.h"

#include <gtest/gtest.h>

#include <cmath>

#include "distributions/standard_normal.h"

namespace korvelt {
namespace {

// P(Z > beta + sum of curvature / 2 * Y^2), by the trapezoidal rule in two curved coordinates.
std::pair<double, double> paraboloidTruth(double beta, const std::vector<double>& curvatures) {
  constexpr double step = 0.05;
  double probability = 0, density = 0;
  for (double x = -9; x < 9; x += step) {
    for (double y = -9; y < 9; y += step) {
      const double surface = beta + 0.5 * (curvatures[0] * x * x + curvatures[1] * y * y);
      const double weight = step * step * normalDensity(x) * normalDensity(y);
      probability += weight * normalProbability(-surface);
      density += weight * normalDensity(surface);
    }
  }
  return {probability, density};
}

TEST(QuadraticForm, Paraboloids) {
  for (const double beta : {-2.0, 0.0, 1.0, 3.0, 6.0}) {
    for (const double first : {-0.15, 0.0, 0.2, 1.5}) {
      const std::vector<double> curvatures{first, 0.3};
      const auto [probability, density] = paraboloidTruth(beta, curvatures);
      const QuadraticForm form = paraboloid(beta, curvatures);
      EXPECT_NEAR(std::exp(QDRFRM(form, QuadraticMode::Probability).value()) / probability, 1, 1e-6)
          << beta << ' ' << first;
      EXPECT_NEAR(std::exp(QDRFRM(form, QuadraticMode::Density).value()) / density, 1, 1e-6)
          << beta << ' ' << first;
    }
  }
  // A plane, where the probability is below the smallest number.
  EXPECT_NEAR(QDRFRM(paraboloid(40, std::vector<double>{0}), QuadraticMode::Probability).value(),
              DISLNP(-40), 1e-6);
  // And one where it rounds to 1.
  EXPECT_NEAR(QDRFRM(paraboloid(-9, std::vector<double>{0}), QuadraticMode::Probability).value() /
                  DISLNP(9),
              1, 1e-6);
}

TEST(QuadraticForm, Ball) {
  // (X - 5)^2 + Y^2 + Z^2 < 4 from its design point (3, 0, 0), divided by the gradient's length 4.
  Matrix curvature = Matrix::identity(3);
  for (double& element : curvature.elements()) element *= 0.5;
  const auto form =
      expansion(std::vector<double>{3, 0, 0}, std::vector<double>{1, 0, 0}, curvature);
  ASSERT_TRUE(form);
  EXPECT_NEAR(std::exp(QDRFRM(*form, QuadraticMode::Probability).value()), 4.635283E-4, 1e-9);
}

// 3.679 + 0.515 X^2 - 0.169 Y^2 < 0, far from the medians on both sides.
TEST(QuadraticForm, RareSaddles) {
  const QuadraticForm saddle{3.679, {0.515, -0.169}, {0, 0}};
  double truth = 0;
  constexpr double step = 0.01;
  for (double x = -9; x < 9; x += step)
    truth += 2 * step * normalDensity(x) *
             normalProbability(-std::sqrt((3.679 + 0.515 * x * x) / 0.169));
  EXPECT_NEAR(std::exp(QDRFRM(saddle, QuadraticMode::Probability).value()) / truth, 1, 1e-4);
}

}  // namespace
}  // namespace korvelt
