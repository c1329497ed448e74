#include "envfatigue/reports/table_start.h"

#include "base/listing/print_table.h"
#include "base/messages.h"
#include "database/settings.h"

namespace korvelt {

void tellOnScreen(const std::vector<std::string>& lines) {
  constexpr int screen = 1;
  if (lines.empty() || DAGEIC("PRINT DESTIN") != screen) return;
  PTWLIN();
  for (const std::string& line : lines) PTWLIN(line);
}

int startListing(std::string_view table, const std::vector<std::string>& onScreen) {
  if (const int status = PTACTV(table)) return status;
  PTWNOM();
  tellOnScreen(onScreen);
  PTWLIN();
  return PTNPAG(PageStep::ColumnHeadings);
}

int endOfReport(std::string_view routine, int status) {
  if (status == 0 || PTPEND()) return 0;
  line(PTMTXT(status));
  return failed(routine);
}

}  // namespace korvelt
