#include <array>
#include <cmath>

#include "base/banners.h"
#include "base/hooks.h"
#include "base/listing/print_devices.h"
#include "base/text.h"
#include "database/standard_settings.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/driver/run.h"
#include "engine/objects/objects_fixture.h"
#include "engine/results/queries.h"
#include "enginedesk/reports/point_queries.h"
#include "enginedesk/reports/result_reports.h"
#include "enginedesk/reports/settings_report.h"
#include "enginedesk/reports/simulated_values.h"

namespace korvelt {
namespace {

// R - S - C with the exact index 2.2360680, printed on the screen.
class ResultReports : public ObjectTest {
 protected:
  void SetUp() override {
    static constexpr Banner program{"KORVELT", "Fatigue", "1", "", "", ""};
    ASSERT_EQ(DASTDS("", "MODEL", program, 14), Status::Ok);
    ObjectTest::SetUp();
    int device = 0;
    PTINIT(14);
    ASSERT_EQ(PTPHDG("KORVELT", program), PrintStatus::Ok);
    ASSERT_EQ(PTDDEV("SCREEN", 6, PrintDevice::Screen, device), PrintStatus::Ok);
    ASSERT_EQ(PTSDEV("SCREEN", device), PrintStatus::Ok);
    hooks().showPrintLine = [this](std::string_view line) {
      printed += std::string(trimEnd(line)) + '\n';
    };
    ASSERT_EQ(PICRCV("C", "", 0), Status::Ok);
    ASSERT_EQ(normal("R", 10, 2), Status::Ok);
    ASSERT_EQ(normal("S", 5, 1), Status::Ok);
    ASSERT_EQ(create("Reserve", {{"A", ""}, {"B", ""}, {"D", ""}}, "A - B + D"), Status::Ok);
    ASSERT_EQ(PICRFV("G", "", "Reserve", 1, {"R", "S", "C"}), Status::Ok);
    ASSERT_EQ(PICRSE("E", "Too weak", "G", "<", 0), Status::Ok);
    set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::All);
    set(searchSettings.plain.sqpalAccuracy, 1e-8);
  }
  void run(const AnalysisRequest& request) {
    ASSERT_EQ(PIRUN(request), Status::Ok) << shown.text();
    printed.clear();
  }

  // Each of these stands in a line of its own, in this order; blanks don't count.
  void expectLines(const std::vector<std::string>& lines) const {
    std::string all;
    for (const char c : printed)
      if (c != ' ') all += c;
    std::size_t from = 0;
    for (std::string line : lines) {
      std::erase(line, ' ');
      const std::size_t found = all.find(line, from);
      ASSERT_NE(found, std::string::npos) << line << "\nin\n" << printed;
      from = all.find('\n', found);
    }
  }

