// A person at a terminal presses Ctrl-C.
#include <gtest/gtest.h>
#include <unistd.h>

#include "base/interrupt.h"
#include "support/terminal.h"
#include "ui/session.h"

namespace korvelt {
namespace {

Answer work(std::string_view) {
  std::puts("working");
  std::fflush(stdout);
  while (!XSSTOP()) usleep(1000);
  std::puts("stopped");
  return Answer::Refused;
}

Answer leave(std::string_view) { return Answer::Done; }

constexpr std::string_view description = R"(
TEST:
MenuBar
{
  PullDownMenu "Menu" { MenuButton "Work" CbkAcc WORK }
  MenuButton "Exit" CbkAcc LEAVE Exit
}
)";

void runProgram() {
  AIRGCB("WORK", work);
  AIRGCB("LEAVE", leave);
  QuInit("Test", description);
  QuStart();
}

TEST(CtrlC, ReturnsToThePrompt) {
  alarm(300);  // ends a program that waits for ever
  Terminal terminal(runProgram);
  terminal.expect("# ");
  terminal.type("MENU\n");
  terminal.expect("Menu? ");
  terminal.type("half a li");
  terminal.expect("half a li");
  terminal.type(ctrlC);
  terminal.expect("\n# ");
  terminal.type(ctrlU);  // this terminal still holds the half line
  terminal.type("MENU WORK\n");
  terminal.expect("working");
  terminal.type(ctrlC);
  terminal.expect("stopped");
  terminal.expect("# ");
  terminal.type("EXIT\n");
  EXPECT_EQ(terminal.exitCode(), 0);
}

}  // namespace
}  // namespace korvelt
