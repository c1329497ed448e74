#include "distributions/distribution.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "base/messages.h"
#include "distributions/constraints.h"
#include "distributions/presentation.h"

namespace korvelt {
namespace {

// A check of values as DISPAR does it, with the messages that the user sees.
struct CheckCase {
  const char* what;
  int family, sequence;
  std::vector<double> values;
  int status;
  const char* message;  // part of it; "" for none
};

TEST(InputCheck, RefusesWhatNoDistributionCanHave) {
  const double nan = std::nan("");
  const CheckCase cases[] = {
      {"sound", family::weibull, sequence::meanDeviationLow, {2, 1, 0}, 0, ""},
      {"mean below bound",
       family::weibull,
       sequence::meanDeviationLow,
       {2, 1, 3},
       1,
       "Mean must be greater than Lower-Bound"},
      {"no deviation", family::normal, sequence::meanDeviation, {2, 0}, 1, "must be >"},
      {"probability 1", family::binomial, sequence::numberProbability, {4, 1}, 1, "must be <"},
      {"Pareto index 0",
       family::generalizedPareto,
       sequence::sigmaKsiPLow,
       {1, 0, 0},
       1,
       "must be unequal to"},
      {"not a number", family::normal, sequence::meanDeviation, {nan, 1}, 1, "no finite number"},
      {"too few", family::normal, sequence::meanDeviation, {1}, 1, "Wrong number of values"},
      {"no sequence", family::normal, 91, {1}, 2, "Illegal input sequence number"},
      {"triangle, mean too low", family::triangle, sequence::lowMeanUpper, {0, 1, 4}, 1, "3Mean"},
      {"all below 0", family::beta, sequence::lowMostLikelyUpper, {-3, -2, -1}, 0, ""},
      {"normal Hermite", family::hermite, sequence::moments, {0, 1, 0, 3}, 0, ""},
      {"no Hermite", family::hermite, sequence::moments, {0, 1, 0.8, 2.9}, 1, "not one-to-one"},
      {"correlation 1",
       family::multiNormal,
       sequence::correlationsDeviationsMeans,
       {1, 1, 1, 0, 0},
       1,
       "must be between -1 and 1"},
      {"covariance",
       family::multiNormal,
       sequence::covariancesMeans,
       {4, 2.5, 1, 0, 0},
       1,
       "must be between"},
      {"far out but possible",
       family::truncatedNormal,
       sequence::muSigmaLimits,
       {0, 1, 10, 11},
       0,
       ""},
  };
  for (const CheckCase& c : cases) {
    SCOPED_TRACE(c.what);
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    EXPECT_EQ(DISIPC(c.family, c.sequence, c.values, Report::On), c.status);
    const std::string shown =
        testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
    if (*c.message) {
      EXPECT_NE(shown.find(c.message), std::string::npos) << shown;
    } else {
      EXPECT_EQ(shown, "");
    }
  }
}

// What is outside the support is told by the constraint that it violates.
TEST(Failures, ExplainThemselves) {
  Distribution oval, beta;
  ASSERT_EQ(DISPAR(family::oval, sequence::meanScale, std::array{10.0, 2.0}, oval), 0);
  ASSERT_EQ(DISPAR(family::beta, sequence::rtLimits, std::array{2.0, 5.0, 0.0, 1.0}, beta), 0);
  double value = 7;
  DensityResult density;
  const struct {
    std::function<int()> failing;
    int status;
    const char* text;
  } cases[] = {
      {[&] { return DISZTV(oval, 7, value); }, 1, "Scale - Mean + Argument must be >= 0"},
      {[&] { return DISZTV(oval, 12, value); }, 2, "restricted to the open interval"},
      {[&] { return DISZTV(beta, 1, value); }, 1, "Upper-Bound must be greater than Argument"},
      {[&] { return DISDDI(beta, DensityMode::Density, 2, density); }, 2, "Argument    :   2.000"},
      {[&] { return DISPTZ(beta, 1, value); }, 1, "fractile from P =     1.000"},
  };
  for (const auto& [failing, status, text] : cases) {
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    EXPECT_EQ(failing(), status) << text;
    const std::string shown =
        testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
    EXPECT_NE(shown.find(text), std::string::npos) << shown;
    EXPECT_EQ(value, 7);
  }
}

TEST(InputCheck, SaysNothingWhenNoReportIsWanted) {
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  Distribution load;
  EXPECT_EQ(
      DISPAR(family::normal, sequence::meanDeviation, std::array{2.0, -1.0}, load, Report::Off), 1);
  EXPECT_EQ(DISPAR(family::multiNormal, sequence::correlationsDeviationsMeans,
                   std::array{0.9, 0.9, -0.9, 1.0, 1.0, 1.0, 0.0, 0.0, 0.0}, load, Report::Off),
            1);
  EXPECT_EQ(DISPAR(99, sequence::meanDeviation, std::array{2.0, 1.0}, load, Report::Off), 3);
  double x = 0;
  EXPECT_EQ(DISVTZ(load, 0, x, Report::Off), 3);
  EXPECT_EQ(testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr(), "");
}

TEST(Distribution, IsMadeFromAnyInputSequence) {
  Distribution load;
  ASSERT_EQ(DISPAR(family::normal, sequence::meanCoV, std::array{-10.0, 0.2}, load), 0);
  EXPECT_EQ(load.parameters()[1], 2);
  double x = 0;
  double z = 0;
  EXPECT_EQ(DISVTZ(load, 1.5, x), 0);
  EXPECT_EQ(x, -7);
  EXPECT_EQ(DISZTV(load, -7, z), 0);
  EXPECT_EQ(z, 1.5);
}

TEST(Distribution, StaysWhatItWasWhenNewValuesAreRefused) {
  HiddenMessages hidden(5);
  Distribution load;
  double x = 7;
  EXPECT_EQ(DISVTZ(load, 0, x), 3);
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{10.0, 2.0}, load), 0);
  EXPECT_EQ(DISPAR(family::normal, sequence::meanCoV, std::array{0.0, 2.0}, load), 1);
  EXPECT_EQ(DISPAR(family::normal, sequence::rateLow, std::array{1.0, 0.0}, load), 2);
  EXPECT_EQ(DISPAR(family::beta, sequence::mean, std::array{1.0}, load), 2);
  EXPECT_EQ(DISPAR(99, sequence::rateLow, std::array{1.0, 0.0}, load), 3);
  // Between these bounds is so little that no value could be computed.
  EXPECT_EQ(DISPAR(family::truncatedNormal, sequence::muSigmaLimits,
                   std::array{0.0, 1.0, 37.0, 40.0}, load),
            1);
  EXPECT_EQ(DISVTZ(load, 1, x), 0);
  EXPECT_EQ(x, 12);
}

