// A parent program drives this one over the process link.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include "base/options.h"
#include "base/value_buffers.h"
#include "support/socket_transport.h"
#include "ui/session.h"

namespace korvelt {
namespace {

constexpr std::string_view description = R"(
TEST:
MenuBar
{
  PullDownMenu "Menu" { MenuButton "Refused" CbkAcc CBKDumErr  MenuButton "Done" CbkAcc CBKDumOK }
  MenuButton "Exit" CbkAcc CBKDumOK Exit
}
)";

[[noreturn]] void runChild(int connection) {
  Socket socket(connection);
  HlvUseTransport(&socket);
  UtCmdLine("test", "/PARENT-NETADDR=1 /PARENT-NODE=here");
  QuInit("Test", description);
  QuStart();
}

// Sends a command; gives the event that answers it and the next prompt.
std::string ask(std::string_view command) {
  BfClrBuf();
  (void)BfPutTxt("Commandtext", command);
  HlvSendEvent(201, true);
  BfClrBuf();
  const int event = HlvReceiveEvent(anyEvent);
  std::string prompt;
  (void)BfGetTxt("Prompt", prompt);
  return std::to_string(event) + " " + prompt;
}

TEST(ChildProcess, AnswersEveryCommand) {
  int ends[2];
  ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
  const pid_t child = fork();
  if (child == 0) {
    close(ends[0]);
    runChild(ends[1]);
  }
  close(ends[1]);
  Socket socket(ends[0]);
  HlvUseTransport(&socket);
  HlvSet("Child");
  HlvSetInt("net-address", 1);
  HlvOpen();

  EXPECT_EQ(ask("MENU"), "0 Menu? ");
  EXPECT_EQ(ask("DONE"), "0 # ");
  EXPECT_EQ(ask("MENU REFUSED"), "1 # ");
  EXPECT_EQ(ask("EXIT"), "-1 ");
  int status = 1;
  waitpid(child, &status, 0);
  EXPECT_EQ(status, 0);
}

}  // namespace
}  // namespace korvelt
