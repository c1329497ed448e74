#include "base/end_process.h"

#include <gtest/gtest.h>

using namespace korvelt;

TEST(EndProcess, givesTheExitCode) { EXPECT_EXIT(endProcess(3), testing::ExitedWithCode(3), ""); }

TEST(EndProcess, canBeReplacedByATest) {
  replaceProcessEnd([](int code) { throw code; });
  EXPECT_THROW(endProcess(1), int);
}
