#include "envfatigue/reports/table_start.h"

#include "base/listing/print_table.h"
#include "base/messages.h"

namespace korvelt {

int startListing(std::string_view table) {
  if (const int status = PTACTV(table)) return status;
  PTWNOM();
  PTWLIN();
  return PTNPAG(PageStep::ColumnHeadings);
}

int endOfReport(std::string_view routine, int status) {
  if (status == 0 || PTPEND()) return 0;
  line(PTMTXT(status));
  return failed(routine);
}

}  // namespace korvelt