  std::string printed;
};

TEST_F(ResultReports, TellAllAboutAnEvent) {
  run({.object = {ModelObject::Event, "E"}});
  ASSERT_EQ(RPFSRS(ReportPart::All, currentResult()), Status::Ok);
  expectLines({"Probability of    : E", "Too weak", "Analysis method   : FORM",
               "FORM Probability: 1.26737E-02", "FORM Reliability index: 2.2361", "R 80.0",
               "S 20.0", "Beta = 2.236", "R Normal Mean 1.000E+01 4.472E-01 0.44721",
               "Stand-Dev 2.000E+00 -8.944E-01 -0.17889",
               "S Normal Mean 5.000E+00 -4.472E-01 -0.22361", "Linearization point",
               "E+00 0.022750 --", "E+00 0.841345 +"});
}

TEST_F(ResultReports, PrintOnlyWhatIsAskedFor) {
  run({.object = {ModelObject::Event, "E"}});
  ASSERT_EQ(RPFSRS(ReportPart::Summary, currentResult()), Status::Ok);
  expectLines({"FORM Reliability index: 2.2361"});
  EXPECT_EQ(printed.find("Importance"), std::string::npos);
  printed.clear();
  ASSERT_EQ(RPFSRS(ReportPart::Importance, currentResult()), Status::Ok);
  expectLines({"R 80.0", "S 20.0"});
  EXPECT_EQ(printed.find("Reliability"), std::string::npos);
  printed.clear();
  ASSERT_EQ(RPFSRS(ReportPart::Sensitivity, currentResult()), Status::Ok);
  expectLines({"dBeta/dPar"});
  EXPECT_EQ(printed.find("Importance"), std::string::npos);
}

// Independent standard normals beyond -2 and -2.5: both bounds are exact.
TEST_F(ResultReports, ShowTheBoundsOfAUnion) {
  ASSERT_EQ(normal("X", 0, 1), Status::Ok);
  ASSERT_EQ(normal("Y", 0, 1), Status::Ok);
  ASSERT_EQ(PICRSE("E1", "", "X", "<", -2), Status::Ok);
  ASSERT_EQ(PICRSE("E2", "", "Y", "<", -2.5), Status::Ok);
  ASSERT_EQ(PICRCE(EventType::Union, "U", "", {"E1", "E2"}), Status::Ok);
  set(optionSettings.unionBounds, true);
  run({.object = {ModelObject::Event, "U"}});
  ASSERT_EQ(RPFSRS(ReportPart::All, currentResult()), Status::Ok);
  expectLines({"Lower Probability: 2.88185E-02", "Upper Probability: 2.88185E-02",
               "Lower Beta: 1.8984", "Number of subevents: 2", "1 1 2.27501E-02",
               "2 1 1.41271E-04 2 2 6.20967E-03", "Subevent number 1 in union: U", "E1 X < -2.0",
               "Subevent number 2 in union: U"});
}

TEST_F(ResultReports, ShowPointsOfGeneratedDistributionsUnderTheirNames) {
  for (const auto& [name, mean] : {std::pair("A", 10.0), std::pair("B", 100.0)}) {
    const std::string function = std::string("Twice") + name, generated = std::string("G") + name;
    ASSERT_EQ(normal(name, mean, mean / 5), Status::Ok);
    ASSERT_EQ(PICRFV(function, "", "Sum", 1, {name, name}), Status::Ok);
    ASSERT_EQ(PICRGV(generated, "", function), Status::Ok);
    ASSERT_EQ(PICRSE("High" + generated, "", generated, ">", 3 * mean), Status::Ok);
  }
  set(optionSettings.unionBounds, true);
  for (const EventType type : {EventType::Intersection, EventType::Union}) {
    ASSERT_EQ((type == EventType::Union ? PICHCE : PICRCE)(type, "Both", "", {"HighGA", "HighGB"}),
              Status::Ok);
    run({.object = {ModelObject::Event, "Both"}});
    ASSERT_EQ(RPFSRS(ReportPart::All, currentResult()), Status::Ok);
    expectLines({"Generated Distribution: GA\nA Normal 1.50000"});
    expectLines({"Generated Distribution: GB\nB Normal 1.50000"});
  }
}

TEST_F(ResultReports, ShowAConditionedEvent) {
  run({.object = {ModelObject::Event, "E"},
       .condition = AnalysedObject{ModelObject::Variable, "R", "<", "8"}});
  ASSERT_EQ(RPFSRS(ReportPart::All, currentResult()), Status::Ok);
  expectLines({"Probability of : E given R < 8", "FORM Probability:", "Importance factors"});
}

TEST_F(ResultReports, ShowANestedAnalysis) {
  ASSERT_EQ(normal("M", 3, 0.5), Status::Ok);
  ASSERT_EQ(normal("T", "M", 1), Status::Ok);
  ASSERT_EQ(PICRSE("Inner", "", "T", "<", 0), Status::Ok);
  ASSERT_EQ(PICRPV("P", "", "Inner", ProbabilityAs::Probability), Status::Ok);
  ASSERT_EQ(PIASCN("P", {"M"}), Status::Ok);
  run({.object = {ModelObject::Variable, "P", ">", "0.01"}});
  ASSERT_EQ(RPFSRS(ReportPart::All, currentResult()), Status::Ok);
  expectLines({"Probability of : P > 0.01", "FORM Reliability index: 1.3473", "M 100.0",
               "T Normal Stand-Dev", "Global linearization point", "M Normal 2.3263"});
}

// A result as a simulation leaves it.
TEST_F(ResultReports, ShowASimulatedDistribution) {
  const auto store = [](AnalysisMethod method, PartType type, auto fill) {
    ResultWriter writer;
    ASSERT_EQ(writer.open(), Status::Ok);
    ResultPart part = writer.part({.type = type});
    fill(part);
    ASSERT_EQ(part.finish(), Status::Ok);
    ResultPart common = writer.part({});
    common.put(item::objectName, "G");
    ASSERT_EQ(common.finish(), Status::Ok);
    AnalysisOptions options = standardOptions(RunType::Distribution);
    options.method = method;
    NamedOptions values = namedOptions(options);
    for (const std::string_view name : {resultValue::globalEvent, resultValue::studyVariable})
      values.integers.emplace_back(name, 0);
    ASSERT_EQ(writer.finish(values, {}), Status::Ok);
  };
  const std::vector<double> samples{2, 4, 4, 4, 5, 5, 7, 9, 11, 20};
  store(AnalysisMethod::MonteCarlo, PartType::MonteCarloDistribution, [&](ResultPart& part) {
    part.put(item::simulations, 10);
    part.put(item::conditionedSimulations, 10);
    part.put(item::mean, 7.1);
    part.put(item::deviation, 5.258855);
    part.put(item::simulationValues, samples);
    part.put(item::sortedSimulations, samples);
  });
  set(presentationSettings.simulationSteps, 3);
  ASSERT_EQ(RPDSIM(ReportPart::All, currentResult()), Status::Ok);
  expectLines(
      {"Distribution of : G", "Final results after 10 simulations",
       "Mean : 7.10000E+00 Skewness: Undefined", "3 3.33333E+00 1.15470E+00 -1.7321 Undefined",
       "7 4.42857E+00 1.51186E+00 0.1902 4.6406", "10 7.10000E+00 5.25885E+00 1.8835 6.9160",
       "Empirical Distribution", "5.000000000E+00 0.500"});

  // It can be selected, and variables are fitted to it.
  ASSERT_EQ(PISECR("LastAnalysis"), Status::Ok);
  EXPECT_TRUE(PIEXOB(ModelObject::Variable, "Normal-Fit")) << shown.text();

  store(AnalysisMethod::MeanValueForm, PartType::MeanValueForm, [](ResultPart& part) {
    part.put(item::fractiles, std::vector{1.5, 2.5});
    part.put(item::probabilities, std::vector{0.5, 0.9772499});
  });
  printed.clear();
  ASSERT_EQ(RPMVFM(currentResult()), Status::Ok);
  expectLines({"1.500000000E+00 0.500000 0.0000", "2.500000000E+00 0.977250 -2.0000"});
}

TEST_F(ResultReports, ShowADeterministicPoint) {
  run({.options = DROPTS(RunType::Deterministic), .object = {ModelObject::Event, "E"}});
  ASSERT_EQ(RPDETM(ReportPart::All, currentResult()), Status::Ok);
  expectLines({"Deterministic analysis of: E", "Event: E Single 5.000000000E+00 False",
               "Variable: G Reserve 5.000000000E+00", "R Normal 1.000000000E+01 0.0000 0.500000"});
}

TEST_F(ResultReports, ShowAParameterStudy) {
  ASSERT_EQ(PIASPS(WhichStudy::First, "R", 1, {10, 15}), Status::Ok);
  run({.object = {ModelObject::Event, "E"}});
  std::vector<ResultQuantity> quantities = PIRSNM(currentResult());
  StudyColumns columns{{}, PIRSVL(currentResult(), quantities)};
  for (const ResultQuantity& each : quantities) columns.names.push_back(each.name);
  ASSERT_EQ(RPPSPR(currentResult(), StudiedItem::Quantity, "", columns), Status::Ok);
  expectLines({"Parameter study : Mean of R", "Beta-FORM : Reliability index (FORM)",
               "1.00000E+01 2.2361 1.26737E-02 -1.8971", "1.50000E+01 4.4721"});
  printed.clear();
  ASSERT_EQ(RPPSPR(currentResult(), StudiedItem::Importance, "",
                   RPPSIF(currentResult(), {"S", "Nobody"})),
            Status::Ok);
  expectLines({"Importance factor for S", "1.00000E+01 20.0 Undefined"});
  printed.clear();
  ASSERT_EQ(RPFSRS(ReportPart::Sensitivity, currentResult(2)), Status::Ok);
  expectLines({"Parameter study : Mean of R = 15.0", "R Normal Mean 1.500E+01"});
}

TEST_F(ResultReports, KeepTheSettingsOfTheAnalysis) {
  run({.object = {ModelObject::Event, "E"}});
  ASSERT_EQ(RPCALS(currentResult()), Status::Ok);
  set(searchSettings.plain.method, SearchMethod::Sqp);
  ASSERT_EQ(RPRSHD(currentResult(), WithHeading::Yes), Status::Ok);
  expectLines({"Analysis Method Probability FORM", "Optimization SQPAL", "Parameter Study",
               "General info Time of analysis", "CPU time used 0 seconds"});
  EXPECT_EQ(printed.find("Monte Carlo"), std::string::npos);
  printed.clear();
  ASSERT_EQ(printAnalysisSettings(), Status::Ok);
  expectLines({"Optimization SQP", "Monte Carlo Sim (Prob) Stop Criteria: Simulations: 1000"});
}

TEST_F(ResultReports, KeepTheSettingsOfARunThatGoesOn) {
  set(analysisSettings.probability, AnalysisMethod::MonteCarlo);
  run({.object = {ModelObject::Event, "E"}});
  ASSERT_EQ(RPCALS(currentResult()), Status::Ok);
  const std::vector<SettingRow> settings = storedSettings(currentResult());
  set(optionSettings.monteCarlo.maxSamples, 50);
  set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::None);
  ASSERT_EQ(continueAnalysis(), Status::Ok);
  ASSERT_EQ(keepSettings(currentResult(), settings), Status::Ok);
  ASSERT_EQ(RPRSHD(currentResult(), WithHeading::No), Status::Ok);
  expectLines({"Monte Carlo Sim (Prob) Stop Criteria: Simulations: 50", "Sensitivity All"});
}

