#include "engine/basis/finding.h"

#include "engine/basis/analysis_settings.h"
#include "engine/basis/object_names.h"
#include "engine/engine_model.h"

namespace korvelt {
namespace {

class Finding : public EngineTest {
 protected:
  int variable(const std::string& name, std::string_view type, std::vector<int> values = {},
               int dimension = 1) {
    int record;
    EXPECT_EQ(DERECN(variableRecord, record), Status::Ok);
    put(record, variableRecord.name, name, variableRecord.key, CsUpper(name), variableRecord.type,
        type, variableRecord.dimension, dimension, variableRecord.start, noRecord,
        variableRecord.description, "about " + name);
    EXPECT_EQ(put(record, variableRecord.values, values), Status::Ok);
    return record;
  }
  int value(int object) {
    int record;
    EXPECT_EQ(DERECN(valueRecord, record), Status::Ok);
    put(record, valueRecord.object, object);
    return record;
  }
};

TEST_F(Finding, ByNameWithoutRegardToCase) {
  const int load = variable("WaveLoadFact", variableType::distribution);
  EXPECT_EQ(PDFIRE(ModelObject::Variable, "waveloadfact"), load);
  EXPECT_EQ(PDFIRE(ModelObject::Variable, "WaveLoadFactor"), load);  // longer names are cut
  for (const char* name : {"Wave*", "WaveLoadFac&", "*", "WaveLoad"})
    EXPECT_EQ(PDFIRE(ModelObject::Variable, name), noRecord) << name;
  EXPECT_EQ(PDFIRE(ModelObject::Event, "WaveLoadFact"), noRecord);
  EXPECT_EQ(PDGENA(load), "WaveLoadFact");
  EXPECT_EQ(PDGENA(noRecord), "");
  EXPECT_EQ(PIGEDE(ModelObject::Variable, "WAVELOADFACT"), "about WaveLoadFact");
  EXPECT_EQ(PIGETY(ModelObject::Variable, "WAVELOADFACT"), "DISTRIBUTION");
  EXPECT_EQ(PIGETY(ModelObject::Variable, "nothing"), "");
}

TEST_F(Finding, ByWhatAnObjectIs) {
  EXPECT_FALSE(PIEXOB(ModelObject::Variable));
  const int constant = variable("C", variableType::constant, {value(noRecord)});
  const int fixed = variable("X", variableType::distribution, {value(noRecord), value(constant)});
  EXPECT_TRUE(PIEXOB(Existing::Univariate));
  EXPECT_FALSE(PIEXOB(Existing::TwoUnivariates));
  const int dependent = variable("Y", variableType::spline, {value(fixed)});
  const int undefined = variable("Z", variableType::distribution, {noRecord});
  const int pair = variable("P", variableType::distribution, {value(noRecord)}, 2);
  for (const int each : {constant, dependent, undefined, pair, noRecord})
    EXPECT_FALSE(PIISUV(each)) << PDGENA(each);
  EXPECT_TRUE(PIISUV(fixed));
  EXPECT_TRUE(PIEXOB(Existing::TwoOneDimensional));
  EXPECT_FALSE(PIEXOB(Existing::FittedUnivariate));
  EXPECT_FALSE(PIEXOB(Existing::VariableStart));
  EXPECT_EQ(PIGENO(ModelObject::Variable), 5);
  EXPECT_EQ(univariates(), 1);
  EXPECT_EQ(distributions(), 3);
}

TEST_F(Finding, ADefaultLeavesTheSettingAlone) {
  set(analysisSettings.result, "Mine");
  EXPECT_EQ(PIGEDT(analysisSettings.result), "LastAnalysis");
  EXPECT_EQ(get(analysisSettings.result), "Mine");
}

TEST_F(Finding, CoordinatesAndParametersByTheirNames) {
  const int x = variable("X", variableType::distribution),
            c = variable("C", variableType::constant);
  const struct {
    NamedPart part;
    NameMark mark;
    const char* name;
    PartOfVariable of;
  } names[] = {
      {NamedPart::Coordinate, NameMark::OneDimensional, "X", {x, -1}},
      {NamedPart::Parameter, NameMark::None, "X-Mean", {x, 1}},  // a variable gives it
      {NamedPart::Parameter, NameMark::Numerical, "X-StD", {x, 2}},
      {NamedPart::Coordinate, NameMark::None, "C", {c, -1}},
      {NamedPart::Parameter, NameMark::Numerical, "C", {c, 1}},
  };
  for (const auto& each : names)
    ASSERT_EQ(PDCRCN(each.part, each.mark, each.name, each.of), Status::Ok);
  EXPECT_EQ(PDCRCN(NamedPart::Parameter, NameMark::Numerical, "again", {x, 2}), Status::Failed);

  const struct {
    NameFor purpose;
    const char* name;
    bool isFound;
    int variable, number;
  } questions[] = {
      {NameFor::Coordinate, "x", true, x, -1},   {NameFor::Coordinate, "X-Mean", false, 0, 0},
      {NameFor::Coordinate, "C", true, c, -1},   {NameFor::Parameter, "x-mean", true, x, 1},
      {NameFor::Parameter, "X-StD", true, x, 2}, {NameFor::Study, "X-StD", true, x, 2},
      {NameFor::Study, "X-Mean", false, 0, 0},   {NameFor::Parameter, "X-*", false, 0, 0},
  };
  for (const auto& each : questions) {
    PartOfVariable found{0, 0};
    EXPECT_EQ(PDGECN(each.purpose, each.name, found), each.isFound) << each.name;
    EXPECT_EQ(found.variable, each.variable) << each.name;
    EXPECT_EQ(found.number, each.number) << each.name;
  }
  PDDECN(NamedPart::Parameter, {x, 2});
  PartOfVariable found;
  EXPECT_FALSE(PDGECN(NameFor::Parameter, "X-StD", found));
}

TEST_F(Finding, ProtectionHoldsWhileItIsOn) {
  const int x = variable("X", variableType::distribution);
  EXPECT_FALSE(isProtected(x));
  PDCRWP(x);
  PDCRWP(x);
  EXPECT_EQ(DSNREC(protectionRecord), 1);
  EXPECT_TRUE(isProtected(x));
  switchProtection(false);
  EXPECT_FALSE(isProtected(x));
  switchProtection(true);
  EXPECT_TRUE(isProtected(x));
  PDDEWP(x);
  EXPECT_FALSE(isProtected(x));
}

}  // namespace
}  // namespace korvelt
