#include "engine/system/system_report.h"

#include <cmath>

#include "base/messages.h"
#include "engine/engine_model.h"
#include "engine/hand_written_model.h"

namespace korvelt {
namespace {

using Role = CutSets::Role;

// X > 2, Y > 1 and 0.6 X + 0.8 Y = 1
class SystemReport : public EngineTest {
 protected:
  SystemReport() {
    x = written.distributed("X", family::normal, sequence::meanDeviation, {0, 1});
    y = written.distributed("Y", family::normal, sequence::meanDeviation, {0, 1});
    written.event(x, EventRelation::Greater, 2);
    written.event(y, EventRelation::Greater, 1);
    written.event(written.computed("M", "Linear-Comb", {0.6, of(x), 0.8, of(y)}),
                  EventRelation::Equal, 1);
    written.finish();
    written.model.sensitivities = {{{x, 0}, {}}, {{y, 0}, {}}};
  }

  void run(std::vector<std::vector<CutSets::Member>> sets) {
    AnalysisModel model = written.model;
    model.analysed = {};
    for (const auto& members : sets)
      model.analysed.sets.push_back({members, model.subproblems[0].order});
    AnalysisOptions options = standardOptions();
    options.plain.sqpal.accuracy = 1e-8;
    Analysis analysis(std::move(model), options);
    ASSERT_EQ(analysis.system().initialise(), Status::Ok);
    ASSERT_EQ(analysis.result.open(), Status::Ok);
    SystemResult result;
    shown.clear();
    ASSERT_EQ(FSGO(analysis, analysis.model.analysed, {.sensitivities = true, .importance = true},
                   nullptr, result),
              Status::Ok);
    ASSERT_EQ(analysis.result.part({}).finish(), Status::Ok);
    ASSERT_EQ(analysis.result.finish(namedOptions(analysis.options), {}), Status::Ok);
  }
  static StoredPart part(PartType type, int first = 1, int second = 0) {
    return StoredResult("LastAnalysis").part({.type = type, .first = first, .second = second});
  }
  static void expectNear(const std::vector<double>& values, const std::vector<double>& expected) {
    ASSERT_EQ(values.size(), expected.size());
    for (std::size_t i = 0; i < values.size(); ++i)
      EXPECT_NEAR(values[i], expected[i], 1e-4 * std::max(1.0, std::abs(expected[i])));
  }

  HandWrittenModel written;
  int x = 0, y = 0;
};

TEST_F(SystemReport, UnionsStoreTheirBoundsAndCutSets) {
  run({{{0}}, {{1}}});
  EXPECT_NE(shown.text().find("Lower bound on Reliability index:       0.9238\n"),
            std::string::npos)
      << shown.text();
  const double p = 0.0227501319, q = 0.1586552539, both = p + q - p * q;
  const StoredPart all = part(PartType::Union);
  EXPECT_NEAR(all.value(item::probabilityLower).value(), both, 1e-5);
  EXPECT_NEAR(all.value(item::probabilityUpper).value(), both, 1e-5);
  EXPECT_EQ(all.value(item::type), 1);
  EXPECT_EQ(all.values(item::cutSetNumbers), (std::vector{1, 2}));
  expectNear(all.values(item::cutSetCorrelations), {p, p * q, q});

  const StoredPart first = part(PartType::CutSet);
  EXPECT_NEAR(first.value(item::betaForm).value(), 2, 1e-4);
  EXPECT_NEAR(first.value(item::probabilityForm).value(), p, 1e-6);
  EXPECT_FALSE(first.has(item::betaSorm));
  expectNear(first.values(item::sensitivityBeta), {-1, 0});
  expectNear(first.values(item::sensitivityProbability), {0.0539909665, 0});
  expectNear(first.values(item::sensitivityLogProbability), {0.0539909665 / p / std::log(10), 0});
  expectNear(first.values(item::importance), {100, 0});
  EXPECT_EQ(first.values(item::eventNumbers), std::vector{1});

  const StoredPart point = part(PartType::CutSet, 2, 1);
  EXPECT_EQ(point.values(item::eventNumbers), std::vector{2});
  EXPECT_EQ(point.values(item::variableNumbers), std::vector{y + 1});
  expectNear(point.values(item::pointX), {1});
  expectNear(point.values(item::pointV), {0, 1});
}

TEST_F(SystemReport, MeasurementsStoreDensities) {
  run({{{2, Role::Equality}}});
  EXPECT_NE(shown.text().find("FORM  Derivative of Probability:  2.41971E-01\n"), std::string::npos)
      << shown.text();
  const StoredPart only = part(PartType::CutSet);
  EXPECT_NEAR(only.value(item::densityForm).value(), 0.241970725, 1e-6);
  EXPECT_FALSE(only.has(item::betaForm));
  expectNear(only.values(item::sensitivityDensity), {0.6 * 0.241970725, 0.8 * 0.241970725});
  expectNear(only.values(item::importance), {36, 64});
}

// R and S have the correlation 0.6, and the event R > 2 has its design point at S = 1.2.
TEST_F(SystemReport, PointsShowCorrelatedVariablesByTheirOwnFractiles) {
  written = {};
  x = written.distributed("R", family::normal, sequence::meanDeviation, {0, 1});
  y = written.distributed("S", family::normal, sequence::meanDeviation, {0, 2});
  written.group({x, y}, {0.6}, true);
  written.event(x, EventRelation::Greater, 2);
  written.finish();
  run({{{0}}});
  const StoredPart point = part(PartType::CutSet, 1, 1);
  EXPECT_EQ(point.values(item::variableNumbers), (std::vector{x + 1, y + 1}));
  expectNear(point.values(item::pointX), {2, 2.4});
  expectNear(point.values(item::pointV), {2, 1.2});
}

TEST_F(SystemReport, LongListsOfEventsGoOnBelowTheFirstName) {
  AnalysisModel model = written.model;
  CutSets::CutSet set;
  for (int i = 0; i < 20; ++i) {
    set.members.push_back({i});
    model.subproblems[0].events.resize(20);
    model.subproblems[0].events[std::size_t(i)].name = "EVENT-" + std::to_string(100 + i);
  }
  EVDESC(model, {}, set);
  EXPECT_EQ(MSGGET(), "Intersection of:  EVENT-100  EVENT-101  EVENT-102  EVENT-103  EVENT-104");
  EXPECT_EQ(MSGGET(), "                  EVENT-105  EVENT-106  EVENT-107  EVENT-108  EVENT-109");
}

}  // namespace
}  // namespace korvelt
