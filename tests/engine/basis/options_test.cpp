#include "engine/basis/options.h"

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
  DACHIC("CAL SEEDS OP", 3);  // not from the clock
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
    const char* setting;
    int value;
    const char* option;
    int stored;
  } cases[] = {
      {"CAL INTM RES", 4, "DEBUGP", 6},    {"CAL GDSINTM RS", 2, "GDDBGP", 3},
      {"GRADIENT CAL", 4, "IGRAD", 2},     {"GRADIENT CAL", 3, "IGRAD", 3},
      {"GLBGRADIENT CAL", 3, "GBGRAD", 3}, {"FOSO CONSTR", 0, "FSINAC", 1},
      {"FOSO BOUNDS", 1, "FSSERI", 1},     {"FOSO SENS", 2, "FSSESM", 2},
      {"FOSO SENS FO", 2, "XFS2DI", 0},    {"FOSO MULTI N", 1, "MULPRB", 1},
      {"CAL IMP FACT", 2, "IMPFAC", 1},    {"PROB SIM DIM", 5, "DSMETD", 3},
      {"PROB SIM AOS", 3, "AOSMTD", 4},    {"TIME INT LIM", 1, "TINTLM", 1},
      {"SHO INTM PNT", 1, "DBGPNT", -1},   {"CAL MET DP", 2, "DPMETH", 2},
  };
  for (const auto& each : cases) {
    DACHIC(each.setting, each.value);
    const NamedOptions named = namedOptions(DROPTS(RunType::Probability));
    const auto found =
        std::ranges::find(named.integers, each.option, [](const auto& one) { return one.first; });
    ASSERT_NE(found, named.integers.end()) << each.option;
    EXPECT_EQ(found->second, each.stored) << each.setting << ' ' << each.value;
    DARSIC(each.setting);
  }
}

TEST_F(Options, FollowTheRun) {
  DACHIC("CAL MET PROB", 2);
  DACHIC("CAL MET PRSO", 4);
  const AnalysisOptions sorm = DROPTS(RunType::Probability);
  EXPECT_EQ(sorm.method, AnalysisMethod::Sorm);
  EXPECT_EQ(sorm.sorm, SormMethod::Asymptotic);
  EXPECT_EQ(DROPTS(RunType::Distribution).method, AnalysisMethod::MonteCarlo);
  const AnalysisOptions run = DROPTS(RunType::DeterministicFcg);
  EXPECT_EQ(run.method, AnalysisMethod::DeterministicFcg);
  EXPECT_EQ(run.sorm, SormMethod::None);

  // The steps of a parameter study start where the last one ended.
  EXPECT_EQ(run.start, AnalysisOptions::Start::LastOrAssigned);
  DACHIC("FOSO PST STP", 2);
  EXPECT_EQ(DROPTS(RunType::Probability).start, AnalysisOptions::Start::Assigned);
}

TEST_F(Options, ComeBackFromAResult) {
  DACHIC("CAL MET PROB", 6);
  DACHIC("CAL MET MC", 2);
  DACHDC("FOSO ORFC CC", 0.5);
  const AnalysisOptions options = DROPTS(RunType::Probability);
  AnalysisOptions read = standardOptions();
  NamedOptions named = namedOptions(options);
  ASSERT_TRUE(readNamedOptions(named, read));
  EXPECT_EQ(valuesOf(read), valuesOf(options));
  EXPECT_EQ(read.seeds, options.seeds);
  EXPECT_TRUE(read.adjustedMonteCarlo);

  // Going on, an analysis takes more samples but keeps its method.
  DACHIC("PROB SIM MCA", 5000);
  DACHIC("CAL MET PROB", 1);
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
  EXPECT_EQ(DAGETC("RESULT NAME"), "");
  DACHIC("CAL SEED 1", 5);
  ASSERT_EQ(DAPUDA("PARAMETER STUDY", std::vector{1.0}), Status::Ok);
  const int integers = DSNREC(Table("DIC"));
  ASSERT_EQ(PIDFST(), Status::Ok);
  EXPECT_EQ(DSNREC(Table("DIC")), integers);
  EXPECT_EQ(DAGEIC("CAL SEED 1"), 5);
  EXPECT_EQ(DANVDA("PARAMETER STUDY"), 1);
  EXPECT_EQ(DAGEIA("GLOBAL TIME"), std::vector<int>(5, -1));
}

}  // namespace
}  // namespace korvelt
