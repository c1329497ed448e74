#include "numerics/adaptive_integral.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

using namespace korvelt;

TEST(AdaptiveIntegral, SmoothBentAndJumping) {
  double integral = 0;
  int calls = 0;
  const auto decay = [&](double x) { return ++calls, std::exp(-5 * x); };
  ASSERT_EQ(integrate(decay, 0, 10, {}, 1e-9, integral), Integration::Done);
  EXPECT_NEAR(integral, 0.2, 1e-10);
  ASSERT_EQ(integrate(decay, 10, 0, {}, 1e-9, integral), Integration::Done);
  EXPECT_NEAR(integral, -0.2, 1e-10);
  ASSERT_EQ(integrate(decay, 3, 3, {}, 1e-9, integral), Integration::Done);
  EXPECT_EQ(integral, 0);

  const auto bend = [](double x) { return std::abs(x - 0.3); };
  ASSERT_EQ(integrate(bend, 0, 1, {}, 1e-9, integral), Integration::Done);
  EXPECT_NEAR(integral, (0.09 + 0.49) / 2, 1e-9);

  const auto jump = [&](double x) { return ++calls, x <= 0.3 ? 1 : 2; };
  ASSERT_EQ(integrate(jump, 0, 1, {}, 1e-9, integral), Integration::Done);
  EXPECT_NEAR(integral, 1.7, 1e-6);
  calls = 0;
  ASSERT_EQ(integrate(jump, 0, 1, std::array{7.0, 0.3}, 1e-9, integral), Integration::Done);
  EXPECT_NEAR(integral, 1.7, 1e-11);
  EXPECT_LE(calls, 2 * 33);
  // So narrow that a jump can't be kept off.
  ASSERT_EQ(integrate(jump, 0.3, std::nextafter(0.3, 1), {}, 1e-9, integral), Integration::Done);
  EXPECT_NEAR(integral, 0, 1e-15);
}

// Wherever the bend lies between the points.
TEST(AdaptiveIntegral, FindsEveryBend) {
  for (int i = 1; i < 1000; ++i) {
    const double bend = i / 1000.0;
    const auto f = [&](double x) { return std::min(1.0, std::exp(-5 * (x - bend))); };
    double integral = 0;
    ASSERT_EQ(integrate(f, 0, 1, {}, 1e-7, integral), Integration::Done);
    EXPECT_NEAR(integral, bend + (1 - std::exp(-5 * (1 - bend))) / 5, 1e-6) << bend;
  }
}

// Both kinds are integrated thousands of times for one reliability index: the growth of cracks in
// plates, and of those at weld toes whose effect goes through given points.
TEST(AdaptiveIntegral, TakesFewPoints) {
  double integral = 0;
  int calls = 0;
  const auto smooth = [&](double x) { return ++calls, std::exp(-2 * x); };
  ASSERT_EQ(integrate(smooth, 0, 5, {}, 1e-7, integral), Integration::Done);
  EXPECT_LE(calls, 33);
  calls = 0;
  const auto bent = [&](double x) { return ++calls, 1 + (x - 0.3) * std::abs(x - 0.3); };
  ASSERT_EQ(integrate(bent, 0, 1, {}, 1e-7, integral), Integration::Done);
  EXPECT_LE(calls, 130);
}

TEST(AdaptiveIntegral, FailsRatherThanGuess) {
  double integral = 5;
  const auto spike = [](double x) { return x == 0 ? 1e12 : 1; };
  EXPECT_EQ(integrate(spike, 0, 1, {}, 1e-7, integral), Integration::NotResolved);
  const auto pole = [](double x) { return 1 / x; };
  EXPECT_EQ(integrate(pole, 0, 1, {}, 1e-7, integral), Integration::NotResolved);
  const auto failing = [](double x) { return x > 0.9 ? std::nan("") : x; };
  EXPECT_EQ(integrate(failing, 0, 1, {}, 1e-7, integral), Integration::FunctionFailed);
  EXPECT_EQ(integral, 5);
}
