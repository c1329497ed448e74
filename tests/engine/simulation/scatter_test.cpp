// Over many seeds the estimates centre on the true value, and their stated deviation is the one
// with which they scatter.
#include <cmath>
#include <cstdlib>

#include "base/messages.h"
#include "distributions/standard_normal.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/simulation/simulation_fixture.h"

namespace korvelt {
namespace {

// Of one estimate over many seeds.
struct Scatter {
  int count = 0;
  double sum = 0, squares = 0, variance = 0;

  void add(double error, double deviation) {
    ++count;
    sum += error;
    squares += error * error;
    variance += deviation * deviation;
  }
  void expectGood(std::string_view of) const {
    const double n = count, stated = std::sqrt(variance / n), found = std::sqrt(squares / n);
    EXPECT_LT(std::abs(sum / n), 4 * stated / std::sqrt(n)) << of;
    EXPECT_NEAR(found / stated, 1, 4 / std::sqrt(2.0 * n)) << of;
  }
};

class ScatterOfSimulations : public SimulationTest {
 protected:
  static int rounds() { return std::getenv("KORVELT_LONG_TESTS") ? 400 : 40; }

  static void chooseSeeds(int round) {
    set(optionSettings.seedOption, OptionSettings::Seeds::Specified);  // specified
    set(optionSettings.seeds[0], 1234567 * round);
    set(optionSettings.seeds[1], 7654321 + 1000003 * round);
    set(optionSettings.seeds[2], 1357911 + 2 * round);
  }

  struct Case {
    const char* event;
    double exact;
    int samples;
  };
  static constexpr double x = 0.0668072013, y = 0.1586552539, both = x * y, any = x + y - both;
  static constexpr double beyond = 8.04196e-4, early = 1.10249e-3, late = 4.32287e-02;

  void SetUp() override {
    SimulationTest::SetUp();
    for (const char* name : {"X", "Y", "Z"}) ASSERT_EQ(normal(name, 0, 1), Status::Ok);
    ASSERT_EQ(PICRFV("TOTAL", "", "Sum", 1, {"X", "Y"}), Status::Ok);
    ASSERT_EQ(PICRSE("HIGHX", "", "X", ">", 1.5), Status::Ok);
    ASSERT_EQ(PICRSE("HIGHY", "", "Y", ">", 1), Status::Ok);
    ASSERT_EQ(PICRSE("PLUS", "", "X", ">", 0), Status::Ok);
    ASSERT_EQ(PICRSE("ABOVE", "", "TOTAL", ">", 0), Status::Ok);
    ASSERT_EQ(PICRCE(EventType::Union, "ANY", "", {"HIGHX", "HIGHY"}), Status::Ok);
    ASSERT_EQ(PICRCE(EventType::Intersection, "BOTH", "", {"HIGHX", "HIGHY"}), Status::Ok);
    ASSERT_EQ(PICRCE(EventType::Conditioned, "GIVEN", "", {"PLUS", "ABOVE"}), Status::Ok);
    // A paraboloid, and a sum of many lives.
    ASSERT_EQ(create("BOWL", {{"A", ""}, {"B", ""}, {"C", ""}}, "3 - C + 0.1*(A**2 + B**2)"),
              Status::Ok);
    ASSERT_EQ(PICRFV("CURVED", "", "BOWL", 1, {"X", "Y", "Z"}), Status::Ok);
    ASSERT_EQ(PICRSE("BEYOND", "", "CURVED", "<", 0), Status::Ok);
    InputValues lives;
    for (int i = 0; i < 30; ++i) {
      const std::string name = "LIFE" + std::to_string(i);
      ASSERT_EQ(PICRDV(name, "", "Exponential", "Mean-Low", {1, 0}), Status::Ok) << shown.text();
      lives.emplace_back(name);
    }
    ASSERT_EQ(PICRFV("LONG", "", "Sum", 1, lives), Status::Ok);
    ASSERT_EQ(PICRSE("LATE", "", "LONG", ">", 40), Status::Ok);
    lives.resize(10);
    ASSERT_EQ(PICRFV("SHORT", "", "Sum", 1, lives), Status::Ok);
    ASSERT_EQ(PICRSE("EARLY", "", "SHORT", "<", 3), Status::Ok);
  }

