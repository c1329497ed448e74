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
    EXPECT_EQ(DISCOR(CorrelationOf::Fractiles, first, second, given, result), 0);
    EXPECT_NEAR(result, given, 1e-12);
    EXPECT_EQ(DISCOR(CorrelationOf::Values, first, second, given, result), 0);
    EXPECT_NEAR(result, given, 1e-12);
  }
  double result = 0;
  EXPECT_EQ(DISCOR(CorrelationOf::Values, first, second, 1.01, result), 5);
  EXPECT_EQ(result, 0);
  EXPECT_EQ(DISCOR(CorrelationOf::Fractiles, first, second, 1.01, result), 5);
  EXPECT_EQ(result, 0.9999999999);
  const HiddenMessages hidden(5);
  EXPECT_EQ(DISCOR(CorrelationOf::Fractiles, first, second, std::nan(""), result), 2);
}

struct CorrelationCase {
  const char* what;
  int family, sequence;
  std::vector<double> first, second;
  double ofValues, ofFractiles;
  int status;
};

TEST(Correlation, OfFractilesIsLargerForSkewedValues) {
  const CorrelationCase cases[] = {
      {"lognormal",
       family::lognormal,
       sequence::meanCoVLow,
       {10, 0.3, 0},
       {10, 0.5, 0},
       0.5,
       0.52152218,
       0},
      {"lognormal, negative",
       family::lognormal,
       sequence::meanCoVLow,
       {10, 0.3, 0},
       {10, 0.5, 0},
       -0.4,
       -0.44619884,
       0},
      {"uniform", family::uniform, sequence::limits, {0, 1}, {-5, 100}, 0.5, 0.51763809, 0},
      {"out of reach",
       family::exponential,
       sequence::rateLow,
       {1, 0},
       {1, 0},
       -0.9,
       -0.9999999999,
       5},
  };
  for (const CorrelationCase& c : cases) {
    SCOPED_TRACE(c.what);
    Distribution first, second;
    ASSERT_EQ(DISPAR(c.family, c.sequence, c.first, first), 0);
    ASSERT_EQ(DISPAR(c.family, c.sequence, c.second, second), 0);
    double result = 0;
    EXPECT_EQ(DISCOR(CorrelationOf::Fractiles, first, second, c.ofValues, result), c.status);
    EXPECT_NEAR(result, c.ofFractiles, 2e-6);
    if (c.status != 0) continue;
    EXPECT_EQ(DISCOR(CorrelationOf::Values, first, second, result, result), 0);
    EXPECT_NEAR(result, c.ofValues, 1e-12);
  }
}

}  // namespace
}  // namespace korvelt
