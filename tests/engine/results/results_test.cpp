#include "engine/results/result_parts.h"

#include <functional>
#include <map>
#include <set>

#include "base/number_fields.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/finding.h"
#include "engine/basis/option_settings.h"
#include "engine/engine_model.h"
#include "engine/objects/life.h"
#include "engine/results/queries.h"
#include "engine/results/result_names.h"

namespace korvelt {
namespace {

class Results : public EngineTest {
 protected:
  // A result as analyses store it: the common part, one part of a method for each step, the
  // options.
  void store(
      const AnalysisOptions& options, PartType type,
      const std::function<void(ResultPart&, int step)>& fill,
      const std::function<void(ResultPart&)>& common = [](ResultPart&) {},
      std::vector<std::pair<std::string, int>> counts = {}, int steps = 0) {
    ResultWriter writer;
    ASSERT_EQ(writer.open(), Status::Ok);
    for (int step = steps > 0 ? 1 : 0; step <= steps; ++step) {
      writer.setStep(step);
      ResultPart part = writer.part({.type = type});
      fill(part, step);
      ASSERT_EQ(part.finish(), Status::Ok);
    }
    ResultPart part = writer.part({});
    part.put(item::objectName, "Failure");
    common(part);
    ASSERT_EQ(part.finish(), Status::Ok);
    NamedOptions values = namedOptions(options);
    values.integers.insert(values.integers.end(), counts.begin(), counts.end());
    for (const std::string_view name : {resultValue::globalEvent, resultValue::conditioned})
      values.integers.emplace_back(name, 0);
    ASSERT_EQ(writer.finish(values, {{1, 2}, {0.5}, std::string("a state")}), Status::Ok);
  }
  void storeForm(double beta) {
    store(
        standardOptions(), PartType::CutSet,
        [&](ResultPart& part, int) { part.put(item::betaForm, beta); },
        [](ResultPart& part) { part.put(item::isUnion, 0); });
  }
  std::map<std::string, std::optional<double>> offered(int step = 0) {
    const std::vector<ResultQuantity> names = PIRSNM(currentResult());
    const auto values = PIRSVL(currentResult(), names);
    std::map<std::string, std::optional<double>> result;
    for (std::size_t i = 0; i < names.size(); ++i) result[names[i].name] = values[step][i];
    return result;
  }
};

TEST_F(Results, AreFoundPartByPart) {
  storeForm(2.5);
  EXPECT_EQ(currentResult().name(), "LastAnalysis");
  const StoredPart cutSet =
      StoredResult("lastanalysis").part({.type = PartType::CutSet, .first = 1});
  EXPECT_EQ(cutSet.identification(), "#-9998");
  EXPECT_EQ(cutSet.value(item::betaForm), 2.5);
  EXPECT_FALSE(cutSet.has(item::betaSorm));
  EXPECT_FALSE(StoredResult("LastAnalysis").part({.type = PartType::CutSet, .first = 2}).exists());
  EXPECT_FALSE(StoredResult("Nothing").part({}).exists());
  EXPECT_EQ(currentResult().common().value(item::objectName), "Failure");
  EXPECT_EQ(RSIVAL(currentResult(), "CALMTD"), 1);
  EXPECT_EQ(RSDVAL(currentResult(), "USPBND"), 25.0);
  EXPECT_EQ(RSIVAL(currentResult(), "NOTHIN"), std::nullopt);
  EXPECT_EQ(currentResult().state(), (StoredState{{1, 2}, {0.5}, "a state"}));
  AnalysisOptions options = standardOptions();
  EXPECT_TRUE(readNamedOptions(currentResult().values(), options));
}

TEST_F(Results, ReplaceTheLastOneUnlessItWasSaved) {
  const auto arrays = [] { return DSNREC(Table("DDA")); };
  const int before = arrays();
  storeForm(1);
  const int withOne = arrays();
  storeForm(2);
  EXPECT_EQ(arrays(), withOne);
  EXPECT_EQ(PIGENO(ModelObject::Result), 1);

  ASSERT_EQ(PISARE("Mine", "kept"), Status::Ok);
  EXPECT_EQ(currentResult().name(), "Mine");
  storeForm(3);
  EXPECT_EQ(StoredResult("Mine").part({.type = PartType::CutSet}).value(item::betaForm), 2.0);
  EXPECT_EQ(PIGEDE(ModelObject::Result, "mine"), "kept");

  // Under the name that it has already only the description changes.
  ASSERT_EQ(PISARE("LASTANALYSIS", "new"), Status::Ok);
  EXPECT_EQ(PIGENO(ModelObject::Result), 2);
  EXPECT_EQ(currentResult().ofMethod().value(item::betaForm), 3.0);

  for (const char* name : {"Mine", "LastAnalysis"}) RSIDDE(PDFIRE(ModelObject::Result, name));
  EXPECT_EQ(arrays(), before);
  EXPECT_EQ(DSNREC(resultPartRecord), 0);
  EXPECT_EQ(PISARE("Mine", ""), Status::Failed);
}

TEST_F(Results, GoOnWithLettersWhenAllNumbersAreTaken) {
  const std::set<int> free{-9999, -5000, -999, 0, 9, 10, 12345, 99999};
  for (int number = -9999; number <= 99999; ++number) {
    if (free.contains(number)) continue;
    int record;
    ASSERT_EQ(DERECN(resultPartRecord, record), Status::Ok);
    put(record, resultPartRecord.key, '#' + integerField(number, 5));
  }
  set(analysisSettings.lastPart, 9);

  // Each number once, from the last one on; what is deleted can be used again.
  const std::vector<std::string> expected{"#   10", "#12345", "#99999", "#-9999", "#-5000",
                                          "# -999", "#    0", "#    9", "#A0000", "#A0001"};
  for (int run = 0; run < 2; ++run) {
    ResultWriter writer;
    ASSERT_EQ(writer.open(), Status::Ok);
    const int parts = static_cast<int>(expected.size());
    for (int i = 1; i <= parts; ++i)
      ASSERT_EQ(writer.part({.type = PartType::CutSet, .first = i}).finish(), Status::Ok);
    ASSERT_EQ(writer.finish({}, {}), Status::Ok);
    for (int i = 1; i <= parts && run == 0; ++i)
      EXPECT_EQ(StoredResult("LastAnalysis")
                    .part({.type = PartType::CutSet, .first = i})
                    .identification(),
                expected[i - 1]);
  }
  EXPECT_EQ(DSNREC(resultPartRecord), 109999 + 2);
}

TEST_F(Results, AreFoundByWhatTheirNamesHold) {
  storeForm(1);
  EXPECT_FALSE(isInResultNames("-SNF"));
  ASSERT_EQ(PISARE("W1-SNFail", ""), Status::Ok);
  EXPECT_TRUE(isInResultNames("-SNF"));
  EXPECT_FALSE(isInResultNames("-CGF"));
  ASSERT_EQ(PIRENA(ModelObject::Result, "W1-SNFail", "W1-CGFail"), Status::Ok);
  EXPECT_TRUE(isInResultNames("-CGF"));
  EXPECT_FALSE(isInResultNames("-SNF"));
  RSIDDE(PDFIRE(ModelObject::Result, "W1-CGFail"));
  EXPECT_FALSE(isInResultNames("-CGF"));
}

TEST_F(Results, ThatAreNotFinishedLeaveTheLastOne) {
  storeForm(1);
  ResultWriter writer;
  ASSERT_EQ(writer.open(), Status::Ok);
  ResultPart part = writer.part({.type = PartType::CutSet});
  part.put(item::betaForm, 9);
  EXPECT_EQ(currentResult().ofMethod().value(item::betaForm), 1.0);
  writer.discard();
  EXPECT_EQ(PIGENO(ModelObject::Result), 1);

  // What was left behind by an analysis that was cut short goes away.
  ASSERT_EQ(ResultWriter().open(), Status::Ok);
  storeForm(2);
  EXPECT_EQ(PIGENO(ModelObject::Result), 1);
  EXPECT_EQ(currentResult().ofMethod().value(item::betaForm), 2.0);

  // Without a result nothing is stored, and everything succeeds.
  ResultWriter idle;
  ResultPart nowhere = idle.part({});
  EXPECT_FALSE(nowhere.on());
  nowhere.put(item::betaForm, 1);
  EXPECT_EQ(nowhere.finish(), Status::Ok);
  EXPECT_EQ(idle.finish({}, {}), Status::Ok);
  EXPECT_EQ(DSNREC(resultPartRecord), 2);
}

TEST_F(Results, TellTheSettingsOfTheirAnalysis) {
  set(analysisSettings.probability, AnalysisMethod::Sorm);
  set(analysisSettings.probabilitySorm, 4);
  set(searchSettings.plain.printLevel, 3);
  set(optionSettings.linearisesInactive, false);
  set(optionSettings.axisOrthogonalSearch, 3);
  set(optionSettings.importanceFactors, false);
  store(
      DROPTS(RunType::Probability), PartType::CutSet, [](ResultPart&, int) {},
      [](ResultPart& part) { part.put(item::isUnion, 1); }, {{"PSTVAR", 7}, {"PSTNVL", 3}});
  const struct {
    const SettingHandle& setting;
    int answer;
  } answers[] = {{analysisSettings.type, 1},
                 {optionSettings.adjustedMonteCarlo, 2},
                 {analysisSettings.probabilitySorm, 4},
                 {searchSettings.plain.printLevel, 3},
                 {optionSettings.linearisesInactive, 0},
                 {optionSettings.unionBounds, 0},
                 {optionSettings.sensitivities, 1},
                 {optionSettings.start, 2},
                 {analysisSettings.studyStart, 1},
                 {searchSettings.plain.method, 2},
                 {optionSettings.axisOrthogonalSearch, 3},
                 {optionSettings.importanceFactors, 0},
                 {analysisSettings.runsStudies, 1},
                 {firstStudy.count, 3},
                 {searchSettings.plain.gradient, 1}};
  for (const auto& each : answers)
    EXPECT_EQ(PIGEIR(currentResult(), each.setting), each.answer) << each.setting.key();
  EXPECT_EQ(PIGEIR(currentResult(), presentationSettings.curvePoints), 0) << "no option";
  EXPECT_EQ(PIGEAT(currentResult()), (TypeAndMethod{1, 2}));
  EXPECT_EQ(RSIDNM(PIGEAT(currentResult())), "SORM");
  EXPECT_EQ(currentResult().ofMethod().identification(),
            currentResult().part({.type = PartType::Union}).identification());
  EXPECT_EQ(PIRSNM(currentResult()).size(), 6);
}

TEST_F(Results, DeriveQuantities) {
  AnalysisOptions options = standardOptions();
  options.method = AnalysisMethod::MonteCarlo;
  store(options, PartType::MonteCarloProbability, [](ResultPart& part, int) {
    part.put(item::probability, 0.001);
    part.put(item::probabilityDeviation, 0.0001);
  });
  auto values = offered();
  EXPECT_EQ(values.size(), 11);
  EXPECT_EQ(values["Probability"], 0.001);
  EXPECT_DOUBLE_EQ(values["Log10P"].value(), -3);
  EXPECT_NEAR(values["Beta"].value(), 3.0902323, 1e-7);
  EXPECT_NEAR(values["CoV-Prob"].value(), 0.1, 1e-12);
  EXPECT_NEAR(values["Conf-Prob-Lo"].value(), 0.001 - 1.6448536 * 0.0001, 1e-9);
  EXPECT_LT(values["Conf-Beta-Lo"].value(), values["Beta"].value());
  EXPECT_GT(values["Conf-LogP-Up"].value(), -3);

  // The probability and its bounds never come from the correction.
  options.method = AnalysisMethod::AxisOrthogonalSimulation;
  store(options, PartType::AxisOrthogonalSimulation, [](ResultPart& part, int) {
    part.put(item::probability, 0.0016);
    part.put(item::probabilityDeviation, 0.0001);
    part.put(item::correction, 0.8);
    part.put(item::correctionDeviation, 0.05);
    part.put(item::probabilityForm, 0.002);
  });
  values = offered();
  EXPECT_EQ(values.size(), 17);
  EXPECT_EQ(values["Stdv-Corr"], 0.05);
  EXPECT_EQ(values["Prob-FORM"], 0.002);
  EXPECT_NEAR(values["Conf-Beta-Lo"].value(), 2.917, 1e-3);
  EXPECT_NEAR(values["Conf-Beta-Up"].value(), 2.981, 1e-3);
  EXPECT_NEAR(values["CoV-Corr"].value(), 0.0625, 1e-12);

  // What does not exist is not offered as a number.
  options.type = AnalysisType::Distribution;
  options.method = AnalysisMethod::MonteCarlo;
  store(options, PartType::MonteCarloDistribution, [](ResultPart& part, int) {
    part.put(item::mean, 4);
    part.put(item::deviation, 2);
    part.put(item::skewness, undefinedNumber);
    part.put(item::simulations, 1000);
    part.put(item::conditionedSimulations, 100);  // only these count
  });
  values = offered();
  EXPECT_NEAR(values["Conf-Mean-Up"].value(), 4 + 1.6448536 * 0.2, 1e-6);
  EXPECT_EQ(values["Skewness"], std::nullopt);
  EXPECT_EQ(values["Kurtosis"], std::nullopt);
}

TEST_F(Results, OfParameterStudiesAreFoundByTheirValues) {
  const std::vector first{0.1, 20 / 9.0, 3.0}, second{10.0, 20.0};
  store(
      standardOptions(), PartType::CutSet,
      [](ResultPart& part, int step) {
        part.put(item::betaForm, step);
        part.put(item::sensitivityBeta, std::vector{0.5, -0.25});
        part.put(item::sensitivityActive, std::vector{1, 0});
      },
      [&](ResultPart& part) {
        part.put(item::isUnion, 0);
        part.put(item::studyType, 2);
        part.put(item::studyName, "Mean of X");
        part.put(item::secondStudyName, "Y");
        part.put(item::studyValues, first);
        part.put(item::secondStudyValues, second);
        part.put(item::sensitivityVariable, std::vector<std::string>{"X", "Y"});
        part.put(item::sensitivityVariableType, std::vector<std::string>{"Normal", "Constant"});
        part.put(item::sensitivityParameter, std::vector<std::string>{"Mean", ""});
        part.put(item::sensitivityParameterValue, std::vector{3.0, 4.0});
      },
      {}, 6);
  set(analysisSettings.studies, 1);  // of the next study: does not matter here
  EXPECT_EQ(RPNPST(currentResult()), 2);
  EXPECT_EQ(RPNPSS(currentResult()), 6);
  EXPECT_EQ(RPPSNM(currentResult()), (std::vector<std::string>{"Mean of X", "Y"}));
  EXPECT_EQ(RPPSIX(currentResult(), 2.2222222222222, 20), 5);  // as a list shows it
  EXPECT_EQ(RPPSIX(currentResult(), 0.1 + 1e-9, 10), 0);
  EXPECT_EQ(offered(4)["Beta-FORM"], 5.0);

  std::vector<QuantitySensitivity> sensitivities;
  ASSERT_TRUE(PIGESN(currentResult(5), "Beta", sensitivities));
  ASSERT_EQ(sensitivities.size(), 2);
  EXPECT_EQ(sensitivities[0].parameter, "Mean");
  EXPECT_EQ(sensitivities[0].parameterValue, first[1]);
  EXPECT_EQ(sensitivities[1].parameterValue, second[1]);
  EXPECT_EQ(sensitivities[1].derivative, -0.25);
  EXPECT_FALSE(sensitivities[1].active);
  EXPECT_FALSE(PIGESN(currentResult(5), "Rate", sensitivities));
}

TEST_F(Results, NameTheirObject) {
  store(
      standardOptions(), PartType::CutSet, [](ResultPart&, int) {},
      [](ResultPart& part) {
        part.put(item::objectName, "  JOINT7");
        part.put(ResultItem<std::string>{"FunCooJOINT7"}, std::vector<std::string>{"X", "Y"});
      });
  EXPECT_EQ(RPOBNM(currentResult(), 2)->coordinates,
            (std::vector<std::string>{"JOINT7-X", "JOINT7-Y"}));
  EXPECT_EQ(RPOBNM(currentResult(), 2)->object, "JOINT7");
  EXPECT_FALSE(RPOBNM(currentResult(), 3));
}

}  // namespace
}  // namespace korvelt
