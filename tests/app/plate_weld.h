// Welds of plates for tests against what truly becomes of them (crack_population.h): with Weibull
// distributed stress ranges, whose ln A is uncertain, as the ln C of the growth is.
#pragma once

#include "crack_model.h"
#include "crack_population.h"
#include "engine/objects/variables.h"

namespace korvelt {

inline constexpr double lifeStart = 2020, lifeEnds = 2050, podMedian = 3, podBeta = 1.2,
                        inverseB = 1.1, cyclesPerSecond = 0.16, aspectRatio = 0.3,
                        measuredCov = 0.1;

struct UncertainGrowth {
  double lnA = 0, lnADeviation = 0, lnC = 0, lnCDeviation = 0;
};

class PlateWelds : public CrackModel {
 protected:
  PlateWelds() : CrackModel({lifeStart, lifeEnds}) {
    EXPECT_EQ(PICRDV("POD", "", "POD-Distrib", "Med-Beta-Low", {podMedian, podBeta, 0.0}),
              Status::Ok);
  }

  static Record<fatiguePoints> create(const std::string& name, const GrowingWeld& weld,
                                      const UncertainGrowth& growth) {
    Record<fatiguePoints> point;
    EXPECT_EQ(FAPNEW({.name = name, .width = 1000, .thickness = weld.geometry.thickness}, point),
              Status::Ok);
    recordOf<stressRanges>(point).setType(StressRangeType::WeibullAB);
    recordOf<crackGrowthModels>(point).setType(CrackGrowthType::Paris1Dim);
    recordOf<geometryFunctions>(point).setType(GeometryFunctionType::PlateSurface1D);
    setCriticalDirection(recordOf<geometryFunctions>(point), CriticalDirection::Depth);
    set(stressRanges, point, {{"lnA", growth.lnA}, {"1dB", inverseB}, {"nu0", cyclesPerSecond}});
    set(crackGrowthModels, point, {{"ITime", 0}, {"m", 3}, {"lnC", growth.lnC}});
    set(geometryFunctions, point,
        {{"GFactor", 1},
         {"a0", weld.initialDepth},
         {"acrit", weld.criticalDepth},
         {"acRatio", aspectRatio},
         {"MSRatio", weld.geometry.membraneRatio}});
    const auto deviate = [&](const AppTable& table, std::string_view parameter, double deviation) {
      EXPECT_EQ(
          setSDVVAL(table.value(table.of(point), parameter), Uncertainty::Deviation, deviation),
          Status::Ok);
    };
    deviate(stressRanges, "lnA", growth.lnADeviation);
    deviate(crackGrowthModels, "lnC", growth.lnCDeviation);
    return point;
  }
};

}  // namespace korvelt