  void expectGood(AnalysisMethod method, const Setting<int>& samplesOf,
                  std::initializer_list<Case> cases) {
    for (const Case& each : cases) expectGood(method, samplesOf, each);
  }
  void expectGood(AnalysisMethod method, const Setting<int>& samplesOf, const Case& wanted) {
    const auto& [event, exact, samples] = wanted;
    choose(method, samplesOf, samples);
    const HiddenMessages quiet(Hidden::Notes);
    Scatter scatter;
    for (int i = 1; i <= rounds(); ++i) {
      chooseSeeds(i);
      ASSERT_EQ(run(event), Status::Ok) << event << shown.text();
      scatter.add(probability() - exact, deviation());
    }
    scatter.expectGood(event);
  }
};

TEST_F(ScatterOfSimulations, OfMonteCarlo) {
  expectGood(AnalysisMethod::MonteCarlo, optionSettings.monteCarlo.maxSamples,
             {{"HIGHX", x, 1000}, {"ANY", any, 1000}, {"BOTH", both, 1000}, {"GIVEN", 0.75, 200}});
}

TEST_F(ScatterOfSimulations, OfDirections) {
  expectGood(AnalysisMethod::DirectionalSimulation, optionSettings.directional.maxSamples,
             {{"ANY", any, 100}, {"BOTH", both, 100}, {"GIVEN", 0.75, 100}, {"EARLY", early, 100}});
}

TEST_F(ScatterOfSimulations, OfTheSensitivityOfAnIndex) {
  choose(AnalysisMethod::DirectionalSimulation, optionSettings.directional.maxSamples, 200);
  ASSERT_EQ(PIASSC("X", 1, true), Status::Ok);
  double fractile = 0;
  ASSERT_EQ(DISNIP(both, fractile), Status::Ok);
  const double exact = -normalDensity(1.5) * y / normalDensity(fractile);
  Scatter scatter;
  const HiddenMessages quiet(Hidden::Notes);
  for (int i = 1; i <= rounds(); ++i) {
    chooseSeeds(i);
    ASSERT_EQ(run("BOTH"), Status::Ok) << shown.text();
    scatter.add(valueOf(item::sensitivityBeta) - exact, valueOf(item::deviationOfSensitivityBeta));
  }
  scatter.expectGood("dBeta/dMean");
}

TEST_F(ScatterOfSimulations, AroundDesignPoints) {
  expectGood(AnalysisMethod::DesignPointSimulation, optionSettings.designPoint.maxSamples,
             {{"HIGHX", x, 500}, {"BOTH", both, 500}, {"EARLY", early, 500}});
}

TEST_F(ScatterOfSimulations, AlongAnAxis) {
  for (const int density : {1, 2}) {
    set(optionSettings.axisOrthogonalDensity, density);
    expectGood(AnalysisMethod::AxisOrthogonalSimulation, optionSettings.axisOrthogonal.maxSamples,
               {{"BEYOND", beyond, 100}, {"EARLY", early, 100}, {"LATE", late, 20}});
  }
}

// A Latin hypercube is a better sample: its mean scatters less than that of independent values.
TEST_F(ScatterOfSimulations, OfALatinHypercube) {
  for (const char* name : {"A", "B", "C"}) ASSERT_EQ(normal(name, 1, 1), Status::Ok);
  ASSERT_EQ(PICRFV("TRIPLE", "", "Product", 1, {"A", "B", "C"}), Status::Ok);
  set(analysisSettings.distribution, AnalysisMethod::LatinHypercube);
  const HiddenMessages quiet(Hidden::Notes);
  double sum = 0, squares = 0;
  for (int i = 1; i <= rounds(); ++i) {
    chooseSeeds(i);
    ASSERT_EQ(PIRUN({.options = DROPTS(RunType::Distribution),
                     .object = {ModelObject::Variable, "TRIPLE"}}),
              Status::Ok);
    const double error = valueOf(item::mean) - 1;
    sum += error;
    squares += error * error;
  }
  // Of the variance 7 of one value 3 belong to single variables, which the strata take away.
  const double n = rounds(), expected = std::sqrt(4.0 / 100), found = std::sqrt(squares / n);
  EXPECT_LT(std::abs(sum / n), 4 * expected / std::sqrt(n));
  EXPECT_NEAR(found / expected, 1, 4 / std::sqrt(2.0 * n));
}

}  // namespace
}  // namespace korvelt
