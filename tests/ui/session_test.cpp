#include "ui/session.h"

#include <gtest/gtest.h>

#include <csignal>

#include "base/hooks.h"
#include "base/interrupt.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

std::vector<std::string> calls;

int exitCodeOf(const std::function<void()>& end) {
  try {
    end();
  } catch (const ProcessEnded& ended) {
    return ended.code;
  }
  return -1;
}

TEST(Session, StartsOnceItIsInitialised) {
  const ShownMessages shown;
  EXPECT_EQ(exitCodeOf(QuStart), 1);
  ASSERT_EQ(shown.size(), 1u);
}

TEST(Session, EveryWayOutClosesTheApplicationOnce) {
  const ShownMessages shown;
  AIRGCB("ACT ", [](std::string_view action) { return calls.emplace_back(action), Answer::Done; });
  QuInit("TEST  1.0", "TEST: MenuBar { MenuButton \"Exit\" ActTxt \"Exit\" CbkAcc ACT Exit }");
  EXPECT_EQ(topItem().firstChild()->name(), "Exit");
  atExit([] { return calls.emplace_back("closed"), true; });

  // An exit that was forced by an error keeps its code although the exit item ends in order.
  EXPECT_EQ(exitCodeOf([] { QuExitProgram(1); }), 1);
  hooks().emergencyEnd();
  EXPECT_EQ(calls, (std::vector<std::string>{"Exit+Acc", "closed"}));
}

TEST(Session, TheWishToStopReachesTheComputations) {
  const ShownMessages shown;
  QuInit("TEST", "TEST: MenuBar { MenuButton \"Exit\" Exit }");
  EXPECT_FALSE(XSSTOP());
  QuInterruptSet();
  EXPECT_TRUE(XSSTOP());
  QuInterruptClear();
  std::raise(SIGINT);
  EXPECT_TRUE(XSSTOP());
  QuInterruptClear();
  EXPECT_FALSE(XSSTOP());
}

}  // namespace
}  // namespace korvelt
