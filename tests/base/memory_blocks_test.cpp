#include "base/memory_blocks.h"

#include <gtest/gtest.h>

#include <array>
#include <vector>

namespace korvelt {
namespace {

// An element as its caller reaches it; the compiler must not see that it lies outside the array.
template <class Element>
Element& element(Element* base, std::ptrdiff_t index) {
  return *reinterpret_cast<Element*>(reinterpret_cast<std::uintptr_t>(base) +
                                     static_cast<std::uintptr_t>(index) * sizeof(Element));
}

TEST(MemoryBlocks, AreElementsOfTheCallersArray) {
  alignas(8) std::array<char, 24> room{};
  std::vector<std::ptrdiff_t> blocks;
  for (int i = 0; i < 150; ++i) {
    // Every other array begins half an element off.
    auto* base = reinterpret_cast<double*>(room.data() + 4 * (i % 2));
    blocks.push_back(HMALLD(10, base));
    ASSERT_NE(blocks.back(), 0);
  }
  for (int i = 0; i < 150; ++i)
    HMFRED(reinterpret_cast<double*>(room.data() + 4 * (i % 2)), blocks[i]);
  EXPECT_EQ(blocks, std::vector<std::ptrdiff_t>(150, 0));

  std::int32_t base[1] = {};
  std::ptrdiff_t index = 0;
  ASSERT_EQ(HMREAI(3, base, index), 0);
  for (int k = 0; k < 3; ++k) element(base, index + k) = k;
  ASSERT_EQ(HMREAI(1000, base, index), 0);
  EXPECT_EQ(element(base, index + 2), 2);
  element(base, index + 999) = 1;
  const std::ptrdiff_t before = index;
  EXPECT_EQ(HMREAI(SIZE_MAX, base, index), 9999);
  EXPECT_EQ(index, before);
  EXPECT_EQ(HMREAI(0, base, index), 0);
  EXPECT_EQ(index, 0);
}

}  // namespace
}  // namespace korvelt
