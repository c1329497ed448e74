// The view of a display: rotation, zoom, pan and fit.
#include "drawing/view.h"

#include "drawing/model_view.h"
#include "drawing_fixture.h"
#include "graphics/kernel/output.h"

namespace korvelt {
namespace {

struct Views : DrawingTest {
  Views() {
    PVINIT("", "", "");  // without a header line a display has the whole page
    for (const DisplayType type : {DisplayType::View2D, DisplayType::View3D})
      EXPECT_EQ(PVNDIS(type, "view"), Status::Ok);
  }

  template <typename Contents>
  void drawView(DisplayType type, Contents&& contents) {
    ASSERT_EQ(PVBDRW(), Status::Ok);
    ASSERT_EQ(PVBDIS(type, "view"), Status::Ok);
    contents();
    PVEDIS();
    EXPECT_EQ(PVEDRW(), Status::Ok);
  }

  // Where a point of the world lies on the page.
  static PagePoint placeOf(SpacePoint point) {
    const SpacePoint place = GXVP2W(GXTR3D(point));
    return {place.x, place.y};
  }
  static void expectAt(SpacePoint point, PagePoint place) {
    EXPECT_NEAR(placeOf(point).x, place.x, 1E-6);
    EXPECT_NEAR(placeOf(point).y, place.y, 1E-6);
  }
};

TEST_F(Views, LookFromADirectionWithZUpwards) {
  ASSERT_EQ(PVSDIS(DisplayType::View3D, "view"), Status::Ok);
  const auto expectTurned = [](SpacePoint axis, SpacePoint seen) {
    EXPECT_LT(length(GXTR3D(axis) - GXTR3D({}) - seen), 1E-6);
  };
  lookFrom({1, 1, 1});
  expectTurned({1, 0, 0}, {-0.7071068, -0.4082483, 0.5773503});
  expectTurned({0, 1, 0}, {0.7071068, -0.4082483, 0.5773503});
  expectTurned({0, 0, 1}, {0, 0.8164966, 0.5773503});
  lookFrom({0.6, -1, 0.5});
  expectTurned({0, 0, 1}, {0, 0.9190868, 0.3940552});
  lookFrom({0, 0, 1});
  expectTurned({1, 2, 3}, {1, 2, 3});
}

TEST_F(Views, ZoomInAndOutOfARectangle) {
  ASSERT_EQ(PVSDIS(DisplayType::View2D, "view"), Status::Ok);
  lookFrom({0, 0, 1});
  PVWZOM(Zoom::In, {0.2, 0.2}, {0.4, 0.5});
  expectAt({-0.6, -0.6}, {0.1666667, 0});
  expectAt({-0.2, 0}, {0.8333333, 1});
  expectAt({-0.4, -0.3}, {0.5, 0.5});
  PVWZOM(Zoom::Out, {0.25, 0.25}, {0.75, 0.75});
  expectAt({-0.4, -0.3}, {0.5, 0.5});
  PVWPAN({0.5, 0.5}, {0.1, 0.7});
  expectAt({-0.4, -0.3}, {0.1, 0.7});

  PVWZOM(Zoom::Out, {0.1, 0.1}, {0.1, 0.5});
  EXPECT_NE(messages.text().find("too close"), std::string::npos);
  expectAt({-0.4, -0.3}, {0.1, 0.7});
}

TEST_F(Views, ACornerComesBackToItsPlace) {
  ASSERT_EQ(PVSDIS(DisplayType::View3D, "view"), Status::Ok);
  const PagePoint before = placeOf({-0.5, -0.5, 0.2});
  PVWZOM(Zoom::In, {before.x - 0.1, before.y - 0.1}, {before.x + 0.1, before.y + 0.1});
  expectAt({-0.5, -0.5, 0.2}, {0.5, 0.5});
  PVWZOM(Zoom::Out, {before.x - 0.1, before.y - 0.1}, {before.x + 0.1, before.y + 0.1});
  expectAt({-0.5, -0.5, 0.2}, before);
}

TEST_F(Views, FitShowsEverythingThatWasDrawn) {
  drawView(DisplayType::View3D, [] {
    for (const double x : {100, 150})
      for (const double y : {0, 50}) PVDLIN(0, {x, y, 0}, {x, y, 50});
  });
  PVWFRA();
  drawView(DisplayType::View3D, [] {
    for (const double x : {100, 150})
      for (const double y : {0, 50})
        for (const double z : {0, 50}) {
          const PagePoint place = placeOf({x, y, z});
          EXPECT_TRUE(place.x > 0.05 && place.x < 0.95 && place.y > 0.05 && place.y < 0.95);
        }
    expectAt({125, 25, 25}, {0.5, 0.5});
  });
  // However it is turned, the middle stays there.
  for (const SpacePoint& angles : {SpacePoint{10, 20, 30}, SpacePoint{-50, 0, 170}}) {
    PVWROT(TurnAbout::ModelAxes, angles);
    expectAt({125, 25, 25}, {0.5, 0.5});
    PVWROT(TurnAbout::ScreenAxes, angles);
    turnTo(angles);
    expectAt({125, 25, 25}, {0.5, 0.5});
  }
}

TEST_F(Views, AFrameWithOneJointHasAWindow) {
  EXPECT_EQ(PVSWIN(DisplayType::View3D, "view", {{5, 5}, {1, 1}, {-3, -3}}), Status::Ok);
  EXPECT_EQ(PVSDIS(DisplayType::View3D, "view"), Status::Ok);
  expectAt({5, 1, -3}, {0.5, 0.5});
}

}  // namespace
}  // namespace korvelt