TEST(Distribution, CanBeTheExtremeOfSeveralValues) {
  Distribution load;
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{0.0, 1.0}, load), 0);
  for (const int extreme : {10, -10}) {
    DISATR(load, extreme);
    double x = 0;
    double z = 0;
    ASSERT_EQ(DISVTZ(load, 0, x), 0);
    // The median of the largest: Phi(x)^10 = 0.5.
    EXPECT_NEAR(x, std::copysign(1.4987672753589754, extreme), 1e-12);
    ASSERT_EQ(DISZTV(load, x, z), 0);
    EXPECT_NEAR(z, 0, 1e-13);
  }
}

TEST(Distribution, HasAValueForEachProbability) {
  const struct {
    int family, sequence;
    std::vector<double> input;
    double probability, value;
  } cases[] = {
      {family::normal, sequence::meanDeviation, {0, 1}, 0.975, 1.9599639845400542},
      {family::beta, sequence::rtLimits, {2, 4, 0, 1}, 0.5, 0.5},
      {family::oval, sequence::meanScale, {5, 2}, 0, 3},
      {family::poisson, sequence::mean, {3}, 0.05, 1},
      {family::binomial, sequence::numberProbability, {10, 0.5}, 0.5, 5},
      {family::binomial, sequence::numberProbability, {10, 0.2}, 1, 10},
      {family::binomial, sequence::numberProbability, {10, 0.8}, 1, 10},
  };
  for (const auto& [family, sequence, input, probability, value] : cases) {
    Distribution variable;
    ASSERT_EQ(DISPAR(family, sequence, input, variable), 0);
    double x = 0;
    EXPECT_LE(DISPTZ(variable, probability, x), 0) << family;
    EXPECT_NEAR(x, value, 1e-12) << family;
  }
}

struct PresentationCase {
  const char* option;
  double value, deviation, level;
  bool possible;
  double first, second;
};

TEST(Presentation, ShowsResultsAsTheUserAsks) {
  const PresentationCase cases[] = {
      {"prob", 3, 0, 0, true, 1.3498980316301e-3, 7},
      {"BETA", 0.5, 0, 0, true, 0, 7},
      {"BETA", 0, 0, 0, false, 0, 7},
      {"CoV Prob", 0.01, 0.002, 0, true, 0.2, 7},
      {"LOG10(P)", 1e-5, 0, 0, true, -5, 7},
      {"LOG10(P)", 0, 0, 0, false, 7, 7},
      {"CONF", 10, 1, 95, true, 8.040036015, 11.959963985},
      {"CONF", 10, 1, 100, false, 7, 7},
      {"CONF PROB", 0.01, 0.01, 90, true, 0, 0.026448536},
      {"CONF BETA", 0.01, 0.01, 90, true, 1.9358, 1.1e10},
  };
  for (const PresentationCase& c : cases) {
    SCOPED_TRACE(testing::Message() << c.option << " " << c.value);
    double first = 7;
    double second = 7;
    EXPECT_EQ(DISTRA(c.value, c.deviation, c.level, c.option, first, second), c.possible);
    EXPECT_NEAR(first, c.first, 1e-4 * std::abs(c.first));
    EXPECT_NEAR(second, c.second, 1e-4 * std::abs(c.second));
  }
}

}  // namespace
}  // namespace korvelt
