// The crack growth functions as the engine calls them, and the variables of a fatigue point on
// them.
#include <gtest/gtest.h>

#include "app/analyses/point_model.h"
#include "app/limitstates/library.h"
#include "app/model.h"
#include "app/parameters/engine_objects.h"
#include "app/parameters/service_life.h"
#include "app/parameters/values.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/stress_ranges.h"
#include "base/messages.h"
#include "engine/driver/run.h"
#include "engine/objects/assignments.h"
#include "engine/objects/variables.h"
#include "engine/results/queries.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

class CrackFunctions : public testing::Test {
 protected:
  CrackFunctions() { fileFunctionLibrary(); }

  static const LibraryFunction& find(std::string_view name) {
    for (const LibraryFunction& each : FUNCLB().at(0).functions)
      if (each.name == name) return each;
    throw std::invalid_argument("no such function");
  }

  ShownMessages shown;
};

struct Setting {
  std::string_view option;
  int value;
};
FunctionOptions with(std::initializer_list<Setting> settings) {
  FunctionOptions options;
  for (const FunctionOptionRule& rule : inputsOf(libraryName::crackLife).options) {
    options.push_back(rule.standard);
    for (const auto& [option, value] : settings)
      if (option == rule.name) options.back().integer = value;
  }
  return options;
}
constexpr int off = 2, polynomial = 6, paris2D = 2, surface2D = 4;

TEST_F(CrackFunctions, GiveTheLife) {
  const struct {
    FunctionOptions options;
    std::vector<double> arguments;
    double life, tolerance;
  } cases[] = {// Y = 1: 2 (1 - 10^-0.5) / pi^1.5 = C S^3 N.
               {with({{"CGThreshold", off}, {"Geom-Func", polynomial}}),
                {20, 1000, 3, 0, -30, 1, 1, 10, 1, 1, 0, 0, 0, 0, 0, 0, 0, 20, 0.1},
                104.029021,
                1e-7},
               {with({{"CGThreshold", off}, {"CGModel", paris2D}, {"Geom-Func", surface2D}}),
                {25, 1000, 3, 0, -29, 1, 1, 1, 20, 490, 0.2, 1, 50, 0.1},
                4.0132181,
                1e-5}};
  for (const auto& [options, arguments, life, tolerance] : cases) {
    const auto function = find(libraryName::crackLife).bind(options);
    double value = 0;
    ASSERT_EQ(function->value(arguments, CallReason::FirstCall, {&value, 1}), Status::Ok)
        << function->failure().text;
    EXPECT_NEAR(value / life, 1, tolerance);
  }
}

TEST_F(CrackFunctions, HaveTheArgumentsOfTheirOptions) {
  const auto names = [](std::initializer_list<Setting> settings) {
    std::string all;
    for (const InputArgument& each : inputsOf(libraryName::crackLife, with(settings)).arguments)
      if (each.group == 3) all += (all.empty() ? "" : " ") + each.name;
    return all;
  };
  constexpr int depth = 2, length = 3, center = 1, none = 1;
  EXPECT_EQ(names({{"Geom-Func", center}, {"Crack-Dir", none}}), "Geom-Factor a0 acrit MSRatio");
  EXPECT_EQ(names({{"Crack-Dir", length}}), "Geom-Factor c0 ccrit acRatio MSRatio");
  EXPECT_EQ(names({{"CGModel", paris2D}, {"Geom-Func", surface2D}}),
            "Geom-Factor a0 acrit ccrit acRatio MSRatio");
  EXPECT_EQ(names({{"Crack-Dir", length}, {"Inspect-Dir", depth}}),
            "Geom-Factor c0 afinal acRatio MSRatio");
  EXPECT_EQ(names({{"Inspect-Dir", length}}), "Geom-Factor a0 2cfinal acRatio MSRatio");
}

TEST_F(CrackFunctions, ConvertLnC) {
  const auto function = find("lnC-UnitConv").bind({});
  double value = 0;
  const std::vector<double> arguments{-30, 3, 1000};
  ASSERT_EQ(function->value(arguments, CallReason::Usual, {&value, 1}), Status::Ok);
  EXPECT_NEAR(value, -30 - 5.5 * std::log(1000), 1e-12);
}

void set(const AppTable& table, int record,
         std::initializer_list<std::pair<std::string_view, double>> numbers) {
  for (const auto& [parameter, number] : numbers) {
    ASSERT_EQ(table.setValue(record, parameter, number), Status::Ok);
    ASSERT_EQ(setSDVVAL(table.value(record, parameter), Uncertainty::None), Status::Ok);
  }
}

