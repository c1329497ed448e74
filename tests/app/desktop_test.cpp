// A person with a screen, a keyboard and a mouse works in the windows of the whole program.
#include <fcntl.h>
#include <gtest/gtest.h>

#include <sstream>

#include "platform/processes.h"
#include "support/places.h"
#include "support/screen.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

constexpr const char* mainWindow = "KORVELT  2.2-05";

// The commands of a journal, without what it says about the session.
std::string commandsIn(const std::string& journal) {
  std::istringstream lines(readFile(journal));
  std::string commands;
  for (std::string line; std::getline(lines, line);)
    if (!line.starts_with('%')) commands += line + '\n';
  return commands;
}

class Desk : public testing::Test {
 protected:
  void start(const std::string& options) {
    program_ = fork();
    if (program_ != 0) return;
    dup2(open("/dev/null", O_RDONLY), STDIN_FILENO);  // as from a launcher
    execl(korveltProgram().c_str(), "korvelt", options.c_str(), nullptr);
    _exit(127);
  }

  // The exit code, once the person has left.
  int end() {
    int status = -1;
    waitpid(program_, &status, 0);
    program_ = 0;
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }

  void leave() {
    screen.focus(mainWindow);
    screen.press("alt Down e Return");
    screen.focus("Exit KORVELT");
    screen.press("Return");
  }

  ~Desk() override {
    if (program_ <= 0) return;
    kill(program_, SIGKILL);
    waitpid(program_, nullptr, 0);
  }

  const TemporaryFolder folder;
  Screen screen;

 private:
  pid_t program_ = 0;
};

TEST_F(Desk, ClickedWorkIsTheSameAsTypedWork) {
  start("/NAME=clicked/STATUS=NEW");
  screen.focus(mainWindow);
  screen.press("alt Right Down Return");  // Model, Service Life
  screen.focus("Define Service Life");
  screen.type("5");
  screen.press("Tab");
  screen.type("33");
  constexpr int okX = 30, okY = 20;
  screen.click("Define Service Life", okX, okY);

  screen.focus(mainWindow);
  screen.press("alt Right Right Right Down Right d Return");  // SN-Fatigue, SN Curve, Display
  screen.focus("Display SN curve");
  screen.press("Down Return");
  leave();
  ASSERT_EQ(end(), 0);

  const std::string commands = commandsIn("clicked.JNL");
  EXPECT_EQ(commands, "DEFINE SERVICE-LIFE 5 33\nDISPLAY SN-CURVE ( ONLY 'ABS-B-CP' )\n");
  const std::string typed[] = {korveltProgram(), "/NAME=typed/STATUS=NEW/INTERFACE=LINE",
                               "/COMMAND-FILE=clicked.JNL/FORCED-EXIT=ON"};
  EXPECT_EQ(run(typed, Wait::UntilEnd).exitCode, 0);
  EXPECT_EQ(commandsIn("typed.JNL"), commands);
}

TEST_F(Desk, ALongCallbackIsAbortedAndTakesNoOtherInput) {
  writeFile("long.cmd",
            "CREATE VARIABLE LIFE ' ' DISTRIBUTION Exponential Mean-Low 1 0\n"
            "CREATE EVENT SHORT ' ' SINGLE LIFE < 0.5\n"
            "SELECT ANALYSIS-METHOD PROBABILITY-ANALYSIS MONTE-CARLO-SIMULATION CENTRAL-NORMAL\n"
            "DEFINE PROBABILITY-SIMULATION MONTE-CARLO SIMULATIONS 2000000000\n"
            "DEFINE PROBABILITY-SIMULATION MONTE-CARLO CPU-TIME 0\n");
  start("/NAME=hull/STATUS=NEW");
  screen.focus(mainWindow);
  screen.press("space");  // the console
  screen.type("@long.cmd");
  screen.press("Return");
  const std::string before = "RUN PROBABILITY-ANALYSIS NAMED-EVENT SHORT";
  screen.type(before);
  screen.press("Return");
  constexpr int abortX = 40, abortY = 18;
  screen.focus("Interrupt");
  screen.focus(mainWindow);
  screen.type("DEFINE SERVICE-LIFE 1 2");
  screen.press("Return");
  screen.click("Interrupt", abortX, abortY);
  screen.type("DEFINE SERVICE-LIFE 3 4");
  screen.press("Return");
  leave();
  ASSERT_EQ(end(), 0);
  const std::string commands = commandsIn("hull.JNL");
  EXPECT_EQ(commands.find("RUN"), std::string::npos) << commands;
  EXPECT_EQ(commands.find("SERVICE-LIFE 1 2"), std::string::npos) << commands;
  EXPECT_NE(commands.find("SERVICE-LIFE 3 4"), std::string::npos) << commands;
}

TEST_F(Desk, ALostScreenLosesNothingThatWasAccepted) {
  start("/NAME=hull/STATUS=NEW");
  screen.focus(mainWindow);
  screen.press("alt Right Down Return");
  screen.focus("Define Service Life");
  screen.type("7");
  screen.press("Return");
  screen.focus(mainWindow);
  screen.press("alt Right Right Right Down Right d Return");
  screen.focus("Display SN curve");
  screen.turnOff();
  EXPECT_NE(end(), -1);
  const std::string again[] = {korveltProgram(), "/NAME=hull/STATUS=OLD/INTERFACE=LINE",
                               "/FORCED-EXIT=ON"};
  EXPECT_EQ(run(again, Wait::UntilEnd).exitCode, 0);
  EXPECT_NE(commandsIn("hull.JNL").find("DEFINE SERVICE-LIFE 7 25.0"), std::string::npos);
}

}  // namespace
}  // namespace korvelt
