#include "base/process_link.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <thread>

#include "base/messages.h"
#include "base/value_buffers.h"
#include "platform/interrupt.h"
#include "support/socket_transport.h"

using namespace korvelt;

namespace {

// Sends back what it gets, until the connection ends.
void echo(Socket& socket) {
  openLink(socket, "Parent");
  for (int event; (event = HlvReceiveEvent(anyEvent)) != anyEvent;) HlvSendEvent(event, true);
}

// Makes `text` the standard input. The other end stays open with `more`.
int feed(std::string_view text, bool more) {
  int ends[2];
  EXPECT_EQ(pipe(ends), 0);
  EXPECT_EQ(write(ends[1], text.data(), text.size()), static_cast<ssize_t>(text.size()));
  dup2(ends[0], 0);
  if (!more) close(ends[1]);
  return ends[1];
}

}  // namespace

TEST(ProcessLink, CarriesBuffersAndEvents) {
  PartnerProcess partner = startPartner(echo);
  openLink(partner.socket, "Parent");
  ASSERT_TRUE(HlvIsOpen());

  const std::vector<double> many(100000, 0.5);
  const std::vector<std::string> texts = {"one", "", "three words here"};
  ASSERT_TRUE(BfPutInt("I", -3));
  ASSERT_TRUE(BfPutRea("R", 0.1f));
  ASSERT_TRUE(BfPutDvc("D", many));
  ASSERT_TRUE(BfPutTxt("T", ""));
  ASSERT_TRUE(BfPutTvc("V", texts));
  ASSERT_TRUE(BfPutIvc("A key that is longer than thirty-one characters", std::vector{1, 2}));
  ASSERT_TRUE(HlvSendEvent(7, true));
  BfClrBuf();

  EXPECT_EQ(HlvReceiveEvent(7), 7);
  ASSERT_EQ(BfEntries().size(), 6u);
  EXPECT_EQ(std::get<int>(BfFindKey("I")->value), -3);
  EXPECT_EQ(std::get<float>(BfFindKey("R")->value), 0.1f);
  EXPECT_EQ(std::get<std::vector<double>>(BfFindKey("D")->value), many);
  EXPECT_EQ(std::get<std::string>(BfFindKey("T")->value), "");
  EXPECT_EQ(std::get<std::vector<std::string>>(BfFindKey("V")->value), texts);
  EXPECT_EQ(BfGetNvl("A key that is longer than thirt"), 2);

  HlvDelete("Parent");
  EXPECT_EQ(MSGGET(), "Cannot delete process Parent, it has an open connection");
  HlvClose();
  EXPECT_FALSE(HlvIsOpen());
  EXPECT_EQ(partner.exitStatus(), 0);
}

TEST(ProcessLink, WithoutPartnerUsesTheStandardStreams) {
  HlvSet("Parent");
  int netAddress = 9;
  EXPECT_TRUE(HlvGetInt("Net-Address", netAddress));
  EXPECT_EQ(netAddress, 0);
  ASSERT_TRUE(BfPutInt("Status", 1));
  testing::internal::CaptureStdout();
  EXPECT_FALSE(HlvSendEvent(0, true));
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "  Status :\n      1\n");

  const std::string longLine(5000, 'x');
  feed("CREATE JOINT\n" + longLine + "\nlast", false);
  testing::internal::CaptureStdout();
  EXPECT_EQ(HlvReceiveCommand("Main > "), "CREATE JOINT\n");
  EXPECT_EQ(HlvReceiveCommand(""), longLine + "\n");
  EXPECT_EQ(HlvReceiveCommand(""), "last");
  EXPECT_EQ(HlvReceiveCommand(""), "");
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "Main > ");
}

TEST(ProcessLink, CtrlCGivesUpTheLineButIsNoEndOfInput) {
  catchInterrupts();
  const int input = feed("half a li", true);
  const pthread_t reader = pthread_self();
  std::thread user([&] {
    for (int unread = 1; unread > 0; usleep(1000)) ioctl(STDIN_FILENO, FIONREAD, &unread);
    pthread_kill(reader, SIGINT);
  });
  EXPECT_EQ(HlvReceiveCommand(""), "\n");
  user.join();
  EXPECT_TRUE(interruptPending());
  EXPECT_EQ(write(input, "NEXT\n", 5), 5);
  EXPECT_EQ(HlvReceiveCommand(""), "NEXT\n");
}

TEST(ProcessLink, RefusesWhatItDoesNotKnow) {
  const struct {
    void (*call)();
    std::string message;
    int code;
  } cases[] = {
      {[] { HlvClose(); }, "Cannot close process, no process is selected", -4},
      {[] { HlvSendEvent(1, false); }, "Cannot send event: 1, no process is selected", -9},
      {[] { HlvDelete("Parent"); }, "Cannot delete process Parent, it does not exist", -1},
      {[] { HlvSet("Parent"), HlvClose(); }, "Cannot close Parent, process is not open", -3},
      {[] { HlvSetText("COLOUR", "red"); }, "There is no text attribute named: COLOUR", -11},
      {[] { HlvSetInt("COLOUR", 1); }, "There is no integer attribute named: COLOUR", -11},
      {[] { HlvSetInt("OPENED", 1); }, "There is no integer attribute named: OPENED", -11},
  };
  for (const auto& expected : cases) {
    expected.call();
    EXPECT_EQ(MSGGET(), expected.message);
    EXPECT_EQ(MSGGST().code, expected.code);
  }
}
