#include <gtest/gtest.h>

#include "app/common/time_points.h"

namespace korvelt {
namespace {

TEST(TimePoints, LieCloserAtTheStart) {
  using Times = std::vector<double>;
  const struct {
    double start, end;
    int count;
    Probability probability;
    Times times;
  } cases[] = {
      {5, 30, 5, Probability::UntilThen, {6, 9, 14, 21, 30}},
      {5, 30, -5, Probability::UntilThen, {30, 21, 14, 9, 6}},
      {0, 20, 4, Probability::Annual, {1.25, 2.25, 5, 6, 11.25, 12.25, 20, 21}},
      {20, 20, 1, Probability::UntilThen, {20}},
      {20, 20, 2, Probability::UntilThen, {}},
      {20, 10, 1, Probability::UntilThen, {}},
      {0, 20, 0, Probability::UntilThen, {}},
  };
  for (const auto& each : cases) {
    const Times times = timePoints(each.start, each.end, each.count, each.probability);
    ASSERT_EQ(times.size(), each.times.size()) << each.count;
    for (std::size_t i = 0; i < times.size(); ++i) EXPECT_DOUBLE_EQ(times[i], each.times[i]);
  }
}

}  // namespace
}  // namespace korvelt
