#include "base/programs.h"

#include <gtest/gtest.h>
#include <stdlib.h>
#include <sys/stat.h>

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

  writeFile("bin/status", "#!/bin/sh\nprintf '%s|' \"$@\" > out\n");
  EXPECT_FALSE(UtStatusProgram()) << "it can't be started";
  std::filesystem::permissions("bin/status", std::filesystem::perms::owner_all);
  REGVRS({"KORVELT", "", "V2.2-05 and more", "", "", ""});
  ASSERT_EQ(mkfifo("out", 0600), 0);  // whoever reads it waits for who writes it
  EXPECT_TRUE(UtStatusProgram());
  EXPECT_EQ(readFile("out"), "/program=KORVELT/version=2.2-05|");
}
