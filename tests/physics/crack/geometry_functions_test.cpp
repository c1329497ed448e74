#include "physics/crack/geometry_functions.h"

#include <gtest/gtest.h>

#include "base/messages.h"

using namespace korvelt;

namespace {

constexpr double accuracy = 1e-8;

// The value for tension and the one for bending.
void expectValues(CrackGeometry geometry, double size, double aspectRatio, double tension,
                  double bending) {
  double y = 0;
  geometry.membraneRatio = 1;
  ASSERT_EQ(geometryValue(geometry, size, aspectRatio, y), Status::Ok);
  EXPECT_NEAR(y, tension, accuracy * tension);
  geometry.membraneRatio = 0;
  ASSERT_EQ(geometryValue(geometry, size, aspectRatio, y), Status::Ok);
  EXPECT_NEAR(y, bending, accuracy * tension);
}

std::string refusal(const CrackGeometry& geometry, double size, double aspectRatio) {
  double y = 0;
  EXPECT_EQ(geometryValue(geometry, size, aspectRatio, y), Status::Failed);
  const std::string reason = MSGGET().value_or("");
  MSGCLR();
  return reason;
}

}  // namespace

TEST(GeometryFunctions, SurfaceCracksInPlates) {
  struct Row {
    double a, c, thickness, width;
    double deepest, deepestBending, surface, surfaceBending;
  };
  for (const Row& row : {
           Row{5, 10, 20, 1000, 0.932578517, 0.639506180, 0.739800941, 0.666745598},
           Row{2, 20, 20, 1000, 1.127086895, 0.992491794, 0.393305245, 0.379500231},
           // Deeper than long.
           Row{6, 4, 20, 200, 0.519649280, 0.275180231, 0.713446764, 0.638500716},
           Row{15, 12, 20, 100, 0.618508636, -0.060220708, 0.869578449, 0.583041344},
       }) {
    CrackGeometry geometry{.thickness = row.thickness, .width = row.width};
    expectValues(geometry, row.a, row.a / row.c, row.deepest, row.deepestBending);
    geometry.direction = CrackDirection::Length;
    expectValues(geometry, row.c, row.a / row.c, row.surface, row.surfaceBending);
  }
}

TEST(GeometryFunctions, OtherCracks) {
  CrackGeometry geometry{.function = GeometryFunction::PlateCenter,
                         .direction = CrackDirection::None,
                         .thickness = 25,
                         .width = 100,
                         .outerDiameter = 500};
  expectValues(geometry, 25, 1, 1.189207115, 0.594603558);
  geometry.function = GeometryFunction::PlateEdge;
  expectValues(geometry, 50, 1, 2.826580606, 1.475231911);
  expectValues(geometry, 0, 1, 1.122, 1.122);
  geometry.function = GeometryFunction::TubeSurface;
  expectValues(geometry, 5, 0.2, 1.152615974, 1.143179792);
  expectValues(geometry, 5, 1.5, 0.728579977, 0.748655795);

  geometry.function = GeometryFunction::Polynomial;
  geometry.thickness = 20;
  geometry.factor = 1.1;
  geometry.coefficients = {1.08, 0.7, 0.3, 1.24, 22.1, 3.17, 357, 1.2};
  expectValues(geometry, 5, 1, 1.021147175, 1.021147175);
  geometry.direction = CrackDirection::Length;  // the full length over the width
  expectValues(geometry, 12.5, 1, 1.021147175, 1.021147175);
}

TEST(GeometryFunctions, GrowthInBothDirections) {
  const auto expectIntensities = [](const CrackGeometry& geometry, double a, double c,
                                    double membrane, double bending, double depth, double length) {
    double k = 0;
    ASSERT_EQ(GFV2DA(geometry, a, c, membrane, bending, k), Status::Ok);
    EXPECT_NEAR(k, depth, accuracy * depth);
    ASSERT_EQ(GFV2DC(geometry, a, c, membrane, bending, k), Status::Ok);
    EXPECT_NEAR(k, length, accuracy * length);
  };
  expectIntensities({.thickness = 1, .width = 1e9}, 0.5, 0.5, 1, 0, 0.865334216, 1.027584381);
  const CrackGeometry plate{.thickness = 20, .width = 1000};
  expectIntensities(plate, 5, 10, 30, 20, 161.574862866, 140.812818503);
  expectIntensities(plate, 25, 15, 30, 20, 108.912723846, 318.950377474);  // through the plate
}

TEST(GeometryFunctions, RefuseCracksThatThePlateCannotHave) {
  CrackGeometry plate{.thickness = 20, .width = 100};
  EXPECT_EQ(refusal(plate, 10, 0.1), "The crack length: 200.0 is greater than the width");
  EXPECT_EQ(refusal(plate, 10, 0), "Aspect ratio is not positive");
  plate.direction = CrackDirection::Length;
  EXPECT_EQ(refusal(plate, 50, 0.5), "The crack depth: 25.0 is greater than the thickness");
  EXPECT_EQ(refusal(plate, 55, 0.35), "Crack size is too large.");
  plate.function = GeometryFunction::PlateCenter;
  EXPECT_EQ(refusal(plate, 50, 1), "Crack size is too large");
  plate.function = GeometryFunction::PlateEdge;
  EXPECT_EQ(refusal(plate, 100, 1), "Crack size is too large");
}

TEST(FitPoints, BlendParabolas) {
  const double x[] = {4, 1, 2, 7, 3}, y[] = {5, 1, 2, 4, 1};
  const FitPoints points = sortedPoints(x, y);
  double value = 0;
  for (std::size_t i = 0; i < points.x.size(); ++i) {
    ASSERT_EQ(GFDINT(points, points.x[i], value), Status::Ok);
    EXPECT_DOUBLE_EQ(value, points.y[i]);
  }
  // Between 2 and 3 half of each: 1.25 from the points up to 3, 0.875 from those after 1.
  ASSERT_EQ(GFDINT(points, 2.5, value), Status::Ok);
  EXPECT_DOUBLE_EQ(value, (1.75 + 0.875) / 2);

  // A weld effect that falls steeply and then hardly: a parabola would dip to 0.2 behind 5 mm.
  const FitPoints weld{{0, 0.3, 1, 2, 5, 40}, {3.25, 2.69, 1.88, 1.52, 1.16, 1}};
  double former = 3.25;
  for (double depth = 0; depth <= 40; depth += 0.125) {
    ASSERT_EQ(GFDINT(weld, depth, value), Status::Ok);
    EXPECT_LE(value, former) << depth;
    former = value;
  }
  EXPECT_EQ(value, 1);

  ASSERT_EQ(GFDINT({{1, 2}, {1, 3}}, 4, value), Status::Ok);
  EXPECT_DOUBLE_EQ(value, 7);
  ASSERT_EQ(GFDINT({{1}, {5}}, 4, value), Status::Ok);
  EXPECT_DOUBLE_EQ(value, 5);
  EXPECT_EQ(GFDINT({}, 4, value), Status::Failed);
  EXPECT_EQ(GFDINT({{1, 2, 2, 3}, {1, 1, 2, 2}}, 1.5, value), Status::Failed);
}
