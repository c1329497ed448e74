#include "engine/basis/run_history.h"

#include "engine/engine_model.h"

namespace korvelt {
namespace {

class History : public EngineTest {};

TEST_F(History, KeepsLinesInTheModel) {
  RunHistory history({.stored = true, .onScreen = true});
  history.WRHIST("  first  ");
  history.WRHIST();
  history.WRHIST(std::string(100, 'x'));
  EXPECT_EQ(historyLines(), (std::vector<std::string>{"  first", "", std::string(79, 'x')}));
  EXPECT_EQ(shown.size(), 3);
  clearHistory();
  EXPECT_TRUE(historyLines().empty());

  RunHistory().WRHIST("nobody asked");
  RunHistory().WRVECT(RunHistory::Layout::Short, "nobody asked", std::vector{1.0});
  EXPECT_TRUE(historyLines().empty());
}

TEST_F(History, ShowsVectorsAsTables) {
  RunHistory history({.stored = true});
  const std::vector values{1.5, -0.25, 1e-120, 4.0, 1000.0};
  const struct {
    RunHistory::Layout layout;
    std::vector<std::string> lines;
  } tables[] = {
      {RunHistory::Layout::Short,
       {"     I    VALUE        I    VALUE        I    VALUE        I    VALUE",
        "     1   1.500D+00     2  -2.500D-01     3   1.000-120     4   4.000D+00",
        "     5   1.000D+03"}},
      {RunHistory::Layout::Exact,
       {"     I          VALUE              I          VALUE",
        "     1   1.500000000000000D+00     2  -2.500000000000000D-01",
        "     3   1.000000000000000-120     4   4.000000000000000D+00",
        "     5   1.000000000000000D+03"}},
      {RunHistory::Layout::Decimal,
       {"     I    VALUE      I    VALUE      I    VALUE      I    VALUE",
        "     1    1.5000     2   -0.2500     3    0.0000     4    4.0000", "     5  1000.000"}},
  };
  for (const auto& each : tables) {
    clearHistory();
    history.WRVECT(each.layout, "VARIABLE:  X =", values);
    std::vector<std::string> expected{"VARIABLE:  X =", ""};
    expected.insert(expected.end(), each.lines.begin(), each.lines.end());
    EXPECT_EQ(historyLines(), expected);
  }
}

}  // namespace
}  // namespace korvelt
