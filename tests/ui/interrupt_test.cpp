// A person at a terminal presses Ctrl-C.
#include <gtest/gtest.h>
#include <pty.h>
#include <sys/wait.h>
#include <unistd.h>

#include "ui/dialogs/interrupt.h"
#include "ui/session.h"

namespace korvelt {
namespace {

int work(std::string_view) {
  std::puts("working");
  std::fflush(stdout);
  while (!XSSTOP()) usleep(1000);
  std::puts("stopped");
  return 1;
}

int leave(std::string_view) { return 0; }

constexpr std::string_view description = R"(
TEST:
MenuBar
{
  PullDownMenu "Menu" { MenuButton "Work" CbkAcc WORK }
  MenuButton "Exit" CbkAcc LEAVE Exit
}
)";

// A program in a terminal of its own.
class Terminal {
 public:
  Terminal() : process_(forkpty(&terminal_, nullptr, nullptr, nullptr)) {
    if (process_ != 0) return;
    AIRGCB("WORK", work);
    AIRGCB("LEAVE", leave);
    QuInit("Test", description);
    QuStart();
  }

  // Reads until the program has written this text.
  void expect(const std::string& text) {
    while (output_.find(text) == std::string::npos) {
      char c;
      ASSERT_EQ(read(terminal_, &c, 1), 1) << "no " << text << " in:\n" << output_;
      output_ += c;
    }
    output_.erase(0, output_.find(text) + text.size());
  }

  void type(std::string_view keys) { (void)!write(terminal_, keys.data(), keys.size()); }

  int exitCode() {
    int status;
    waitpid(process_, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }

 private:
  int terminal_ = -1;
  pid_t process_;
  std::string output_;
};

TEST(CtrlC, ReturnsToThePrompt) {
  constexpr const char* ctrlC = "\x03";
  alarm(60);  // ends a program that waits for ever
  Terminal terminal;
  terminal.expect("# ");
  terminal.type("MENU\n");
  terminal.expect("Menu? ");
  terminal.type("half a li");
  terminal.expect("half a li");
  terminal.type(ctrlC);
  terminal.expect("\n# ");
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
