// The kernel, seen on the picture of a screen.
#include <gtest/gtest.h>

#include <limits>

#include "graphics/drivers/devices.h"
#include "graphics/kernel/mapping.h"
#include "graphics/kernel/output.h"
#include "graphics/kernel/segments.h"
#include "graphics/kernel/workstations.h"
#include "support/shown_messages.h"
#include "support/shown_picture.h"

namespace korvelt {
namespace {

constexpr Rgb white{255, 255, 255};
using Line = std::vector<PagePoint>;

struct Kernel : testing::Test {
  Kernel() {
    EXPECT_EQ(GXOPEN(screenDevice, {}), Status::Ok);
    GXOPSG(1);
  }
  std::vector<Line> lines() {
    GXCLSG();
    return screen.shapes(Picture::Kind::Line, white);
  }
  ShownMessages messages;
  ShownPicture screen;
};

TEST_F(Kernel, LinesAreCutAtTheWindow) {
  GXSVP3({{0, 10}, {0, 10}, {0, 1}});
  GXSWIN({{0.5, 1}, {0, 0.5}});
  GXPEN2(-5, 5, penUp);
  GXPEN2(5, 5, penDown);
  GXPEN2(5, 15, penDown);
  GXPEN2(20, 15, penDown);  // outside
  GXPEN2(20, 20, penUp);
  GXPEN2(30, 30, penDown);
  EXPECT_EQ(lines(), (std::vector<Line>{{{0.5, 0.25}, {0.75, 0.25}, {0.75, 0.5}}}));
}

TEST_F(Kernel, NothingLeavesTheWindowHoweverFarItGoes) {
  GXPEN2(0.2, 0.3, penUp);
  for (const auto& [x, y] : {std::pair(1E30, -1E29), std::pair(-1E17, 1.3), std::pair(0.7, 1E300)})
    GXPEN2(x, y, penDown);
  GXFA3D(std::vector<SpacePoint>{{-1E30, 0.1}, {1E20, 0.3}, {0.5, 1E25}});
  GXCLSG();
  EXPECT_FALSE(screen.picture.points.empty());
  for (const PagePoint& p : screen.picture.points)
    EXPECT_TRUE(p.x >= 0 && p.x <= 1 && p.y >= 0 && p.y <= 1);
}

TEST_F(Kernel, APointThatIsNoPlaceLiftsThePen) {
  const double none = std::numeric_limits<double>::quiet_NaN();
  GXPEN2(0, 0, penUp);
  for (const double y : {0.25, none, 0.5, 0.75}) GXPEN2(0.5, y, penDown);
  EXPECT_EQ(lines(), (std::vector<Line>{{{0, 0}, {0.5, 0.25}}, {{0.5, 0.5}, {0.5, 0.75}}}));
}

TEST_F(Kernel, AreasAreCutAndTextsStandAtThePen) {
  GXFA3D(std::vector<SpacePoint>{{-1, 0.5}, {0.5, 0.5}, {0.5, 0.75}, {-1, 0.75}});
  GXSCHS(0.1, 0.2);
  GXSTAL(0.5, 0);
  GXPEN2(0.5, 0.5, penUp);
  GXTEXT("AB@NCDEF");
  GXPEN2(1.5, 0.5, penUp);
  GXTEXT("outside");
  GXCLSG();
  const std::vector<Line> areas = screen.shapes(Picture::Kind::Area, white);
  ASSERT_EQ(areas.size(), 1U);
  for (const PagePoint& p : areas[0]) EXPECT_GE(p.x, 0);
  ASSERT_EQ(screen.texts(), (std::vector<std::string>{"AB", "CDEF"}));
  const PageText& second = screen.picture.texts[1];
  EXPECT_DOUBLE_EQ(second.start.x, 0.3);
  EXPECT_DOUBLE_EQ(second.start.y, 0.3);
  EXPECT_DOUBLE_EQ(second.end.x, 0.7);
}

TEST_F(Kernel, APickFindsWhatWasDrawnThere) {
  GXSSGM(true);
  const auto square = [](double x, std::initializer_list<int> identifiers) {
    for (const int identifier : identifiers) GXPSPK(identifier);
    GXFA3D(std::vector<SpacePoint>{{x, 0.4}, {x + 0.2, 0.4}, {x + 0.2, 0.6}, {x, 0.6}});
    for (std::size_t i = 0; i < identifiers.size(); ++i) GXPPPK();
  };
  square(0.2, {5, 7});
  square(0.3, {8});  // covers a part of the first one
  square(0.8, {});
  GXCLSG();
  using Paths = std::vector<std::vector<int>>;
  EXPECT_EQ(GXQPCK(), Paths());
  const auto pickAt = [&](double x) {
    screen.click = PagePoint{x, 0.5};
    return GXQPCK();
  };
  EXPECT_EQ(pickAt(0.25), (Paths{{1, 5, 7}}));
  EXPECT_EQ(pickAt(0.35), (Paths{{1, 8}, {1, 5, 7}}));
  EXPECT_EQ(pickAt(0.7), Paths());
  EXPECT_EQ(pickAt(0.9), Paths());
  GXDLSG(1);
  EXPECT_EQ(pickAt(0.35), Paths());
}

TEST_F(Kernel, ADeviceIsOpenOnce) {
  EXPECT_NE(GXOPEN(screenDevice, {}), Status::Ok);
  EXPECT_NE(GXOPEN(4711, {}), Status::Ok);
  EXPECT_EQ(messages.size(), 2U);
}

// The screen has no patterns.
TEST_F(Kernel, APatternHasWholeRows) {
  const std::vector<SpacePoint> corners{{0.2, 0.2}, {0.8, 0.2}, {0.8, 0.8}};
  for (const FillPattern& pattern :
       {FillPattern{0, {1}}, FillPattern{2, {1, 2, 3}}, FillPattern{1, {}}, FillPattern{2, {1, 2}}})
    GXFA3D(corners, pattern);
  GXCLSG();
  EXPECT_EQ(screen.shapes(Picture::Kind::Area, white).size(), 1U);
}

}  // namespace
}  // namespace korvelt
