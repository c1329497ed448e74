#include "base/stop.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "support/temporary_folder.h"

using namespace korvelt;

TEST(Stop, exitClosesOpenFiles) {
  TemporaryFolder folder;
  EXPECT_EXIT(
      {
        (void)UTOPEN(21, "", "X", "", FileMode::New, FileForm::Formatted);
        writeRecord(21, "last words");
        UTEXIT(3);
      },
      testing::ExitedWithCode(3), "");
  EXPECT_EQ(readFile("X"), "last words\n");
}

TEST(Stop, walkbackGoesToTheStandardOutputUnit) {
  TemporaryFolder folder;
  ASSERT_EQ(UTOPEN(21, "", "X", "", FileMode::New, FileForm::Formatted), 0);
  UTUNIT({.input = 5, .output = 21});
  WALK();
  UTSTOP();
  EXPECT_EQ(readFile("X"),
            "        \n        \n %PROGRAM WALKBACK BY AUXLIB:WALK:\n"
            " _________________________________\n        \n %NOT IMPLEMENTED\n");
}