TEST_F(ResultReports, ShowTheRunHistory) {
  run({.object = {ModelObject::Event, "E"}});
  ASSERT_EQ(RPINTM(), Status::Ok);
  expectLines({"No intermediate results stored for selected result"});
  set(searchSettings.plain.printLevel, 3);
  run({.object = {ModelObject::Event, "E"}});
  ASSERT_EQ(RPINTM(), Status::Ok);
  EXPECT_EQ(printed.find("No intermediate"), std::string::npos);
}

TEST_F(ResultReports, AnswerSingleQuestions) {
  run({.object = {ModelObject::Event, "E"}});
  std::vector<double> values;
  EXPECT_EQ(PIGELP(PointSpace::X, currentResult(), 1, "E", "S", values), Status::Ok);
  ASSERT_EQ(values.size(), 1U);
  EXPECT_NEAR(values[0], 6, 1e-3);
  EXPECT_EQ(PIGELP(PointSpace::V, currentResult(), 1, "E", "R", values), Status::Ok);
  EXPECT_NEAR(values[0], -2, 1e-3);
  EXPECT_EQ(PIGELP(PointSpace::V, currentResult(), 1, "E", "C", values), Status::Ok);
  EXPECT_TRUE(values.empty());
  EXPECT_EQ(PIGELP(PointSpace::X, currentResult(), 1, "E", "Z", values), Status::Failed);
  EXPECT_EQ(PIGELP(PointSpace::X, currentResult(), 2, "E", "S", values), Status::Failed);

  const std::vector<SensitivityName> names = PISNNM(currentResult());
  ASSERT_FALSE(names.empty());
  EXPECT_EQ(std::ranges::count(names, "R-Mean", &SensitivityName::text), 1);

  NamedCoordinate point{.name = "R", .x = 14};
  EXPECT_EQ(PIXTOU(TargetSpace::U, "E", std::span(&point, 1)), Status::Ok) << shown.text();
  EXPECT_NEAR(point.u, 2, 1e-9);
  ASSERT_EQ(normal("Other", 0, 1), Status::Ok);
  point.name = "Other";
  EXPECT_NE(PIXTOU(TargetSpace::U, "E", std::span(&point, 1)), Status::Ok);
  EXPECT_TRUE(wasTold("Variable Other is not a part of event E."));
}

