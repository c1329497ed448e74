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
  void expectGood(std::string_view event, double exact, const char* samplesOf, int samples,
                  AnalysisMethod method) {
    const int rounds = std::getenv("KORVELT_LONG_TESTS") ? 400 : 40;
    choose(method, samplesOf, samples);
    DACHIC("CAL SEEDS OP", 2);  // specified
    const HiddenMessages quiet(1);
    double sum = 0, squares = 0, variance = 0;
    for (int i = 1; i <= rounds; ++i) {
      DACHIC("CAL SEED 1", 1234567 * i);
      DACHIC("CAL SEED 2", 7654321 + 1000003 * i);
      DACHIC("CAL SEED 3", 1357911 + 2 * i);
      ASSERT_EQ(run(event), 0) << shown.text();
      const double error = probability() - exact;
      sum += error;
      squares += error * error;
      variance += deviation() * deviation();
    }
    const double stated = std::sqrt(variance / rounds), found = std::sqrt(squares / rounds);
    EXPECT_LT(std::abs(sum / rounds), 4 * stated / std::sqrt(rounds)) << event << samplesOf;
    EXPECT_NEAR(found / stated, 1, 4 / std::sqrt(2.0 * rounds)) << event << samplesOf;
  }
};

TEST_F(ScatterOfSimulations, IsAsStated) {
  for (const char* name : {"X", "Y"}) ASSERT_EQ(normal(name, 0, 1), 0);
  ASSERT_EQ(PICRSE("HIGHX", "", "X", ">", 1.5), 0);
  ASSERT_EQ(PICRSE("HIGHY", "", "Y", ">", 1), 0);
  ASSERT_EQ(PICRCE(EventType::Union, "ANY", "", {"HIGHX", "HIGHY"}), 0);
  ASSERT_EQ(PICRCE(EventType::Intersection, "BOTH", "", {"HIGHX", "HIGHY"}), 0);
  const double x = 0.0668072013, y = 0.1586552539;
  const struct {
    const char* event;
    double exact;
  } cases[] = {{"HIGHX", x}, {"ANY", x + y - x * y}, {"BOTH", x * y}};
  for (const auto& [event, exact] : cases) {
    expectGood(event, exact, "PROB SIM MCA", 1000, AnalysisMethod::MonteCarlo);
    const std::string_view name = event;
    if (name != "HIGHX") {  // along one axis that is exact
      expectGood(event, exact, "PROB SIM DIN", 100, AnalysisMethod::DirectionalSimulation);
    }
    if (name != "ANY") {
      expectGood(event, exact, "PROB SIM DPSN", 500, AnalysisMethod::DesignPointSimulation);
    }
  }
}

}  // namespace
}  // namespace korvelt
