#include <gtest/gtest.h>
#include "engine/functions/function.h"
namespace korvelt {
namespace {
TEST(Library, Difference) {
  const auto f = FUNLBR(1, 1)->bind({});
  double v = 0;
  EXPECT_EQ(f->value(std::array{3.0, 1.0}, CallReason::Usual, {&v, 1}), Status::Ok);
  EXPECT_EQ(v, 2);
}
}  // namespace
}  // namespace korvelt
