#include "numerics/geometry.h"

#include <gtest/gtest.h>

#include <vector>

using namespace korvelt;

namespace {

template <typename Values>
void expectNear(const Values& values, const Values& expected) {
  for (std::size_t i = 0; i < expected.size(); ++i) EXPECT_NEAR(values[i], expected[i], 1e-6) << i;
}

}  // namespace

TEST(Geometry, Planes) {
  Plane plane;
  ASSERT_EQ(GRPLN2({1, 2, 3}, {1, 2, 5}, 0.1F, plane), Status::Ok);
  EXPECT_EQ(plane, (Plane{0, 0, 1, 3}));
  for (float tolerance : {0.1F, 0.0F}) {
    EXPECT_EQ(GRPLN2({1, 2, 3}, {1, 2, 3}, tolerance, plane), Status::Failed);
    EXPECT_EQ(plane, Plane{});
  }

  ASSERT_EQ(GRPLN3({0, 0, 1}, {0, 1, 1}, {1, 0, 1}, 1e-3F, 1e-3F, plane), Status::Ok);
  EXPECT_EQ(plane, (Plane{0, 0, 1, 1}));
  // One side is too short: the other two serve.
  ASSERT_EQ(GRPLN3({0, 0, 1}, {0, 1e-2F, 1}, {1, 0, 1}, 0.1F, 1e-3F, plane), Status::Ok);
  expectNear(plane, Plane{0, 0, 1, 1});
  EXPECT_EQ(GRPLN3({0, 0, 0}, {1, 1, 1}, {2, 2, 2}, 0, 0, plane), Status::Failed);

  const auto below = GRPDPL(Point{5, 6, 0}, Plane{0, 0, 2, 8});
  EXPECT_EQ(below.foot, (Point{5, 6, 4}));
  EXPECT_EQ(below.distance, 4);
  EXPECT_EQ(below.side, -1);
  EXPECT_EQ(GRPDPL(Point{5, 6, 4}, Plane{0, 0, 2, 8}).side, 1);
}

TEST(Geometry, LinesAndLocalAxes) {
  const auto foot = GRPDLN(Point{3, 4, 0}, {1, 0, 0}, {2, 0, 0});
  EXPECT_EQ(foot.foot, (Point{3, 0, 0}));
  EXPECT_EQ(foot.distance, 4);
  EXPECT_EQ(foot.t, 2);
  EXPECT_EQ(GRPDLN(Point{3, 4, 0}, {1, 0, 0}, {1, 0, 0}).foot, (Point{1, 0, 0}));

  LocalSystem local;
  const Point origin = {1, 2, 3};
  ASSERT_EQ(GRLCSY(origin, {1, 5, 3}, {0, 7, 3}, 1e-5F, local), Status::Ok);
  // x along global y, y along global -x
  const Point point = {0, 4, 5};
  Point turned;
  GRMMUL(local.rotation, point, turned, 3, 3, 1);
  for (std::size_t i = 0; i < 3; ++i) turned[i] += local.translation[i];
  expectNear(turned, Point{2, 1, 2});
  EXPECT_EQ(GRLCSY(origin, {1, 5, 3}, {1, 9, 3}, 1e-5F, local), Status::Failed);
}

TEST(Geometry, SmallMatrices) {
  const std::vector<float> a = {0, 2, 1, 1, 0, 3, 4, 1, 0};
  std::vector<float> square = {1, 2, 3, 4};
  GRTRNS(square, 2);
  EXPECT_EQ(square, (std::vector<float>{1, 3, 2, 4}));
  EXPECT_EQ(GRSMIN(a), 0);
  EXPECT_EQ(GRSMAX(a, 4), 0);
  EXPECT_EQ(GRSMAX(a, 3), 4);
  EXPECT_EQ(GRSMIN({}), 0);
}

TEST(Geometry, SortKeepsTheOrderOfEqualKeys) {
  std::vector<int> keys = {3, 100000, 1, 3, 0}, data = {1, 2, 3, 4, 5};
  ASSERT_EQ(GRRSRT(keys, data), Status::Ok);
  EXPECT_EQ(keys, (std::vector<int>{0, 1, 3, 3, 100000}));
  EXPECT_EQ(data, (std::vector<int>{5, 3, 1, 4, 2}));
  keys[4] = -1;
  EXPECT_EQ(GRRSRT(keys, data), Status::Failed);
  EXPECT_EQ(keys[4], -1);
}
