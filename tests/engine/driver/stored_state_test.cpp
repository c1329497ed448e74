#include "engine/driver/stored_state.h"

#include <limits>

#include "base/function_ref.h"
#include "base/messages.h"
#include "engine/evaluation/analysis.h"
#include "engine/model/model_fixture.h"
#include "engine/simulation/time_series.h"
#include "engine/system/passages.h"

namespace korvelt {
namespace {

class StoredModels : public ModelTest {
 protected:
  void SetUp() override {
    ModelTest::SetUp();
    ASSERT_EQ(normal("R", 200, 20), Status::Ok);
    ASSERT_EQ(normal("S", 120, 25), Status::Ok);
    ASSERT_EQ(PIASCO({"R", "S"}, CorrelationOf::Values, 0.5), Status::Ok) << shown.text();
    ASSERT_EQ(create("F", {{"A", ""}, {"B", ""}}, "A - 1.5*Sqrt(B**2)"), Status::Ok);
    ASSERT_EQ(PICRFV("G", "", "F", 1, {"R", "S"}), Status::Ok);
    ASSERT_EQ(PICRSE("E1", "", "G", "<", 0), Status::Ok);
    ASSERT_EQ(PICRSE("E2", "", "S", ">", 150), Status::Ok);
    ASSERT_EQ(PICRCE(EventType::Union, "E", "", {"E1", "E2"}), Status::Ok);
  }

  // Every analysis that a state with one wrong number still gives.
  static void useDamaged(const StoredState& state, FunctionRef<void(Analysis&)> use) {
    AnalysisModel back;
    int refused = 0;
    for (std::size_t i = 0; i < state.integers.size(); ++i) {
      for (const int wrong : {-1, 0, 3, 1000, std::numeric_limits<int>::max()}) {
        StoredState damaged = state;
        damaged.integers[i] = wrong;
        if (!readState(damaged, back)) {
          ++refused;
          continue;
        }
        Analysis analysis(back, standardOptions());
        if (analysis.system().initialise() == Status::Ok) use(analysis);
      }
    }
    EXPECT_GT(refused, 0);
  }
};

TEST_F(StoredModels, AreWhatTheyWere) {
  const StoredState state = stateOf(read("E"));
  AnalysisModel back;
  ASSERT_TRUE(readState(state, back));
  EXPECT_EQ(stateOf(back), state);
}

// Whatever a damaged file says: it is refused, or it is a model that can be evaluated.
TEST_F(StoredModels, ThatAreDamagedDoNoHarm) {
  const StoredState state = stateOf(read("E"));
  const HiddenMessages quiet(Hidden::All);
  AnalysisModel back;
  useDamaged(state, [](Analysis& analysis) {
    Evaluator& system = analysis.system();
    const std::vector<double> origin(system.point().v.size());
    if (system.evaluate(origin, Report::Off) == Status::Ok) system.limitState(0);
  });
  for (const std::size_t length : {std::size_t{0}, state.integers.size() / 2}) {
    StoredState cut = state;
    cut.integers.resize(length);
    EXPECT_FALSE(readState(cut, back));
  }
}

TEST_F(StoredModels, OfDamagedProcessesDoNoHarm) {
  ASSERT_EQ(PIASPR("S", true), Status::Ok);
  ASSERT_EQ(removeCorrelations({"R"}), Status::Ok);
  ASSERT_EQ(PIASSU("R", 1, "G"), Status::Ok);
  ASSERT_EQ(PIASTV("", ProcessTime::DiscreteStart, 0), Status::Ok);
  ASSERT_EQ(PIASTV("", ProcessTime::DiscreteDuration, 3), Status::Ok);
  ASSERT_EQ(PIASTV("", ProcessTime::DiscreteStep, 1), Status::Ok);
  const StoredState state = stateOf(read("G", RunType::ProcessDistribution));
  const HiddenMessages quiet(Hidden::All);
  useDamaged(state, [](Analysis& analysis) {
    if (!analysis.model.process.discrete) return;  // no run goes on with it
    TimeSeries series(analysis);
    std::vector<double> times(series.points()), values(series.points() * series.coordinates());
    (void)series.DPTSIM(analysis.random, times, values);
  });
}

TEST_F(StoredModels, OfDamagedCrossingsDoNoHarm) {
  ASSERT_EQ(normal("Speed", 0, 1), Status::Ok);
  ASSERT_EQ(PIASTD("S", "Speed"), Status::Ok);
  ASSERT_EQ(PICRTV("Time", ""), Status::Ok);
  ASSERT_EQ(PIASTV("Time", ProcessTime::ContinuousStart, 0), Status::Ok);
  ASSERT_EQ(PIASTV("Time", ProcessTime::ContinuousDuration, 20), Status::Ok);
  ASSERT_EQ(PICRFV("Sum", "", "Sum", 1, {"S", "Time"}), Status::Ok);
  ASSERT_EQ(PICRSE("High", "", "Sum", ">", 250), Status::Ok);
  const StoredState state = stateOf(read("High", RunType::CrossingRate));
  const HiddenMessages quiet(Hidden::All);
  useDamaged(state, [](Analysis& analysis) {
    if (!analysis.model.process.continuous || analysis.model.nested()) return;
    std::optional<SystemResult> last;
    CrossingRate crossings;
    (void)CRRENT(analysis, {.stores = false, .prints = false}, last, crossings);
  });
}

// Importance factors need a variable behind each coordinate, and groups that can exist.
TEST_F(StoredModels, WithImpossibleImportanceGroupsAreRefused) {
  const AnalysisModel good = read("E");
  ASSERT_EQ(good.importanceGroups.size(), 2U);
  AnalysisModel back, wrongGroup = good, noOwner = good;
  wrongGroup.importanceGroups[0] = 1000;
  EXPECT_FALSE(readState(stateOf(wrongGroup), back));
  for (ModelVariable& variable : noOwner.variables)
    if (variable.v == 1) variable.v = 0;
  EXPECT_FALSE(readState(stateOf(noOwner), back));
}

}  // namespace
}  // namespace korvelt
