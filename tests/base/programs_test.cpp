#include "base/programs.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include <chrono>
#include <thread>

#include "base/banners.h"
#include "support/temporary_folder.h"

using namespace korvelt;

TEST(Programs, ShellCommandRunsInTheCurrentFolder) {
  TemporaryFolder folder;
  CbShell("echo 'a b' > out; exit 3");
  EXPECT_EQ(readFile("out"), "a b\n");
}

TEST(Programs, StatusListOfTheSuite) {
  TemporaryFolder folder;
  setenv("HOME", folder.path().c_str(), 1);
  EXPECT_FALSE(UtStatusProgram());

  writeFile("talvo.ini", "[talvo]\ntalvo_home = \"" + folder.path().string() + "\"\n");
  std::filesystem::create_directory("bin");
  EXPECT_EQ(UtSuiteHome(), folder.path().string());
  EXPECT_FALSE(UtStatusProgram());

  writeFile("bin/status", "#!/bin/sh\nprintf '%s|' \"$@\" > out.new; mv out.new out\n");
  EXPECT_FALSE(UtStatusProgram()) << "it can't be started";
  std::filesystem::permissions("bin/status", std::filesystem::perms::owner_all);
  REGVRS({"KORVELT", "", "V2.2-05 and more", "", "", ""});
  EXPECT_TRUE(UtStatusProgram());
  for (int i = 0; i < 500 && !std::filesystem::exists("out"); ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_EQ(readFile("out"), "/program=KORVELT/version=2.2-05|");
}
