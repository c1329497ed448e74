#include "base/end_process.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <exception>
#include <new>

#include "base/files.h"
#include "base/hooks.h"
#include "platform/interrupt.h"
#include "support/temporary_folder.h"

using namespace korvelt;

TEST(EndProcess, GivesTheExitCode) { EXPECT_EXIT(endProcess(3), testing::ExitedWithCode(3), ""); }

TEST(EndProcess, ACutOutputIsNoSuccess) {
  EXPECT_EXIT(
      {
        std::freopen("/dev/full", "w", stdout);
        std::puts("a line that does not fit");
        endProcess(0);
      },
      testing::ExitedWithCode(1), "Not all of the output could be written");
}

TEST(EndProcess, TheReaderOfTheOutputMayGoAway) {
  EXPECT_EXIT(
      {
        int ends[2];
        if (pipe(ends) == 0) dup2(ends[1], STDOUT_FILENO);
        close(ends[0]);
        catchInterrupts();
        std::puts("a line that nobody reads");
        endProcess(0);
      },
      testing::ExitedWithCode(1), "Not all of the output could be written");
}

TEST(EndProcess, NoMemoryLeftIsAFatalEndWithAMessage) {
  EXPECT_EXIT(
      {
        endOnUncaughtExceptions();
        hooks().emergencyEnd = [] { std::fputs("closed", stderr); };
        const auto error = std::make_exception_ptr(std::bad_alloc());
        [&]() noexcept { std::rethrow_exception(error); }();
      },
      testing::ExitedWithCode(1), "There is not enough memory for what was asked.\\s+closed");
}

TEST(EndProcess, CanBeReplacedByATest) {
  replaceProcessEnd([](int code) { throw code; });
  EXPECT_THROW(endProcess(1), int);
}

TEST(EndProcess, ExitClosesOpenFiles) {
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

TEST(EndProcess, WalkbackGoesToTheStandardOutputUnit) {
  TemporaryFolder folder;
  ASSERT_EQ(UTOPEN(21, "", "X", "", FileMode::New, FileForm::Formatted), 0);
  UTUNIT({.input = 5, .output = 21});
  WALK();
  UTSTOP();
  EXPECT_EQ(readFile("X"),
            "        \n        \n %PROGRAM WALKBACK BY AUXLIB:WALK:\n"
            " _________________________________\n        \n %NOT IMPLEMENTED\n");
}
