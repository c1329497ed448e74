#include "app/trace.h"

#include <gtest/gtest.h>

#include <functional>

#include "app/dialog_callback.h"
#include "base/messages.h"
#include "base/options.h"
#include "support/shown_messages.h"
#include "support/temporary_folder.h"

namespace korvelt {
namespace {

TEST(Trace, Lines) {
  const std::vector<std::string> names{"A1", "B2"};
  const struct {
    std::function<void(Trace)> write;
    std::string call, exit;
  } lines[] = {
      {[](Trace when) { KRVTRA(when, "KRVCLS"); }, "CALL KRVCLS(')", "EXIT KRVCLS"},
      {[](Trace when) { KRVTRI(when, "CMNINI", "NEW"); }, "CALL CMNINI('NEW')", "EXIT CMNINI"},
      {[&](Trace when) { KRVTRL(when, "FAPLST", "FAPall", names); }, "CALL FAPLST('FAPall')",
       "EXIT FAPLST : 2 A1 B2"},
      {[](Trace when) { KRVTRT(when, "FSITXT", "GET", "TYPE", 81, "SCF"); },
       "CALL FSITXT('GET','TYPE',81)", "EXIT FSITXT : 81 TYPE = SCF"},
      {[](Trace when) { KRVTRT(when, "FSITXT", "PUT", "TYPE", 81, "SCF"); },
       "CALL FSITXT('PUT','TYPE',81,'SCF')", "EXIT FSITXT"},
      {[](Trace when) { KRVTRO(when, "FSIOWN", "FSI", 81, "JOINT4", 161); },
       "CALL FSIOWN('FSI','JOINT4')", "EXIT FSIOWN :81"},
      {[](Trace when) { KRVTRO(when, "FSIOWN", "OWN", 81, "", 161); }, "CALL FSIOWN('OWN',81)",
       "EXIT FSIOWN :161"},
      {[](Trace when) { KRVTRS(when, "CMNSDV", "GET", 0, "LifeEnd", 25); },
       "CALL CMNSDV('GET',0,'LifeEnd')", "EXIT CMNSDV : 0 25.0"},
      {[](Trace when) { KRVTRS(when, "CMNSDV", "PUT", 0, "LifeEnd", 25); },
       "CALL CMNSDV('PUT',0,'LifeEnd',25.0)", "EXIT CMNSDV : 0"},
      {[](Trace when) {
         KRVTRF(when, "LSISNM",
                {.group = "TIM",
                 .keyword = "OPTMENU",
                 .requested = 2,
                 .alternative = 3,
                 .options = 4,
                 .arguments = 5});
       },
       "CALL LSISNM('TIM','OPTMENU',2,3,NFOP:4,NARG:5)", "EXIT LSISNM : NFOP 4 NARG 5"},
  };
  traceRoutines(TraceChoice::All);
  for (const auto& line : lines) {
    testing::internal::CaptureStdout();
    line.write(Trace::Call);
    line.write(Trace::Exit);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), " " + line.call + "\n " + line.exit + "\n");
  }
}

TEST(Trace, OptionsChooseRoutinesAndFile) {
  TemporaryFolder folder;
  std::filesystem::create_directory("traces");
  UtCmdLine("test", "/KRVTRC='fap,isp CGMANXY' /KRVDBG='traces/faults'");
  startTrace();
  EXPECT_TRUE(KRVTRQ("FAPNEW") && KRVTRQ("XISPDE") && KRVTRQ("CGMANX"));
  EXPECT_FALSE(KRVTRQ("SNMANX"));
  KRVTRA(Trace::Call, "FAPDTB");
  KRVTRA(Trace::Exit, "FAPDTB");
  EXPECT_EQ(readFile("traces/FAULTS"), " CALL FAPDTB(')\n EXIT FAPDTB\n");
}

// A traced routine doesn't swallow the message that its caller has begun.
TEST(Trace, AsMessages) {
  ShownMessages shown;
  traceRoutines(TraceChoice::All);
  traceTo(TraceOutput::Messages);
  MSGPUT("Cannot store");
  KRVTRA(Trace::Call, "CMNSDV");
  MSGTXT(1, "the value");
  MSGUSE(4);
  ASSERT_EQ(shown.size(), 2u);
  EXPECT_EQ(shown.at(0).text, "      CALL CMNSDV(')\n");
  EXPECT_EQ(shown.at(1).text, " **** Cannot store the value\n");
}

TEST(DialogCallback, UnknownActionsAndMissingValues) {
  ShownMessages shown;
  const auto callback = [](std::string_view action) {
    return dialogCallback("CMNDFX", action, [](DialogCall& call) {
      float start = 0;
      if (!call.has("+Acc")) return call.unknownAction();
      return call.get("StrT", "Start of service life", start) ? 0 : 1;
    });
  };
  EXPECT_EQ(callback("Def+Upd"), 1);
  EXPECT_EQ(callback("Def+Acc"), 1);
  XSPREA("StrT", 5);
  EXPECT_EQ(callback("Def+Acc"), 0);
  ASSERT_EQ(shown.size(), 2u);
  EXPECT_EQ(shown.at(0).text, " **** CMNDFX cannot handle action text: Def+Upd\n");
  EXPECT_EQ(shown.at(1).text, " **** No Start of service life specified\n");
  EXPECT_FALSE(MSGERR());
}

}  // namespace
}  // namespace korvelt
