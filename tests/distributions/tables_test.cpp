#include "distributions/tables.h"

#include <gtest/gtest.h>

#include "distributions/numbers.h"

namespace korvelt {
namespace {

int numberOf(NumberOf kind, std::string_view name) {
  int number = 0;
  return DISNUM(kind, name, number) == Status::Ok ? number : 0;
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
    ASSERT_EQ(DISIQC(i, computation), Status::Ok);
    EXPECT_EQ(DISPM(computation, parameters), Status::Ok);
    for (const int parameter : parameters) EXPECT_FALSE(DISNAM(parameter).empty());
  }
  int sequence = 7;
  EXPECT_EQ(DISIQC(family::end, sequence), Status::Failed);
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
  EXPECT_EQ(DISNPM(sequence::splineParameters, 1, count), Status::Ok);
  EXPECT_EQ(count, 29);
}

TEST(Tables, PickLists) {
  EXPECT_EQ(DISLST(allFamilies).size(), family::end - family::beta);
  EXPECT_EQ(DISLST(oneDimensionalFamilies).size(), family::end - family::beta - 1);
  EXPECT_EQ(DISLST(family::normal, 1), std::vector<std::string>{"Mean-StD"});
  EXPECT_TRUE(DISLST(parameter::mean).empty());
  EXPECT_EQ(DISPPO(sequence::lowMeanUpper, parameter::mean), 2);
  EXPECT_EQ(DISPPO(sequence::lowMeanUpper, parameter::rate), 0);
}

}  // namespace
}  // namespace korvelt
