// What the methods have written about how they went.
#include "engine/basis/run_history.h"
#include "enginedesk/reports/result_reports.h"

namespace korvelt {

Status RPINTM() {
  ReportTable table(
      {.name = "INTMED", .header = {"INTERMEDIATE RESULTS"}, .fields = {{"F1", "Dummy"}}});
  PTTOPT(false, false);
  table.space();
  RPHDOT(table, currentResult());
  table.space();
  const std::vector<std::string> lines = historyLines();
  if (lines.empty()) table.line("No intermediate results stored for selected result");
  for (const std::string& line : lines) {
    if (!table.goesOn()) break;
    table.line(line);
  }
  if (!lines.empty()) table.space();
  return table.finish();
}

}  // namespace korvelt
