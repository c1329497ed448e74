#include "base/trace.h"

#include <gtest/gtest.h>

#include "base/messages.h"
#include "base/options.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

enum class Request { Life = 3 };

int traced(bool early) {
  Traced trace("FAPPRB", Request::Life, "JOINT4", 81, 2.5);
  if (early) return 1;
  return 0;
}

TEST(Trace, EveryWayOutIsWritten) {
  traceRoutines(TraceChoice::All);
  for (const bool early : {true, false}) {
    testing::internal::CaptureStdout();
    traced(early);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              " CALL FAPPRB(3,'JOINT4',81,2.5)\n EXIT FAPPRB\n");
  }
  traceRoutines(TraceChoice::None);
  testing::internal::CaptureStdout();
  traced(false);
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
}

TEST(Trace, OptionsChooseRoutinesAndFile) {
  TemporaryFolder folder;
  std::filesystem::create_directory("traces");
  UtCmdLine("test", "/KRVTRC='fap,isp CGMANXY' /KRVDBG='traces/faults'");
  startTrace();
  EXPECT_TRUE(KRVTRQ("FAPNEW") && KRVTRQ("XISPDE") && KRVTRQ("CGMANX"));
  EXPECT_FALSE(KRVTRQ("SNMANX"));
  { Traced trace("FAPDTB"); }
  EXPECT_EQ(readFile("traces/FAULTS"), " CALL FAPDTB(')\n EXIT FAPDTB\n");
}

// A traced routine doesn't swallow the message that its caller has begun.
TEST(Trace, AsMessages) {
  ShownMessages shown;
  traceRoutines(TraceChoice::All);
  traceTo(TraceOutput::Messages);
  MSGPUT("Cannot store");
  writeTrace("CALL CMNSDV");
  MSGTXT(1, "the value");
  MSGUSE(Level::Error);
  ASSERT_EQ(shown.size(), 2u);
  EXPECT_EQ(shown.at(0).text, "      CALL CMNSDV\n");
  EXPECT_EQ(shown.at(1).text, " **** Cannot store the value\n");
}

}  // namespace
}  // namespace korvelt
