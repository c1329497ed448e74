#include "graphics/drivers/neutral_file.h"

#include <gtest/gtest.h>

#include <cstring>
#include <sstream>

namespace korvelt {
namespace {

TEST(NeutralFile, HoldsTheCommandsInWholeRecords) {
  std::ostringstream file;
  const std::unique_ptr<Driver> driver = openNeutralFile({.file = &file});
  std::vector<PagePoint> points(200, {0.25, 0.5});
  driver->polyline(points, {.colour = 3});
  EXPECT_TRUE(driver->close());

  const std::string bytes = file.str();
  std::vector<std::int32_t> words(bytes.size() / 4);
  std::memcpy(words.data(), bytes.data(), 4 * words.size());
  ASSERT_EQ(words.size(), 3 * 282U);
  std::vector<std::int32_t> commands;
  for (std::size_t record = 0; record < words.size(); record += 282) {
    EXPECT_EQ(words[record], 1120);
    EXPECT_EQ(words[record + 281], 1120);
    EXPECT_EQ(bytes.substr(4 * record + 4, 4), "TVEL");
    commands.insert(commands.end(), &words[record + 2], &words[record + 281]);
  }
  constexpr std::int32_t quarter = 0x3E800000, half = 0x3F000000;
  const std::vector<std::int32_t> start{0x10B, 3, 0x415, quarter, half, 0x435, quarter, half};
  EXPECT_TRUE(std::ranges::equal(start, std::span(commands).first(start.size())));
  EXPECT_EQ(commands[2 + 200 * 3], 0xFF48);
}

}  // namespace
}  // namespace korvelt