TEST_F(ResultReports, ConvertPointsOfEventsOnProbabilities) {
  ASSERT_EQ(PICRDV("T", "Varies around R", "Normal", "Mean-StD", {"R", 1}), Status::Ok);
  ASSERT_EQ(PICRSE("Small", "", "T", "<", 8), Status::Ok);
  ASSERT_EQ(PICRPV("P", "", "Small", ProbabilityAs::Probability), Status::Ok);
  ASSERT_EQ(PIASCN("P", {"R"}), Status::Ok);
  ASSERT_EQ(PICRSE("Likely", "", "P", ">", 0.01), Status::Ok);
  std::array points = {NamedCoordinate{.name = "T", .x = 13},
                       NamedCoordinate{.name = "R", .x = 12}};
  ASSERT_EQ(PIXTOU(TargetSpace::U, "Likely", std::span(points).first(1)), Status::Ok)
      << shown.text();
  EXPECT_NEAR(points[0].u, 3, 1e-9);  // with R at its median, 10
  ASSERT_EQ(PIXTOU(TargetSpace::U, "Likely", points), Status::Ok) << shown.text();
  EXPECT_NEAR(points[0].u, 1, 1e-9);
  EXPECT_NEAR(points[1].u, 1, 1e-9);
}

TEST_F(ResultReports, GiveDesignPointsOfCorrelatedVariablesInEachSpace) {
  ASSERT_EQ(PIASCO({"R", "S"}, CorrelationOf::Fractiles, 0.6), Status::Ok);
  run({.object = {ModelObject::Event, "E"}});
  double square = 0;
  std::vector<double> x, v, u;
  for (const char* variable : {"R", "S"}) {
    EXPECT_EQ(PIGELP(PointSpace::X, currentResult(), 1, "E", variable, x), Status::Ok);
    EXPECT_EQ(PIGELP(PointSpace::V, currentResult(), 1, "E", variable, v), Status::Ok);
    EXPECT_EQ(PIGELP(PointSpace::U, currentResult(), 1, "E", variable, u), Status::Ok);
    ASSERT_TRUE(x.size() == 1 && v.size() == 1 && u.size() == 1);
    EXPECT_NEAR(v[0], *variable == 'R' ? (x[0] - 10) / 2 : x[0] - 5, 1e-9);
    square += u[0] * u[0];
  }
  EXPECT_NEAR(square, 25 / 2.6, 1e-6);  // the index: 5 by the deviation of R - S
}

