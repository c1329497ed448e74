#include "engine/basis/options.h"

#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/basis/option_table.h"
#include "engine/engine_model.h"

namespace korvelt {
namespace {

class Options : public EngineTest {};

std::vector<double> valuesOf(const AnalysisOptions& options) {
  std::vector<double> values;
  for (const OptionRow& row : optionTable()) values.push_back(row.read(options));
  return values;
}

TEST_F(Options, OfAnUntouchedModelAreTheStandardOnes) {
  set(optionSettings.seedOption, OptionSettings::Seeds::Standard);  // not from the clock
  AnalysisOptions standard = standardOptions();
  standard.seedOption = 3;
  standard.start = AnalysisOptions::Start::LastOrAssigned;  // in a parameter study
  EXPECT_EQ(valuesOf(DROPTS(RunType::Probability)), valuesOf(standard));

  EXPECT_EQ(standard.plain.method, SearchMethod::Sqpal);
  EXPECT_EQ(standard.plain.bound, 25);
  EXPECT_EQ(standard.plain.sqpal.accuracy, 0.0025);
  EXPECT_EQ(standard.generated.sqpal.accuracy, 1.726335e-07);
  EXPECT_TRUE(standard.linearisesInactive);
  EXPECT_TRUE(standard.importanceFactors);
  EXPECT_FALSE(standard.unionBounds);
  EXPECT_FALSE(standard.limitedTime);
}

// What a setting means, as results store it.
TEST_F(Options, AreTranslatedFromSettings) {
  const struct {
    const SettingHandle& setting;
    int value;
    const char* option;
    int stored;
  } cases[] = {
      {searchSettings.plain.printLevel, 4, "DEBUGP", 6},
      {searchSettings.generated.printLevel, 2, "GDDBGP", 3},
      {searchSettings.plain.gradient, 4, "IGRAD", 2},
      {searchSettings.plain.gradient, 3, "IGRAD", 3},
      {searchSettings.global.gradient, 3, "GBGRAD", 3},
      {optionSettings.linearisesInactive, 0, "FSINAC", 1},
      {optionSettings.unionBounds, 1, "FSSERI", 1},
      {optionSettings.sensitivities, 2, "FSSESM", 2},
      {optionSettings.sensitivityDifferences, 2, "XFS2DI", 0},
      {optionSettings.crudeMultinormal, 1, "MULPRB", 1},
      {optionSettings.importanceFactors, 2, "IMPFAC", 1},
      {optionSettings.directions, 5, "DSMETD", 3},
      {optionSettings.axisOrthogonalSearch, 3, "AOSMTD", 4},
      {optionSettings.limitedTime, 1, "TINTLM", 1},
      {optionSettings.printsPoints, 1, "DBGPNT", -1},
      {optionSettings.adjustedDesignPoint, 2, "DPMETH", 2},
  };
  for (const auto& each : cases) {
    DACHIC(each.setting.key(), each.value);
    const NamedOptions named = namedOptions(DROPTS(RunType::Probability));
    const auto found =
        std::ranges::find(named.integers, each.option, [](const auto& one) { return one.first; });
    ASSERT_NE(found, named.integers.end()) << each.option;
    EXPECT_EQ(found->second, each.stored) << each.setting.key() << ' ' << each.value;
    DARSIC(each.setting.key());
  }
}

TEST_F(Options, FollowTheRun) {
  set(analysisSettings.probability, AnalysisMethod::Sorm);
  set(analysisSettings.probabilitySorm, 4);
  const AnalysisOptions sorm = DROPTS(RunType::Probability);
  EXPECT_EQ(sorm.method, AnalysisMethod::Sorm);
  EXPECT_EQ(sorm.sorm, SormMethod::Asymptotic);
  EXPECT_EQ(DROPTS(RunType::Distribution).method, AnalysisMethod::MonteCarlo);
  const AnalysisOptions run = DROPTS(RunType::DeterministicFcg);
  EXPECT_EQ(run.method, AnalysisMethod::DeterministicFcg);
  EXPECT_EQ(run.sorm, SormMethod::None);

  // The steps of a parameter study start where the last one ended.
  EXPECT_EQ(run.start, AnalysisOptions::Start::LastOrAssigned);
  set(analysisSettings.studyStart, 2);
  EXPECT_EQ(DROPTS(RunType::Probability).start, AnalysisOptions::Start::Assigned);
}

TEST_F(Options, ComeBackFromAResult) {
  set(analysisSettings.probability, AnalysisMethod::MonteCarlo);
  set(optionSettings.adjustedMonteCarlo, 2);
  set(searchSettings.plain.rfcirAccuracy, 0.5);
  const AnalysisOptions options = DROPTS(RunType::Probability);
  AnalysisOptions read = standardOptions();
  NamedOptions named = namedOptions(options);
  ASSERT_TRUE(readNamedOptions(named, read));
  EXPECT_EQ(valuesOf(read), valuesOf(options));
  EXPECT_EQ(read.seeds, options.seeds);
  EXPECT_TRUE(read.adjustedMonteCarlo);

  // Going on, an analysis takes more samples but keeps its method.
  set(optionSettings.monteCarlo.maxSamples, 5000);
  set(analysisSettings.probability, AnalysisMethod::Form);
  continueOptions(read);
  EXPECT_EQ(read.monteCarlo.maxSamples, 5000);
  EXPECT_EQ(read.method, AnalysisMethod::MonteCarlo);

  // A result that lacks an option is refused, and changes nothing.
  named.integers.front().second = 3;
  named.numbers.pop_back();
  EXPECT_FALSE(readNamedOptions(named, read));
  EXPECT_EQ(read.monteCarlo.maxSamples, 5000);
  EXPECT_EQ(read.type, AnalysisType::Probability);
}

TEST_F(Options, InstallingAgainChangesNothing) {
  EXPECT_EQ(get(analysisSettings.result), "");
  set(optionSettings.seeds[0], 5);
  ASSERT_EQ(set(firstStudy.values, std::vector{1.0}), Status::Ok);
  const int integers = DSNREC(Table("DIC"));
  ASSERT_EQ(PIDFST(), Status::Ok);
  EXPECT_EQ(DSNREC(Table("DIC")), integers);
  EXPECT_EQ(get(optionSettings.seeds[0]), 5);
  EXPECT_EQ(get(firstStudy.values).size(), 1);
  EXPECT_EQ(get(globalTimes), std::vector<int>(5, -1));
}

}  // namespace
}  // namespace korvelt
