#include "distributions/correlation.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/messages.h"

namespace korvelt {
namespace {

TEST(Correlation, OfNormalValuesIsThatOfTheirFractiles) {
  Distribution first, second;
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{1e-12, 1e-13}, first), 0);
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{-5.0, 2.0}, second), 0);
  std::array<double, 4> coefficients{};
  ASSERT_EQ(DISHEX(second, coefficients), 0);
  EXPECT_NEAR(coefficients[0], 2, 1e-12);
  for (int k = 1; k < 4; ++k) EXPECT_NEAR(coefficients[k], 0, 1e-11);

  for (const double given : {-0.9, 0.0, 0.35}) {
    double result = 0;
    EXPECT_EQ(DISCOR(CorrelationOf::fractiles, first, second, given, result), 0);
    EXPECT_NEAR(result, given, 1e-12);
    EXPECT_EQ(DISCOR(CorrelationOf::values, first, second, given, result), 0);
    EXPECT_NEAR(result, given, 1e-12);
  }
  double result = 0;
  EXPECT_EQ(DISCOR(CorrelationOf::values, first, second, 1.01, result), 5);
  EXPECT_EQ(result, 0);
  EXPECT_EQ(DISCOR(CorrelationOf::fractiles, first, second, 1.01, result), 5);
  EXPECT_EQ(result, 0.9999999999);
  const HiddenMessages hidden(5);
  EXPECT_EQ(DISCOR(CorrelationOf::fractiles, first, second, std::nan(""), result), 2);
}

}  // namespace
}  // namespace korvelt
