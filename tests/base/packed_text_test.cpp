#include "base/packed_text.h"

#include <gtest/gtest.h>

#include <vector>

using namespace korvelt;

TEST(PackedText, FourCharactersInAWord) {
  std::vector<std::int32_t> words(2);
  UTPACK(words, "ABCDEF");
  EXPECT_EQ(words, (std::vector<std::int32_t>{0x41424344, 0x45462020}));
  EXPECT_EQ(UTUNPK(words), "ABCDEF");
  UTPACK(words, "\xc8");  // only seven bits of a character are kept
  EXPECT_EQ(UTUNPK(words), "H");
}
