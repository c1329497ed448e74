// The main program of all tests. What a test leaves behind (hooks, open files, settings) must not
// reach the next one, so each runs in a process of its own, also when a test program is started by
// hand. With a filter that fits one test only, such as for a debugger, there is just one process.
// All of them find the same environment, whoever tests.
#include <gtest/gtest.h>
#include <stdlib.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <regex>
#include <string>
#include <vector>

#include "support/places.h"

namespace {

// The person's screen, fonts, scale, language and settings stay out. What the system needs to start
// programs stays, and what is meant for the tests.
void makeEnvironment() {
  const std::regex kept("PATH|TMPDIR|LD_.*|.*SAN_OPTIONS|KORVELT_.*");
  std::vector<std::string> names;
  for (char** each = environ; *each; ++each) names.emplace_back(*each, std::strcspn(*each, "="));
  for (const std::string& name : names)
    if (!std::regex_match(name, kept)) unsetenv(name.c_str());
  setenv("FONTCONFIG_FILE", korvelt::projectFile("tests/support/fonts.conf").c_str(), 1);

  // Tests start "korvelt" and "makeframe" by their names: the programs of this build, or those in
  // the folder KORVELT_PROGRAMS. .ci/run tests the examples with the release program, too.
  const char* const others = getenv("KORVELT_PROGRAMS");
  const std::string programs = others ? others : korvelt::testProgramFolder() / "..";
  const char* const path = getenv("PATH");
  setenv("PATH", (programs + ':' + (path ? path : "/usr/bin:/bin")).c_str(), 1);
}

// The names of the tests that the options have chosen.
std::vector<std::string> chosenTests() {
  GTEST_FLAG_SET(list_tests, true);
  testing::internal::CaptureStdout();  // only the choice is wanted, not the list
  [[maybe_unused]] const int listed = RUN_ALL_TESTS();
  (void)testing::internal::GetCapturedStdout();
  GTEST_FLAG_SET(list_tests, false);
  std::vector<std::string> names;
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  for (int i = 0; i < all.total_test_suite_count(); ++i) {
    const testing::TestSuite& suite = *all.GetTestSuite(i);
    for (int k = 0; k < suite.total_test_count(); ++k)
      if (suite.GetTestInfo(k)->should_run())
        names.push_back(std::string(suite.name()) + '.' + suite.GetTestInfo(k)->name());
  }
  return names;
}

}  // namespace

int main(int count, char** arguments) {
  makeEnvironment();
  GTEST_FLAG_SET(brief, true);
  testing::InitGoogleTest(&count, arguments);
  if (GTEST_FLAG_GET(list_tests)) return RUN_ALL_TESTS();
  const std::vector<std::string> tests = chosenTests();
  if (tests.size() <= 1) return RUN_ALL_TESTS();

  std::size_t failed = 0;
  for (const std::string& test : tests) {
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
      GTEST_FLAG_SET(filter, test);
      return RUN_ALL_TESTS();
    }
    int status = 1;
    if (child > 0) waitpid(child, &status, 0);
    if (status != 0) ++failed;
    std::printf("%s %s\n", status == 0 ? "passed" : "FAILED", test.c_str());
  }
  std::printf("%zu of %zu tests failed\n", failed, tests.size());
  return failed == 0 ? 0 : 1;
}
