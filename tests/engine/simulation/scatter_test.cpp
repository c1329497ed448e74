// Over many seeds the estimates centre on the true value, and their stated deviation is the one
// with which they scatter.
#include <cmath>
#include <cstdlib>

#include "base/messages.h"
#include "engine/simulation/simulation_fixture.h"

namespace korvelt {
namespace {

class ScatterOfSimulations : public SimulationTest {
 protected:
  static int rounds() { return std::getenv("KORVELT_LONG_TESTS") ? 400 : 40; }

  static void chooseSeeds(int round) {
    DACHIC("CAL SEEDS OP", 2);  // specified
    DACHIC("CAL SEED 1", 1234567 * round);
    DACHIC("CAL SEED 2", 7654321 + 1000003 * round);
    DACHIC("CAL SEED 3", 1357911 + 2 * round);
  }

  // The method of each setting that says how many samples there are.
  static AnalysisMethod methodOf(std::string_view samplesOf) {
    if (samplesOf == "PROB SIM DIN") return AnalysisMethod::DirectionalSimulation;
    if (samplesOf == "PROB SIM AON") return AnalysisMethod::AxisOrthogonalSimulation;
    if (samplesOf == "PROB SIM DPSN") return AnalysisMethod::DesignPointSimulation;
    return AnalysisMethod::MonteCarlo;
  }

