#include "engine/basis/random_stream.h"

#include <gtest/gtest.h>

#include <cmath>

namespace korvelt {
namespace {

TEST(RandomStream, UniformNumbersAreThoseOfTheGenerator) {
  RandomStream stream;
  for (const double expected : {0.8309281710535288, 0.9328986424952745, 0.46845337003469467})
    EXPECT_EQ(stream.RNDUNI(), expected);

  const struct {
    RandomSeeds before, after;
  } steps[] = {
      {{699570728, 398267609, 1044576128}, {398267609, 1097838337, 2513967721}},
      {{0xC0000000, 0x80000000, 0}, {0x80000000, 0x40000000 + 99, 907633385}},
      {{0xFFFFFFFF, 0xFFFFFFFF, 0}, {0xFFFFFFFF, 196, 907633385}},
  };
  for (const auto& each : steps) {
    RandomStream one(each.before);
    one.RNDUNI();
    EXPECT_EQ(one.state().seeds, each.after);
  }
}

TEST(RandomStream, NormalDeviatesComeInPairs) {
  RandomStream uniform, normal;
  const double first = uniform.RNDUNI(), second = uniform.RNDUNI();
  const double radius = std::sqrt(-2 * std::log(first));
  EXPECT_DOUBLE_EQ(normal.RNDNOR(), radius * std::cos(2 * M_PI * second));
  EXPECT_DOUBLE_EQ(RandomStream(normal).RNDNOR(), radius * std::sin(2 * M_PI * second));

  // Whoever has the state goes on with the same numbers.
  RandomStream continued(normal.state());
  for (int i = 0; i < 3; ++i) EXPECT_EQ(continued.RNDNOR(), normal.RNDNOR());
}

// A uniform number of exactly 0 has no logarithm.
TEST(RandomStream, EveryNormalDeviateIsANumber) {
  // These seeds make the next two words equal.
  const std::uint32_t third = 907633385;  // after 0
  RandomStream stream(RandomSeeds{third, 0, 0});
  RandomStream same = stream;
  ASSERT_EQ(same.RNDUNI(), 0);
  EXPECT_TRUE(std::isfinite(stream.RNDNOR()));
  EXPECT_TRUE(std::isfinite(stream.RNDNOR()));
}

}  // namespace
}  // namespace korvelt
