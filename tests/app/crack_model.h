// For tests of crack growth: a model in which the geometry function is 1 everywhere, so that the
// time until a crack has some depth is known in closed form. All is certain but ln C.
#pragma once

#include <gtest/gtest.h>

#include "app/limitstates/library.h"
#include "app/model.h"
#include "app/parameters/service_life.h"
#include "app/parameters/values.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/stress_ranges.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"

namespace korvelt {

class CrackModel : public testing::Test {
 protected:
  explicit CrackModel(const ServiceLife& life) {
    fileFunctionLibrary();
    EXPECT_EQ(KRVOPN("", "points", ModelStatus::IsNew), Status::Ok);
    EXPECT_EQ(setCMNLIF(life), Status::Ok);
  }

  static void set(const AppTable& table, OwnerRecord owner,
                  std::initializer_list<std::pair<std::string_view, double>> numbers) {
    for (const auto& [parameter, number] : numbers)
      EXPECT_EQ(table.setValue(table.of(owner), parameter, number), Status::Ok);
  }

  static Record<fatiguePoints> createPoint(const std::string& name, double thickness) {
    Record<fatiguePoints> point;
    EXPECT_EQ(FAPNEW({.name = name, .width = 1000, .thickness = thickness}, point), Status::Ok);
    recordOf<stressRanges>(point).setType(StressRangeType::Constant);
    recordOf<crackGrowthModels>(point).setType(CrackGrowthType::Paris1Dim);
    set(crackGrowthModels, point, {{"ITime", 0}, {"m", 3}});
    recordOf<geometryFunctions>(point).setType(GeometryFunctionType::Polynomial);
    setCriticalDirection(recordOf<geometryFunctions>(point), CriticalDirection::Depth);
    set(geometryFunctions, point, {{"GFactor", 1}, {"a0", 1}, {"acRatio", 1}, {"c1Pol", 1}});
    for (const char* none : {"c2Pol", "c3Pol", "c4Pol", "c5Pol", "c6Pol", "c7Pol", "c8Pol"})
      set(geometryFunctions, point, {{none, 0}});
    for (const char* known : {"a0", "acRatio"}) {
      const int value = recordOf<geometryFunctions>(point).value(known);
      EXPECT_EQ(setSDVVAL(value, Uncertainty::None), Status::Ok);
    }
    return point;
  }

  TemporaryFolder folder;
  ShownMessages shown;
};

}  // namespace korvelt