  void expectGood(std::string_view event, double exact, const char* samplesOf, int samples) {
    choose(methodOf(samplesOf), samplesOf, samples);
    const HiddenMessages quiet(1);
    double sum = 0, squares = 0, variance = 0;
    for (int i = 1; i <= rounds(); ++i) {
      chooseSeeds(i);
      ASSERT_EQ(run(event), 0) << event << samplesOf << shown.text();
      const double error = probability() - exact;
      sum += error;
      squares += error * error;
      variance += deviation() * deviation();
    }
    const double n = rounds(), stated = std::sqrt(variance / n), found = std::sqrt(squares / n);
    if (std::getenv("SHOW")) printf("%s %s exact %.4e mean error %.2f of its deviation, scatter %.3f of stated, CoV %.3f\n", std::string(event).c_str(), samplesOf, exact, sum/n/(stated/std::sqrt(n)), found/stated, stated/exact);
    EXPECT_LT(std::abs(sum / n), 4 * stated / std::sqrt(n)) << event << samplesOf;
    EXPECT_NEAR(found / stated, 1, 4 / std::sqrt(2.0 * n)) << event << samplesOf;
  }
};

TEST_F(ScatterOfSimulations, IsAsStated) {
  for (const char* name : {"X", "Y", "Z"}) ASSERT_EQ(normal(name, 0, 1), 0);
  ASSERT_EQ(PICRFV("TOTAL", "", "Sum", 1, {"X", "Y"}), 0);
  ASSERT_EQ(PICRSE("HIGHX", "", "X", ">", 1.5), 0);
  ASSERT_EQ(PICRSE("HIGHY", "", "Y", ">", 1), 0);
  ASSERT_EQ(PICRSE("PLUS", "", "X", ">", 0), 0);
  ASSERT_EQ(PICRSE("ABOVE", "", "TOTAL", ">", 0), 0);
  ASSERT_EQ(PICRCE(EventType::Union, "ANY", "", {"HIGHX", "HIGHY"}), 0);
  ASSERT_EQ(PICRCE(EventType::Intersection, "BOTH", "", {"HIGHX", "HIGHY"}), 0);
  ASSERT_EQ(PICRCE(EventType::Conditioned, "GIVEN", "", {"PLUS", "ABOVE"}), 0);
  // A paraboloid, and a sum of many lives.
  ASSERT_EQ(create("BOWL", {{"A", ""}, {"B", ""}, {"C", ""}}, "3 - C + 0.1*(A**2 + B**2)"), 0);
  ASSERT_EQ(PICRFV("CURVED", "", "BOWL", 1, {"X", "Y", "Z"}), 0);
  ASSERT_EQ(PICRSE("BEYOND", "", "CURVED", "<", 0), 0);
  InputValues lives;
  for (int i = 0; i < 100; ++i) {
    const std::string name = "LIFE" + std::to_string(i);
    ASSERT_EQ(PICRDV(name, "", "Exponential", "Mean-Low", {1, 0}), 0) << shown.text();
    lives.emplace_back(name);
  }
  ASSERT_EQ(PICRFV("LONG", "", "Sum", 1, lives), 0);
  ASSERT_EQ(PICRSE("LATE", "", "LONG", ">", 120), 0);
  lives.resize(10);
  ASSERT_EQ(PICRFV("SHORT", "", "Sum", 1, lives), 0);
  ASSERT_EQ(PICRSE("EARLY", "", "SHORT", "<", 3), 0);

  const double x = 0.0668072013, y = 0.1586552539, beyond = 8.04196e-4;
  const double early = 1.10249e-3, late = 2.78637e-2;
  const struct {
    const char* event;
    double exact;
    const char* samplesOf;
    int samples;
  } cases[] = {
      {"HIGHX", x, "PROB SIM MCA", 1000},
      {"ANY", x + y - x * y, "PROB SIM MCA", 1000},
      {"BOTH", x * y, "PROB SIM MCA", 1000},
      {"GIVEN", 0.75, "PROB SIM MCA", 200},
      {"ANY", x + y - x * y, "PROB SIM DIN", 100},
      {"BOTH", x * y, "PROB SIM DIN", 100},
      {"GIVEN", 0.75, "PROB SIM DIN", 100},
      {"EARLY", early, "PROB SIM DIN", 100},
      {"HIGHX", x, "PROB SIM DPSN", 500},
      {"BOTH", x * y, "PROB SIM DPSN", 500},
      {"EARLY", early, "PROB SIM DPSN", 500},
      {"BEYOND", beyond, "PROB SIM AON", 100},
      {"EARLY", early, "PROB SIM AON", 100},
      {"LATE", late, "PROB SIM AON", 20},
  };
  for (const auto& [event, exact, samplesOf, samples] : cases) {
    expectGood(event, exact, samplesOf, samples);
  }
  DACHIC("PROB SIM AOD", 2);
  for (const auto& [event, exact, samplesOf, samples] : cases) {
    if (std::string_view(samplesOf) == "PROB SIM AON") expectGood(event, exact, samplesOf, samples);
  }
}

// A Latin hypercube is a better sample: its mean scatters less than that of independent values.
TEST_F(ScatterOfSimulations, OfALatinHypercube) {
  for (const char* name : {"X", "Y", "Z"}) ASSERT_EQ(normal(name, 1, 1), 0);
  ASSERT_EQ(PICRFV("TRIPLE", "", "Product", 1, {"X", "Y", "Z"}), 0);
  DACHIC("CAL MET DIST", static_cast<int>(AnalysisMethod::LatinHypercube));
  const HiddenMessages quiet(1);
  double sum = 0, squares = 0;
  for (int i = 1; i <= rounds(); ++i) {
    chooseSeeds(i);
    ASSERT_EQ(PIRUN({.run = RunType::Distribution, .object = {ModelObject::Variable, "TRIPLE"}}), 0);
    const double error = valueOf(item::mean) - 1;
    sum += error;
    squares += error * error;
  }
  // Of the variance 7 of one value 3 belong to single variables, which the strata take away.
  const double n = rounds(), expected = std::sqrt(4.0 / 100), found = std::sqrt(squares / n);
  if (std::getenv("SHOW")) printf("LHS mean %.2f scatter %.3f\n", sum/n/(found/std::sqrt(n)), found/expected);
  EXPECT_LT(std::abs(sum / n), 4 * expected / std::sqrt(n));
  EXPECT_NEAR(found / expected, 1, 4 / std::sqrt(2.0 * n));
}

}  // namespace
}  // namespace korvelt
