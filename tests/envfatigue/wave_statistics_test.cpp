// Wave statistics as their dialogs change them.
#include "envfatigue/data/wave_statistics.h"

#include <gtest/gtest.h>

#include "base/call_registry.h"
#include "engine/engine_model.h"
#include "envfatigue/data/environment.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/dialogs/commands.h"
#include "ui/dialogs/dialog_values.h"

namespace korvelt {
namespace {

class WaveStatisticsDialogs : public EngineTest {
 protected:
  WaveStatisticsDialogs() : EngineTest(defineSeaTables) {
    EXPECT_EQ(EFDINI(), Status::Ok);
    EFAPI();
  }

  static Answer call(std::string_view routine, std::string_view action) {
    return CbCallByName(routine, action).value();
  }

  // Creates ("Cre") or changes ("Cha") a diagram of so many cells with equal probabilities.
  static Answer accept(std::string_view verb, std::string_view name, int cells,
                       std::string_view input = "Probability") {
    std::vector<float> heights;
    for (int i = 0; i < cells; ++i) heights.push_back(static_cast<float>(i + 1));
    XSCLRB();
    XSPTXT("Name", name);
    XSPTXT("Type", "Scatter Diagram");
    XSPTXT("Input", input);
    XSPRVC("ProHs", heights);
    XSPRVC("ProTz", heights);
    XSPRVC("Prob", std::vector<float>(cells, 1.0F / static_cast<float>(cells)));
    XSPRVC("OccHs", heights);
    XSPRVC("OccTz", heights);
    XSPIVC("Occur", std::vector<int>(cells, 2));
    return call("EFCCRE", std::string(verb) + "+WSt+Acc");
  }

  static Answer acceptTwoPeaks(std::string_view verb, std::string_view name, int cells,
                               float shape) {
    const std::vector<float> ones(cells, 1.0F);
    XSCLRB();
    XSPTXT("Name", name);
    XSPTXT("Type", "All Param Scatter");
    XSPTXT("InpSpc", "Probability");
    for (const char* column : {"PHss", "PTps", "PHsw", "PTpw", "PShw", "AProb"})
      XSPRVC(column, ones);
    XSPRVC("PShs", std::vector<float>(cells, shape));
    return call("EFCCRE", std::string(verb) + "+WSt+Acc");
  }

  static WaveStatisticsData read(std::string_view name) {
    WaveStatisticsData statistics;
    EXPECT_EQ(readWaveStatistics(name, statistics), Status::Ok);
    return statistics;
  }
};

// Changing B after A was looked at concerns B alone.
TEST_F(WaveStatisticsDialogs, ChangeOnlyWhatTheyName) {
  ASSERT_EQ(accept("Cre", "A", 4), Answer::Done);
  ASSERT_EQ(accept("Cre", "B", 3), Answer::Done);
  WaveStatisticsData b = read("B");
  b.cells[0].shape = "OWN";
  b.cells[0].spreading = "COS";
  ASSERT_EQ(writeWaveStatistics("B", b), Status::Ok);
  XSCLRB();
  XSPTXT("Name", "A");
  ASSERT_EQ(call("EFCCRE", "Cha+WSt+Nam+Upd"), Answer::Done);

  ASSERT_EQ(accept("Cha", "B", 3), Answer::Done);
  EXPECT_EQ(read("B").cells[0].shape, "OWN");
  EXPECT_EQ(read("B").cells[1].shape, "PDPM1");
  ASSERT_EQ(accept("Cha", "B", 5), Answer::Done);
  EXPECT_EQ(read("B").cells.size(), 5);
  EXPECT_EQ(read("B").cells[4].spreading, "COS");
  EXPECT_EQ(read("A").cells.size(), 4);
  EXPECT_EQ(accept("Cha", "NOBODY", 5), Answer::Refused);
  EXPECT_EQ(accept("Cre", "A", 5), Answer::Refused);
  EXPECT_EQ(waveStatisticsNames(), (std::vector<std::string>{"A", "B"}));
}

TEST_F(WaveStatisticsDialogs, TwoPeakSpectraBelongToOneDiagram) {
  ASSERT_EQ(acceptTwoPeaks("Cre", "A", 4, 3), Answer::Done);
  ASSERT_EQ(acceptTwoPeaks("Cre", "B", 4, 5), Answer::Done);
  ASSERT_EQ(acceptTwoPeaks("Cha", "A", 6, 7), Answer::Done);
  EXPECT_EQ(functionNames(functionType::ochiHubble).size(), 10);
  for (const SeaStateCell& cell : read("B").cells) {
    SeaFunction shape;
    ASSERT_EQ(EFTFUN(cell.shape, shape), Status::Ok);
    EXPECT_EQ(shape.parameters[1], 5);
  }
  const std::string first = read("A").cells[0].shape;
  ASSERT_EQ(acceptTwoPeaks("Cha", "A", 6, 8), Answer::Done);
  EXPECT_EQ(read("A").cells[0].shape, first);
  ASSERT_EQ(accept("Cha", "A", 2), Answer::Done);
  EXPECT_EQ(functionNames(functionType::ochiHubble).size(), 4);
}

TEST_F(WaveStatisticsDialogs, ShowCountsAsTheyWereGiven) {
  ASSERT_EQ(accept("Cre", "A", 4, "Occurence"), Answer::Done);
  EXPECT_EQ(read("A").cells[0].probability, 0.25);
  XSCLRB();
  XSPTXT("Name", "A");
  ASSERT_EQ(call("EFCCRE", "Cha+WSt+Nam+Upd"), Answer::Done);
  std::vector<int> counts;
  ASSERT_TRUE(XSGIVC("Occur", counts));
  EXPECT_EQ(counts, std::vector<int>(4, 2));
}

}  // namespace
}  // namespace korvelt