TEST_F(CrackFunctions, DescribeAFatiguePoint) {
  const TemporaryFolder folder;
  ASSERT_EQ(KRVOPN("", "crack", ModelStatus::IsNew), Status::Ok);
  Record<fatiguePoints> point;
  ASSERT_EQ(FAPNEW({.name = "ABCDEFGH", .width = 1000, .thickness = 25}, point), Status::Ok);
  EXPECT_EQ(FAPPRB(PointAnalysis::CgFailure, weldAt(point)), Status::Failed);
  MSGUST(BoxFor::All);
  EXPECT_NE(shown.text().find("No Crack growth model assigned to ABCDEFGH"), std::string::npos);

  const auto law = recordOf<crackGrowthModels>(point);
  const auto geometry = recordOf<geometryFunctions>(point);
  const auto stress = recordOf<stressRanges>(point);
  law.setType(CrackGrowthType::Paris1Dim);
  set(crackGrowthModels, law, {{"m", 3}, {"ITime", 0}, {"lnC", -29.75}});
  geometry.setType(GeometryFunctionType::PlateSurface1D);
  setCriticalDirection(geometry, CriticalDirection::Depth);
  set(geometryFunctions, geometry,
      {{"GFactor", 1}, {"a0", 1}, {"acrit", 20}, {"acRatio", 0.2}, {"MSRatio", 1}});
  stress.setType(StressRangeType::Constant);
  set(stressRanges, stress, {{"SRange", 20}, {"nu0", 0.1}});

  EXPECT_EQ(FAPPRB(PointAnalysis::CgFailure, weldAt(point)), Status::Ok);
  MSGUST(BoxFor::All);
  FunctionOfVariable function;
  ASSERT_EQ(PIGEFV("ABCDEFGH-CGF", function), Status::Ok);
  EXPECT_EQ(function.function, "KRV-CGFail");
  EXPECT_EQ(function.arguments, 14);
  EXPECT_EQ(checkAtMedians(PointAnalysis::CgFailure, weldAt(point)), Status::Ok);

  geometry.setType(GeometryFunctionType::PlateSurface2D);
  EXPECT_EQ(FAPPRB(PointAnalysis::CgLife, weldAt(point)), Status::Failed);
  MSGUST(BoxFor::All);
  EXPECT_NE(shown.text().find("Plate Surface 2D of ABCDEFGH"), std::string::npos);
}

// A crack of 1 mm reaches 20 mm at t = 58.02 years when ln C has its mean; beta is ln(58.02/t) over
// the deviation of ln C.
TEST_F(CrackFunctions, GiveTheFailureProbability) {
  const TemporaryFolder folder;
  ASSERT_EQ(KRVOPN("", "crack", ModelStatus::IsNew), Status::Ok);
  ASSERT_EQ(setCMNLIF({0, 25}), Status::Ok);
  Record<fatiguePoints> point;
  ASSERT_EQ(FAPNEW({.name = "F1", .width = 1000, .thickness = 25}, point), Status::Ok);
  const auto law = recordOf<crackGrowthModels>(point);
  const auto geometry = recordOf<geometryFunctions>(point);
  const auto stress = recordOf<stressRanges>(point);
  law.setType(CrackGrowthType::Paris1Dim);
  set(crackGrowthModels, law, {{"m", 3}, {"ITime", 0}, {"lnC", -29.75}});
  ASSERT_EQ(setSDVVAL(law.value("lnC"), Uncertainty::Deviation, 0.5), Status::Ok);
  geometry.setType(GeometryFunctionType::Polynomial);
  setCriticalDirection(geometry, CriticalDirection::Depth);
  set(geometryFunctions, geometry,
      {{"GFactor", 1}, {"a0", 1}, {"acrit", 20}, {"acRatio", 1}, {"MSRatio", 1}, {"c1Pol", 1}});
  for (const char* other : {"c2Pol", "c3Pol", "c4Pol", "c5Pol", "c6Pol", "c7Pol", "c8Pol"})
    set(geometryFunctions, geometry, {{other, 0}});
  stress.setType(StressRangeType::Constant);
  set(stressRanges, stress, {{"SRange", 20}, {"nu0", 5e6 / 31'536'000}});
  ASSERT_EQ(FAPPRB(PointAnalysis::CgFailure, weldAt(point)), Status::Ok);

  const std::vector<double> times{10, 20, 25};
  Indices indices;
  ASSERT_EQ(findIndices({.object = {ModelObject::Event, "F1-CGFail"},
                         .studies = {{.variable = "LifeEnd", .values = times}}},
                        indices),
            Status::Ok);
  ASSERT_EQ(indices.size(), times.size());
  for (std::size_t i = 0; i < times.size(); ++i)
    EXPECT_NEAR(indices[i].value_or(0), std::log(58.02134 / times[i]) / 0.5, 1e-4);
}

}  // namespace
}  // namespace korvelt
