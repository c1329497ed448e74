#include "base/environment.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include <regex>

#include "base/clock.h"
#include "base/options.h"
#include "support/temporary_folder.h"

using namespace korvelt;

TEST(Environment, AboutTheMachine) {
  const Installation& installation = UTINST();
  EXPECT_EQ(installation.name[0], ' ');
  EXPECT_TRUE(std::regex_match(installation.system, std::regex(R"(Linux \d+\.\d+ \[\d+\])")))
      << installation.system;
  EXPECT_TRUE(std::regex_match(installation.processor, std::regex(R"(\d+)")))
      << installation.processor;
  EXPECT_GT(installation.cpuId, 0);
}

TEST(Environment, ScratchName) {
  setenv("TMPDIR", "/scratch", 1);
  const std::string name = UTTMPN();
  EXPECT_TRUE(std::regex_match(name, std::regex(R"(/scratch/.+\d{4})"))) << name;
  setenv("TMPDIR", "/elsewhere", 1);
  EXPECT_EQ(UTTMPN(), name);
}

TEST(Environment, BatchRun) {
  UtCmdLine("KORVELT", "/RUN-MODE=batch");
  EXPECT_TRUE(UTBTCH());
}
TEST(Environment, AlmostABatchRun) {
  UtCmdLine("KORVELT", "/RUN-MODE=BATCHJOB");
  EXPECT_FALSE(UTBTCH());
}

TEST(Clock, Forms) {
  EXPECT_EQ(UTDCNV("20270305"), "05-MAR-2027");
  EXPECT_EQ(UTDCNV("20271399"), "99-   -2027");
  EXPECT_TRUE(std::regex_match(UTDATE(), std::regex(R"(\d\d-[A-Z]{3}-\d{4})")));
  EXPECT_TRUE(std::regex_match(UTTIME(), std::regex(R"(\d\d:\d\d:\d\d)")));
}

TEST(Clock, CountsCpuTimeSinceAReading) {
  EXPECT_EQ(UTELAP(), 0);
  const int start = UTCPUT();
  while (UTCPUT(start) < 5) {
  }
  EXPECT_LT(UTCPUT(start), 100);
}
