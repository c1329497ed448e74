#include "app/common/table_trace.h"

#include <gtest/gtest.h>

#include <functional>

#include "base/trace.h"

namespace korvelt {
namespace {

TEST(TableTrace, Lines) {
  const std::vector<std::string> names{"A1", "B2"};
  const struct {
    std::function<void(Trace)> write;
    std::string call, exit;
  } lines[] = {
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

}  // namespace
}  // namespace korvelt
