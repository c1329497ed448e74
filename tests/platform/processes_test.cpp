#include "platform/processes.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <array>
#include <csignal>

#include "support/temporary_folder.h"

using namespace korvelt;

TEST(Processes, ExitCodeAndExactArguments) {
  TemporaryFolder folder;
  RunResult result = run(std::array<std::string, 5>{"sh", "-c", "printf '%s|' \"$@\" > out; exit 7",
                                                    "sh", "a b;$HOME"},
                         Wait::UntilEnd);
  EXPECT_TRUE(result.started);
  EXPECT_EQ(result.exitCode, 7);
  EXPECT_EQ(readFile("out"), "a b;$HOME|");

  result = run(std::array<std::string, 3>{"sh", "-c", "kill -9 $$"}, Wait::UntilEnd);
  EXPECT_EQ(result.exitCode, 128 + 9);
}

TEST(Processes, WhatCannotBeStartedIsSaid) {
  for (Wait wait : {Wait::UntilEnd, Wait::No})
    EXPECT_FALSE(run(std::array<std::string, 1>{"/no/such/program"}, wait).started);
}

TEST(Processes, WithoutWaiting) {
  const TemporaryFolder folder;
  ASSERT_EQ(mkfifo("typed", 0600), 0);
  EXPECT_TRUE(run(std::array<std::string, 3>{"sh", "-c", "read line <typed"}, Wait::No).started);
  writeFile("typed", "what it waits for\n");
}

TEST(Processes, CtrlCEndsOnlyTheStartedProgram) {
  // The program sends to both what the terminal would send to both.
  RunResult result =
      run(std::array<std::string, 3>{"sh", "-c", "kill -INT $PPID; kill -INT $$; sleep 5"},
          Wait::UntilEnd);
  EXPECT_EQ(result.exitCode, 128 + SIGINT);
}
