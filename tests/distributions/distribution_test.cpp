#include "distributions/distribution.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "base/messages.h"
#include "distributions/quick_value.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

// Forces in newtons and crack growth constants: Delta would be 1e-360 and 1e324.
TEST(Weibull, HasOrdinaryVariablesOfAnySize) {
  const struct {
    double mean, cov, median;
  } cases[] = {{3.5e8, 0.03, 351596843.05703807}, {1e-13, 0.05, 1.0071745614543875e-13}};
  for (const auto& [mean, cov, median] : cases) {
    SCOPED_TRACE(mean);
    Distribution variable;
    ASSERT_EQ(DISPAR(family::weibull, sequence::meanCoVLow, std::array{mean, cov, 0.0}, variable),
              Status::Ok);
    double x = 0, z = 0, slope = 0, above = 0, moment = 0;
    ASSERT_EQ(DISVTZ(variable, 0, x), Status::Ok);
    EXPECT_NEAR(x / median, 1, 1e-9);
    ASSERT_EQ(DISMOM(variable, Moment::Mean, moment), Status::Ok);
    EXPECT_NEAR(moment / mean, 1, 1e-9);
    ASSERT_EQ(DISMOM(variable, Moment::Deviation, moment), Status::Ok);
    EXPECT_NEAR(moment / mean, cov, 1e-9);
    ASSERT_EQ(DISVTZ(variable, -3, x), Status::Ok);
    ASSERT_EQ(DISZTV(variable, x, z), Status::Ok);
    EXPECT_NEAR(z, -3, 1e-9);
    ASSERT_EQ(DISZVP(variable, -3, x, slope), Status::Ok);
    ASSERT_EQ(DISVTZ(variable, -3 + 1e-6, above), Status::Ok);
    EXPECT_NEAR((above - x) / 1e-6 / slope, 1, 1e-5);
    DensityResult density;
    ASSERT_EQ(DISDDI(variable, DensityMode::Lower, x, density), Status::Ok);
    EXPECT_NEAR(density.probability / 0.0013498980316301, 1, 1e-8);
  }
}

// What is outside the support is told by the constraint that it violates.
TEST(Failures, ExplainThemselves) {
  Distribution oval, beta;
  ASSERT_EQ(DISPAR(family::oval, sequence::meanScale, std::array{10.0, 2.0}, oval), Status::Ok);
  ASSERT_EQ(DISPAR(family::beta, sequence::rtLimits, std::array{2.0, 2.5, 0.0, 1.0}, beta),
            Status::Ok);
  double value = 7;
  DensityResult density;
  const struct {
    std::function<Status()> failing;
    const char* text;
  } cases[] = {
      {[&] { return DISZTV(oval, 7, value); }, "Scale - Mean + Argument must be >= 0"},
      {[&] { return DISZTV(oval, 12, value); }, "restricted to the open interval"},
      {[&] { return DISZTV(beta, 1, value); }, "Upper-Bound must be greater than Argument"},
      {[&] { return DISDDI(beta, DensityMode::Density, 1, density); }, "Argument    :   1.000"},
      {[&] { return DISPTZ(beta, 1, value); }, "fractile from P =     1.000"},
  };
  ShownMessages shown;
  for (const auto& [failing, text] : cases) {
    shown.clear();
    EXPECT_EQ(failing(), Status::Failed) << text;
    EXPECT_NE(shown.text().find(text), std::string::npos) << shown.text();
    EXPECT_EQ(value, 7);
  }
}

TEST(Distributions, OfABetaVariableGoOnBeyondItsBounds) {
  Distribution beta;
  ASSERT_EQ(DISPAR(family::beta, sequence::rtLimits, std::array{2.0, 5.0, 0.0, 1.0}, beta),
            Status::Ok);
  for (const double x : {-1.0, 0.0, 1.0, 2.0}) {
    DensityResult result;
    ASSERT_EQ(DISDDI(beta, DensityMode::Lower, x, result), Status::Ok);
    EXPECT_EQ(result.probability, x > 0);
    ASSERT_EQ(DISDDI(beta, DensityMode::Density, x, result), Status::Ok);
    EXPECT_EQ(result.density, 0);
  }
}

