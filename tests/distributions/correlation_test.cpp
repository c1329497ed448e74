#include "distributions/correlation.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "base/messages.h"

namespace korvelt {
namespace {

TEST(Correlation, OfNormalValuesIsThatOfTheirFractiles) {
  Distribution first, second;
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{1e-12, 1e-13}, first),
            Status::Ok);
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{-5.0, 2.0}, second),
            Status::Ok);
  std::array<double, 4> coefficients{};
  ASSERT_EQ(DISHEX(second, coefficients), Status::Ok);
  EXPECT_NEAR(coefficients[0], 2, 1e-12);
  for (int k = 1; k < 4; ++k) EXPECT_NEAR(coefficients[k], 0, 1e-11);

  for (const double given : {-0.9, 0.0, 0.35}) {
    double result = 0;
    EXPECT_EQ(DISCOR(CorrelationOf::Fractiles, first, second, given, result), Status::Ok);
    EXPECT_NEAR(result, given, 1e-12);
    EXPECT_EQ(DISCOR(CorrelationOf::Values, first, second, given, result), Status::Ok);
    EXPECT_NEAR(result, given, 1e-12);
  }
  double result = 0;
  EXPECT_EQ(DISCOR(CorrelationOf::Values, first, second, 1.01, result), Status::Failed);
  EXPECT_EQ(result, 0);
  EXPECT_EQ(DISCOR(CorrelationOf::Fractiles, first, second, 1.01, result), Status::Failed);
  EXPECT_EQ(result, 0.9999999999);
  const HiddenMessages hidden(Hidden::All);
  EXPECT_EQ(DISCOR(CorrelationOf::Fractiles, first, second, std::nan(""), result), Status::Failed);
}

struct CorrelationCase {
  const char* what;
  int family, sequence;
  std::vector<double> first, second;
  double ofValues, ofFractiles;
  bool isReachable = true;
};

TEST(Correlation, OfFractilesIsLargerForSkewedValues) {
  const CorrelationCase cases[] = {
      {"lognormal",
       family::lognormal,
       sequence::meanCoVLow,
       {10, 0.3, 0},
       {10, 0.5, 0},
       0.5,
       0.52152218},
      {"lognormal, negative",
       family::lognormal,
       sequence::meanCoVLow,
       {10, 0.3, 0},
       {10, 0.5, 0},
       -0.4,
       -0.44619884},
      {"uniform", family::uniform, sequence::limits, {0, 1}, {-5, 100}, 0.5, 0.51763809},
      {"out of reach",
       family::exponential,
       sequence::rateLow,
       {1, 0},
       {1, 0},
       -0.9,
       -0.9999999999,
       false},
  };
  for (const CorrelationCase& c : cases) {
    SCOPED_TRACE(c.what);
    Distribution first, second;
    ASSERT_EQ(DISPAR(c.family, c.sequence, c.first, first), Status::Ok);
    ASSERT_EQ(DISPAR(c.family, c.sequence, c.second, second), Status::Ok);
    double result = 0;
    EXPECT_EQ(DISCOR(CorrelationOf::Fractiles, first, second, c.ofValues, result),
              c.isReachable ? Status::Ok : Status::Failed);
    EXPECT_NEAR(result, c.ofFractiles, 2e-6);
    if (!c.isReachable) continue;
    EXPECT_EQ(DISCOR(CorrelationOf::Values, first, second, result, result), Status::Ok);
    EXPECT_NEAR(result, c.ofValues, 1e-12);
  }
}

// Of two events that happen half the time, the correlation of the fractiles is sin(pi r / 2).
TEST(Correlation, OfCountsIsThatOfTheirSteps) {
  Distribution one, ten, thirty, many, normal;
  ASSERT_EQ(DISPAR(family::binomial, sequence::numberProbability, std::array{1.0, 0.5}, one),
            Status::Ok);
  ASSERT_EQ(DISPAR(family::binomial, sequence::numberProbability, std::array{10.0, 0.5}, ten),
            Status::Ok);
  ASSERT_EQ(DISPAR(family::poisson, sequence::mean, std::array{30.0}, thirty), Status::Ok);
  ASSERT_EQ(DISPAR(family::poisson, sequence::mean, std::array{1e6}, many), Status::Ok);
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{5.0, 3.0}, normal),
            Status::Ok);
  const struct {
    const Distribution &first, &second;
    double ofValues, ofFractiles, tolerance;
  } cases[] = {{one, one, 0.5, std::sqrt(0.5), 1e-8},
               {one, one, -0.98, -std::sin(0.49 * std::numbers::pi), 1e-8},
               {one, one, 1, 1, 1e-5},
               {one, normal, 0.4, 0.4 * std::sqrt(std::numbers::pi / 2), 1e-8},
               {ten, ten, 0.5, 0.51746461, 1e-7},
               {thirty, thirty, 0.97, 0.972752, 2e-6},
               {many, many, 0.9, 0.9, 1e-5},
               {many, normal, -0.3, -0.3, 1e-5}};
  for (const auto& [first, second, ofValues, ofFractiles, tolerance] : cases) {
    SCOPED_TRACE(ofValues);
    double result = 0, back = 0, slope = 0, beside = 0;
    ASSERT_EQ(DISCOR(CorrelationOf::Fractiles, first, second, ofValues, result), Status::Ok);
    EXPECT_NEAR(result, ofFractiles, tolerance);
    EXPECT_EQ(DISCOR(CorrelationOf::Values, first, second, result, back), Status::Ok);
    EXPECT_NEAR(back, ofValues, 1e-5);
    if (ofValues == 1) continue;
    const double step = 1e-5;
    EXPECT_EQ(DISCOR(CorrelationOf::Values, first, second, result + step, beside), Status::Ok);
    EXPECT_EQ(correlationSlope(first, second, result + step / 2, slope), Status::Ok);
    EXPECT_NEAR((beside - back) / step / slope, 1, 1e-3);
  }
}

// A sum over their steps would never end.
TEST(Correlation, OfCountsThatDoublesCannotTellApartIsRefused) {
  Distribution huge;
  ASSERT_EQ(DISPAR(family::binomial, sequence::numberProbability, std::array{1e200, 0.5}, huge),
            Status::Ok);
  double result = 0;
  EXPECT_EQ(DISCOR(CorrelationOf::Fractiles, huge, huge, 0.5, result), Status::Failed);
}

}  // namespace
}  // namespace korvelt
