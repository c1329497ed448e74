#include "envfatigue/reports/functions.h"

#include <algorithm>
#include <numbers>

#include "base/listing/print_table.h"
#include "base/messages.h"
#include "database/settings.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/reports/cosine_shares.h"
#include "envfatigue/reports/table_start.h"

namespace korvelt {
namespace {

constexpr std::string_view table = "WSFUNC";
constexpr double degreesPerRadian = 180 / std::numbers::pi;

int startTable() {
  constexpr int landscape = 1;
  PTNEWP();
  (void)PTDELT(table);  // its width depends on the page
  PTDEFT(table, Placement::Columns);
  PTTHDR("Wave Spreading Functions");
  PTDFLD({"Name", "Name of the wave spreading function", FieldForm::Text, 8});
  PTDFLD({"Direction", "Relative wave direction", FieldForm::Fixed, 9, 3});
  PTDFLD({"Weight", "Weight of the wave direction", FieldForm::Exponent, 10, 3});
  PTDFLD({"Description", "Description of the wave spreading function", FieldForm::Text,
          DAGEIC("PRINT ORIENT") == landscape ? 70 : 40});
  if (const int status = PTTEND()) return status;
  if (const int status = PTACTV(table)) return status;
  return PTNPAG(PageStep::ColumnHeadings);
}

}  // namespace

int EFPSPR(const std::string& name, double spacing) {
  SeaFunction function;
  if (EFTFUN(name, function) != 0) return 1;
  if (function.type == functionType::cosineSpreading) {
    if (!(spacing > 0 && spacing <= 90)) {
      line("The space between directions must be above 0 and at most 90 degrees. It is", spacing);
      MSGUSE(2);
      return 1;
    }
    tabulateCosine(function.parameters.at(0), spacing, function);
  }
  const std::size_t points = std::min(function.abscissae.size(), function.ordinates.size());
  int status = startTable();
  for (std::size_t i = 0; i < points && status == 0 && !PTPEND(); ++i) {
    if (i == 0) {
      PTPCVA(1, name);
      PTPCVA(4, function.texts[0]);
    }
    PTPDVA(2, function.abscissae[i] * degreesPerRadian);
    PTPDVA(3, function.ordinates[i]);
    status = PTWREC();
  }
  return endOfReport("EFPSPR", status);
}

}  // namespace korvelt