TEST(Failures, AreSilentWhenNoReportIsWanted) {
  const ShownMessages shown;
  Distribution load;
  EXPECT_EQ(
      DISPAR(family::normal, sequence::meanDeviation, std::array{2.0, -1.0}, load, Report::Off),
      Status::Failed);
  EXPECT_EQ(DISPAR(family::multiNormal, sequence::correlationsDeviationsMeans,
                   std::array{0.9, 0.9, -0.9, 1.0, 1.0, 1.0, 0.0, 0.0, 0.0}, load, Report::Off),
            Status::Failed);
  EXPECT_EQ(DISPAR(99, sequence::meanDeviation, std::array{2.0, 1.0}, load, Report::Off),
            Status::Failed);
  double x = 0;
  EXPECT_EQ(DISVTZ(load, 0, x, Report::Off), Status::Failed);
  EXPECT_EQ(shown.text(), "");
}

TEST(Distribution, IsMadeFromAnyInputSequence) {
  Distribution load;
  ASSERT_EQ(DISPAR(family::normal, sequence::meanCoV, std::array{-10.0, 0.2}, load), Status::Ok);
  EXPECT_EQ(load.parameters()[1], 2);
  double x = 0;
  double z = 0;
  EXPECT_EQ(DISVTZ(load, 1.5, x), Status::Ok);
  EXPECT_EQ(x, -7);
  EXPECT_EQ(DISZTV(load, -7, z), Status::Ok);
  EXPECT_EQ(z, 1.5);
}

TEST(Distribution, StaysWhatItWasWhenNewValuesAreRefused) {
  HiddenMessages hidden(Hidden::All);
  Distribution load;
  double x = 7;
  EXPECT_EQ(DISVTZ(load, 0, x), Status::Failed);
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{10.0, 2.0}, load),
            Status::Ok);
  EXPECT_EQ(DISPAR(family::normal, sequence::meanCoV, std::array{0.0, 2.0}, load), Status::Failed);
  EXPECT_EQ(DISPAR(family::normal, sequence::rateLow, std::array{1.0, 0.0}, load), Status::Failed);
  EXPECT_EQ(DISPAR(family::beta, sequence::mean, std::array{1.0}, load), Status::Failed);
  EXPECT_EQ(DISPAR(99, sequence::rateLow, std::array{1.0, 0.0}, load), Status::Failed);
  // Between these bounds is so little that no value could be computed.
  EXPECT_EQ(DISPAR(family::truncatedNormal, sequence::muSigmaLimits,
                   std::array{0.0, 1.0, 37.0, 40.0}, load),
            Status::Failed);
  EXPECT_EQ(DISVTZ(load, 1, x), Status::Ok);
  EXPECT_EQ(x, 12);
}

TEST(Distribution, CanBeTheExtremeOfSeveralValues) {
  Distribution load;
  ASSERT_EQ(DISPAR(family::normal, sequence::meanDeviation, std::array{0.0, 1.0}, load),
            Status::Ok);
  for (const int extreme : {10, -10}) {
    DISATR(load, extreme);
    double x = 0;
    double z = 0;
    ASSERT_EQ(DISVTZ(load, 0, x), Status::Ok);
    // The median of the largest: Phi(x)^10 = 0.5.
    EXPECT_NEAR(x, std::copysign(1.4987672753589754, extreme), 1e-12);
    ASSERT_EQ(DISZTV(load, x, z), Status::Ok);
    EXPECT_NEAR(z, 0, 1e-13);
  }
}

TEST(Distribution, OfASymmetricTriangleHasItsMedianAtTheMode) {
  for (int i = 1; i <= 1000; ++i) {
    const double mode = i / 7.0, width = i % 13 / 10.0 + 0.1;
    Distribution variable;
    ASSERT_EQ(DISPAR(family::triangle, sequence::lowMeanUpper,
                     std::array{mode - width, mode, mode + width}, variable),
              Status::Ok);
    double x = 0;
    EXPECT_EQ(quickValue(variable, 0, x, Report::On), ValuePlace::Inside) << mode << ' ' << width;
    EXPECT_NEAR(x, mode, 1e-6 * width);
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
    ASSERT_EQ(DISPAR(family, sequence, input, variable), Status::Ok);
    double x = 0;
    EXPECT_EQ(DISPTZ(variable, probability, x), Status::Ok) << family;
    EXPECT_NEAR(x, value, 1e-12) << family;
  }
}

}  // namespace
}  // namespace korvelt
