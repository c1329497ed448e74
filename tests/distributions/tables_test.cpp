#include "distributions/tables.h"

#include <gtest/gtest.h>

#include "distributions/constraints.h"
#include "distributions/numbers.h"

namespace korvelt {
namespace {

int numberOf(NumberOf kind, std::string_view name) {
  int number = 0;
  return DISNUM(kind, name, number) == 0 ? number : 0;
}

TEST(Tables, NumbersOfFamiliesStayAsModelsStoreThem) {
  EXPECT_EQ(numberOf(NumberOf::Family, "BETA"), 1);
  EXPECT_EQ(numberOf(NumberOf::Family, "weibull"), 28);
  EXPECT_EQ(numberOf(NumberOf::Sequence, "Mean-StD"), 51);
  EXPECT_EQ(numberOf(NumberOf::Sequence, "Mean"), 89);
  EXPECT_EQ(numberOf(NumberOf::Sequence, "M-C-K-Low"), 90);
  EXPECT_EQ(numberOf(NumberOf::Parameter, "Mean"), 104);
  EXPECT_EQ(numberOf(NumberOf::Parameter, "M"), 135);
  EXPECT_EQ(numberOf(NumberOf::Parameter, "Nothing"), 0);
}

TEST(Tables, EveryFamilyComputesInASequenceWithKnownParameters) {
  for (int i = family::beta; i < family::end; ++i) {
    int computation = 0;
    std::span<const int> parameters;
    ASSERT_EQ(DISIQC(i, computation), 0);
    EXPECT_EQ(DISPM(computation, parameters), 0);
    for (const int parameter : parameters) EXPECT_FALSE(DISNAM(parameter).empty());
  }
  int sequence = 7;
  EXPECT_EQ(DISIQC(29, sequence), 1);
  EXPECT_EQ(sequence, 7);
}

TEST(Tables, ConstraintTextsNameTheirParameters) {
  EXPECT_EQ(DISTXT(151), "Argument must be greater than Lower-Bound");
  EXPECT_EQ(DISTXT(160), "3Mean - 2Lower-Bound - Upper-Bound must be >= 0");
  EXPECT_EQ(DISTXT(164), "8/9 Kurtosis  - Skewness**2 must be >= 1");
  EXPECT_EQ(DISTXT(174), "");
  EXPECT_EQ(DISNAM(151), "");
}

TEST(Tables, ValuesOfMatrixSequencesHaveIndexedNames) {
  using Names = std::vector<std::string>;
  EXPECT_EQ(DISLST(sequence::correlationsDeviationsMeans, 9),
            (Names{"Corr-1-2", "Corr-1-3", "Corr-2-3", "StDev-1", "StDev-2", "StDev-3", "Mean-1",
                   "Mean-2", "Mean-3"}));
  EXPECT_EQ(DISLST(sequence::covariancesMeans, 8),
            (Names{"Covar-1-1", "Covar-1-2", "Covar-2-2", "Mean-1", "Mean-2"}));
  EXPECT_EQ(DISLST(sequence::choleskyMeans, 4), (Names{"Chol-1-1", "Mean-1"}));
  EXPECT_EQ(DISPNM(sequence::covariancesMeans, 12, 11 + 12), "Covar-2-12");
  EXPECT_EQ(DISPNM(sequence::correlationsDeviationsMeans, 3, 10), "");
  int count = 5;
  EXPECT_EQ(DISNPM(sequence::splineParameters, 1, count), 0);
  EXPECT_EQ(count, 29);
}

TEST(Tables, PickLists) {
  EXPECT_EQ(DISLST(allFamilies).size(), 28);
  EXPECT_EQ(DISLST(oneDimensionalFamilies).size(), 27);
  EXPECT_EQ(DISLST(family::normal, 1), std::vector<std::string>{"Mean-StD"});
  EXPECT_TRUE(DISLST(parameter::mean).empty());
  EXPECT_EQ(DISPPO(sequence::lowMeanUpper, parameter::mean), 2);
  EXPECT_EQ(DISPPO(sequence::lowMeanUpper, parameter::rate), 0);
}

TEST(Constraints, BelongToTheSequencesThatHoldTheirParameters) {
  struct Case {
    int sequence;
    std::vector<int> constraints;
  };
  const Case cases[] = {
      {sequence::meanDeviation, {}},
      {sequence::meanDeviationLow, {151, 154}},
      {sequence::meanDeviationLimits, {151, 152, 153, 154, 157, 160, 161, 167, 170}},
      {sequence::lowMostLikelyUpper, {151, 152, 153, 156, 158, 169}},
      {sequence::rtLimits, {151, 152, 153, 159, 172}},
      {sequence::moments, {164, 165, 166}},
      {sequence::ksiLambdaLow, {151}},
      {sequence::meanScale, {162, 163}},
  };
  for (const auto& [sequence, expected] : cases) {
    std::span<const int> constraints;
    ASSERT_EQ(DISCIQ(sequence, constraints), 0);
    EXPECT_EQ(std::vector<int>(constraints.begin(), constraints.end()), expected) << sequence;
  }
  std::span<const int> positions;
  ASSERT_EQ(DISCOP(sequence::meanDeviationLimits, 6, positions), 0);
  EXPECT_EQ(std::vector<int>(positions.begin(), positions.end()), (std::vector{1, 3, 4}));
  EXPECT_EQ(DISCOP(sequence::meanDeviationLimits, 0, positions), 2);
}

TEST(Constraints, GradientsAreTheDerivativesOfTheFunctions) {
  const std::vector<double> points[] = {
      {0.7, 0.4, -1.2, 2.5}, {-0.3, 3.9, 0.2, 1.7}, {0.5, 2.2, 1.1, -0.4}};
  for (int function = 1; function <= 16; ++function) {
    for (std::vector<double> v : points) {
      std::vector<double> gradient(4);
      ASSERT_EQ(DISDFU(function, v, gradient), 0);
      for (std::size_t i = 0; i < v.size(); ++i) {
        const double at = v[i];
        double below = 0;
        double above = 0;
        v[i] = at - 1e-6;
        ASSERT_EQ(DISFU(function, v, below), 0);
        v[i] = at + 1e-6;
        ASSERT_EQ(DISFU(function, v, above), 0);
        v[i] = at;
        EXPECT_NEAR(gradient[i], (above - below) / 2e-6, 1e-7 * (1 + std::abs(gradient[i])))
            << "function " << function << " argument " << i;
      }
    }
  }
  double value = 7;
  EXPECT_EQ(DISFU(17, points[0], value), 1);
  EXPECT_EQ(value, 7);
}

}  // namespace
}  // namespace korvelt
