// The program from its start to its end, driven through the standard input.
#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "base/options.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/fields/startup_dialog.h"
#include "ui/session.h"

namespace korvelt {
namespace {

std::string opened;  // what the start-up callback was asked to open
int openings = 0;
int runs = 0;
std::string stopsAt;  // the action during which Ctrl-C is pressed

Answer open(std::string_view action) {
  if (action == stopsAt) std::raise(SIGINT);
  if (action != "Initiate+Acc") return Answer::Done;
  std::string prefix, name, status;
  EXPECT_TRUE(XSGTXT("Prefix", prefix) && XSGTXT("Model", name) && XSGTXT("Status", status));
  opened = prefix + name + " " + status;
  ++openings;
  return name == "missing" ? Answer::Refused : Answer::Done;
}

Answer run(std::string_view) { return ++runs, Answer::Done; }

constexpr std::string_view description = R"(
TEST:
TalvoDbs ActTxt "Initiate" CbkUpd OPEN CbkAcc OPEN UpperCase
MenuBar { MenuButton "Run" CbkAcc RUN  MenuButton "Exit" CbkAcc RUN Exit Nolog }
)";

// Runs the program with these options and this input; gives its exit code.
int runProgram(std::string_view options, std::string_view input) {
  UtCmdLine("test", options);
  std::FILE* file = std::tmpfile();
  std::fwrite(input.data(), 1, input.size(), file);
  std::fflush(file);
  std::rewind(file);
  dup2(fileno(file), STDIN_FILENO);
  AIRGCB("OPEN", open);
  AIRGCB("RUN", run);
  try {
    QuInit("Test", description);
    QuStart();
  } catch (const ProcessEnded& end) {
    return end.code;
  }
}

class StartUp : public testing::Test {
 protected:
  TemporaryFolder folder;  // of the journals
  ShownMessages shown;
};

TEST_F(StartUp, OptionsNameTheModel) {
  std::filesystem::create_directory("my runs");
  EXPECT_EQ(runProgram("/PREFIX='my runs/' /NAME=!beam /STATUS=New", "RUN\nRUN\nEXIT\n"), 0);
  EXPECT_EQ(opened, "my runs/!beam New");
  EXPECT_EQ(runs, 3);
  EXPECT_EQ(QuJnlDbsFilename(rootItem()) + QuJnlExt(rootItem()), "my runs/!beam.JNL");
}

TEST_F(StartUp, MissingOptionsKeepTheirDefaults) {
  EXPECT_EQ(runProgram("/NAME=beam", "RUN"), 0);
  EXPECT_EQ(opened, "beam Old");
  EXPECT_EQ(runs, 2);  // the last line counts without its end; then the exit item runs
}

TEST_F(StartUp, AnUnknownStatusDependsOnTheFile) {
  EXPECT_EQ(runProgram("/NAME=beam /STATUS=unknown", "RUN"), 0);
  EXPECT_EQ(opened, "beam New");
}

TEST_F(StartUp, TypedAnswers) {
  EXPECT_EQ(runProgram("", "\nbeam2 new\nRUN\n"), 0);
  EXPECT_EQ(opened, "beam2 New");
  EXPECT_EQ(runs, 2);
}

TEST_F(StartUp, GivenUp) {
  EXPECT_EQ(runProgram("", ": beam\n..\nRUN\n"), 0);
  EXPECT_EQ(openings + runs, 0);
}

TEST_F(StartUp, AModelThatCannotBeOpenedEndsTheRun) {
  EXPECT_EQ(runProgram("/NAME=missing", "RUN\n"), 1);
  EXPECT_EQ(openings, 1);
  EXPECT_EQ(runs, 0);
}

class NoAnswer : public StartUp, public testing::WithParamInterface<std::string> {};

TEST_P(NoAnswer, IsRefused) {
  EXPECT_EQ(runProgram("", GetParam()), 1);
  EXPECT_EQ(shown.at(0).text, GetParam() + " cannot be used at this stage\n");
  EXPECT_EQ(runs, 0);
}

INSTANTIATE_TEST_SUITE_P(, NoAnswer, testing::Values("@", "#", "LOOP", "END", "<<<"));

class StoppedBatch : public StartUp, public testing::WithParamInterface<std::string> {};

TEST_P(StoppedBatch, CarriesOutNoCommand) {
  stopsAt = GetParam();
  EXPECT_EQ(runProgram("/NAME=beam", "RUN\nRUN\n"), 1);
  EXPECT_LE(runs, 1);  // with a model the exit item still runs
}

INSTANTIATE_TEST_SUITE_P(, StoppedBatch, testing::Values("Initiate+Upd", "Initiate+Acc"));

TEST_F(StartUp, ForcedExit) {
  EXPECT_EQ(runProgram("/NAME=beam /FORCED-EXIT=on", "RUN\n"), 0);
  EXPECT_EQ(runs, 1);
}

TEST_F(StartUp, CommandFile) {
  writeFile("what? now.jnl", "RUN\nRUN\\\n\nRUN");
  EXPECT_EQ(runProgram("/NAME=beam /FORCED-EXIT=ON /COMMAND-FILE='what? now.jnl'", ""), 0);
  EXPECT_EQ(runs, 4);
}

TEST_F(StartUp, AMissingCommandFileIsAFailure) {
  EXPECT_EQ(runProgram("/NAME=beam /FORCED-EXIT=ON /COMMAND-FILE=nowhere", ""), 1);
}

}  // namespace
}  // namespace korvelt
