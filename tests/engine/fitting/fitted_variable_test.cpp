#include "engine/fitting/fitted_variable.h"

#include <numeric>

#include "engine/basis/finding.h"
#include "engine/engine_model.h"
#include "engine/fitting/result_data.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

class FittedVariable : public EngineTest {};

VariableFit weibullFit() {
  VariableFit fit{.family = "Weibull", .sequence = "Alp-Beta-Low", .parameters = {}, .data = {}};
  fit.parameters = {"FIT", "fit 1.5 u 4 l1", "0"};
  fit.data.values = {3, 5, 6, 8, 9, 12};
  fit.data.weights = {1, 2, 1, 1, 1, 1};
  fit.isWeighted = true;
  return fit;
}

TEST_F(FittedVariable, KeepsItsDataAndWhatWasAsked) {
  std::vector<double> values, again;
  ASSERT_EQ(PICRFT("LOAD", "", weibullFit(), values), Status::Ok) << shown.text();
  const int variable = PDFIRE(ModelObject::Variable, "LOAD");
  EXPECT_EQ(get(variable, variableRecord.fitted), (std::vector{1, 2, 3}));
  EXPECT_EQ(get(variable, variableRecord.splineOptions),
            (std::vector<double>{4, 2, undefinedNumber, undefinedNumber, undefinedNumber, 1.5, 1.0,
                                 4.0}));

  VariableFit stored;
  ASSERT_EQ(PIGEFT("LOAD", stored), Status::Ok);
  EXPECT_EQ(stored.parameters, (std::vector<std::string>{"FIT", "FIT1.5 L1.0 U4.0", "0.0"}));
  EXPECT_EQ(stored.data.values, weibullFit().data.values);
  EXPECT_EQ(stored.data.weights, weibullFit().data.weights);
  EXPECT_TRUE(stored.isWeighted);
  ASSERT_EQ(PICHFT("LOAD", "Other words", stored, again), Status::Ok);
  EXPECT_EQ(values, again);
}

TEST_F(FittedVariable, RefusesWhatCannotBeRead) {
  struct Case {
    std::string text, message;
    FitKind kind = FitKind::Observations;
  };
  for (const auto& [text, message, kind] :
       {Case{" ", "is empty"}, Case{"L0 U5", "cannot be interpreted"},
        Case{"FIT L", "cannot be interpreted"}, Case{"FIT x", "cannot be interpreted"},
        Case{"FIT L2 U1", "User defined lower bound >="},
        Case{"FIT 2", "does not take initial value", FitKind::Moments},
        Case{"2", "requires free (FIT)", FitKind::Moments}}) {
    SCOPED_TRACE(text);
    VariableFit fit = weibullFit();
    fit.parameters[1] = text;
    fit.data.kind = kind;
    std::vector<double> values;
    EXPECT_EQ(PICRFT("LOAD", "", fit, values), Status::Failed);
    EXPECT_NE(shown.text().find(message), std::string::npos) << shown.text();
    EXPECT_EQ(PDFIRE(ModelObject::Variable, "LOAD"), noRecord);
  }
}

TEST_F(FittedVariable, TakesDataFromASimulatedDistribution) {
  std::vector<double> sorted(399);
  std::iota(sorted.begin(), sorted.end(), 1.0);
  ResultWriter writer;
  ASSERT_EQ(writer.open(), Status::Ok);
  ResultPart part = writer.part({.type = PartType::MonteCarloDistribution});
  part.put(item::simulations, 399);
  part.put(item::sortedSimulations, sorted);
  ASSERT_EQ(part.finish(), Status::Ok);
  ASSERT_EQ(writer.part({}).finish(), Status::Ok);
  AnalysisOptions options = standardOptions(RunType::Distribution);
  options.method = AnalysisMethod::MonteCarlo;
  NamedOptions named = namedOptions(options);
  for (const std::string_view name : {resultValue::globalEvent, resultValue::studyVariable})
    named.integers.emplace_back(name, 0);
  ASSERT_EQ(writer.finish(named, {}), Status::Ok);

  FitData data;
  ASSERT_EQ(readResultData(currentResult().name(), true, data), Status::Ok) << shown.text();
  EXPECT_EQ(data.kind, FitKind::Moments);
  EXPECT_EQ(data.values.size(), 200U);
  EXPECT_EQ(std::accumulate(data.weights.begin(), data.weights.end(), 0.0), 399);
  EXPECT_DOUBLE_EQ(data.moments.mean, 200);
  EXPECT_EQ(readResultData("NONE", true, data), Status::Failed);
}

TEST(FitSample, GroupsManySimulations) {
  std::vector<double> sorted(1001);
  std::iota(sorted.begin(), sorted.end(), 0.0);
  FitData data;
  groupSimulations(sorted, 200, data);
  EXPECT_EQ(data.weights[98], 6);
  EXPECT_EQ(data.weights[97], 5);
  EXPECT_EQ(data.values.back(), 998);
}

TEST(FitSample, PutsAStudyInRisingOrder) {
  std::vector<double> x{3, 2, 1}, p{0.9, 0.5, 0.1};
  EXPECT_EQ(putInRisingOrder(x, p), Status::Ok);
  EXPECT_EQ(x, (std::vector<double>{1, 2, 3}));
  EXPECT_EQ(p, (std::vector{0.1, 0.5, 0.9}));
  const ShownMessages shown;
  std::ranges::reverse(p);
  EXPECT_EQ(putInRisingOrder(x, p), Status::Failed);
  std::vector<double> one{1}, half{0.5};
  EXPECT_EQ(putInRisingOrder(one, half), Status::Failed);
}

TEST(FitSample, HasWeightedMoments) {
  const std::vector<double> x{1, 2, 3, 4}, equal{1, 1, 1, 1};
  const WeightedMoments moments = PIFTST(x, equal);
  EXPECT_DOUBLE_EQ(moments.median, 2);
  EXPECT_DOUBLE_EQ(moments.deviation, std::sqrt(1.25));
  EXPECT_DOUBLE_EQ(PIFTST(std::vector{1e8 - 1, 1e8 + 1}, std::vector<double>{1, 1}).deviation, 1);
  EXPECT_EQ(PIFTST(std::vector<double>{5, 5}, std::vector<double>{1, 1}).skewness, 0);
}

}  // namespace
}  // namespace korvelt
