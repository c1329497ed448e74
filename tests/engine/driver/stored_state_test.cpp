#include "engine/driver/stored_state.h"

#include <limits>

#include "base/messages.h"
#include "engine/evaluation/analysis.h"
#include "engine/model/model_fixture.h"

namespace korvelt {
namespace {

class StoredModels : public ModelTest {
 protected:
  void SetUp() override {
    ModelTest::SetUp();
    ASSERT_EQ(normal("R", 200, 20), 0);
    ASSERT_EQ(normal("S", 120, 25), 0);
    ASSERT_EQ(PIASCO({"R", "S"}, CorrelationOf::Values, 0.5), 0) << shown.text();
    ASSERT_EQ(create("F", {{"A", ""}, {"B", ""}}, "A - 1.5*Sqrt(B**2)"), 0);
    ASSERT_EQ(PICRFV("G", "", "F", 1, {"R", "S"}), 0);
    ASSERT_EQ(PICRSE("E1", "", "G", "<", 0), 0);
    ASSERT_EQ(PICRSE("E2", "", "S", ">", 150), 0);
    ASSERT_EQ(PICRCE(EventType::Union, "E", "", {"E1", "E2"}), 0);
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
  const HiddenMessages quiet(5);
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
      Evaluator& system = analysis.system();
      if (system.initialise() != Status::Ok) continue;
      const std::vector<double> origin(system.point().v.size());
      if (system.evaluate(origin, Report::Off) == Status::Ok) system.limitState(0);
    }
  }
  EXPECT_GT(refused, 0);
  for (const std::size_t length : {std::size_t{0}, state.integers.size() / 2}) {
    StoredState cut = state;
    cut.integers.resize(length);
    EXPECT_FALSE(readState(cut, back));
  }
}

// Importance factors need a variable behind each coordinate, and groups that can exist.
TEST_F(StoredModels, WithImpossibleImportanceGroupsAreRefused) {
  const AnalysisModel good = read("E");
  ASSERT_EQ(good.importanceGroups.size(), 2U);
  AnalysisModel back, wrongGroup = good, noOwner = good;
  wrongGroup.importanceGroups[0] = 1000;
  EXPECT_FALSE(readState(stateOf(wrongGroup), back));
  for (ModelVariable& variable : noOwner.variables) {
    if (variable.v == 1) variable.v = 0;
  }
  EXPECT_FALSE(readState(stateOf(noOwner), back));
}

}  // namespace
}  // namespace korvelt
