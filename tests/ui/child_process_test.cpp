// A parent program drives this one over the process link.
#include <gtest/gtest.h>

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

void runChild(Socket& socket) {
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
  PartnerProcess child = startPartner(runChild);
  openLink(child.socket, "Child");

  EXPECT_EQ(ask("MENU"), "0 Menu? ");
  EXPECT_EQ(ask("DONE"), "0 # ");
  EXPECT_EQ(ask("MENU REFUSED"), "1 # ");
  EXPECT_EQ(ask("EXIT"), "-1 ");
  EXPECT_EQ(child.exitStatus(), 0);
}

}  // namespace
}  // namespace korvelt