TEST(SimulatedValues, HaveMomentsAndFractiles) {
  const std::vector<double> samples{2, 4, 4, 4, 5, 5, 7, 9, 11, 20};
  std::array<double, 4> sums{};
  for (const double x : samples) {
    double power = 1;
    for (double& sum : sums) sum += power *= x;
  }
  const SampleMoments moments = RPMOMS(10, sums);
  EXPECT_NEAR(moments.mean.value_or(0), 7.1, 1e-12);
  EXPECT_NEAR(moments.deviation.value_or(0), 5.258855, 1e-6);
  EXPECT_NEAR(moments.skewness.value_or(0), 1.883525, 1e-6);
  EXPECT_NEAR(moments.kurtosis.value_or(0), 6.916014, 1e-6);
  EXPECT_FALSE(RPMOMS(3, {3, 3, 3, 3}).skewness);

  std::vector<double> squares;
  for (int i = 1; i <= 99; ++i) squares.push_back(i * i);
  EXPECT_NEAR(RPSFRC(squares, 0.25).value_or(0), 625, 1e-6);
  EXPECT_NEAR(RPSFRC(squares, 0.99).value_or(0), 9801, 1e-6);
  EXPECT_FALSE(RPSFRC(squares, 0.001));
  EXPECT_FALSE(RPSFRC(squares, 0.999));
}

}  // namespace
}  // namespace korvelt
