#include "numerics/machine_constants.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/end_process.h"

namespace korvelt {
namespace {

TEST(MachineConstants, AreTheFixedTables) {
  EXPECT_EQ(I1MACH(2), 6);
  EXPECT_EQ(I1MACH(9), 2147483647);
  EXPECT_EQ(I1MACH(16), 127);
  EXPECT_EQ(R1MACH(2), std::ldexp(1.0F, 127));
  EXPECT_EQ(D1MACH(3), 1.110223024625157e-16);
  EXPECT_TRUE(std::isnan(D1MACH(6)));
}

TEST(MachineConstants, AnIllegalIntegerIndexEndsTheProgram) {
  replaceProcessEnd([](int code) { throw code; });
  for (const int i : {0, 17}) {
    try {
      I1MACH(i);
      ADD_FAILURE();
    } catch (int code) {
      EXPECT_EQ(code, 1);
    }
  }
}

}  // namespace
}  // namespace korvelt
