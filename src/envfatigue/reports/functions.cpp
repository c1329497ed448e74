#include "envfatigue/reports/functions.h"

#include <algorithm>

#include "base/listing/report_table.h"
#include "base/refusal.h"
#include "database/standard_settings.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/reports/cosine_shares.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

ReportTable startTable() {
  const int textWidth = get(printSettings.page) == PrintSettings::Page::Landscape ? 70 : 40;
  PTNEWP();
  ReportTable table(
      {.name = "WSFUNC",
       .header = {"Wave Spreading Functions"},
       .fields = {{"Name", "Name of the wave spreading function", FieldForm::Text, 8},
                  {"Direction", "Relative wave direction", FieldForm::Fixed, 9, 3},
                  {"Weight", "Weight of the wave direction", FieldForm::Exponent, 10, 3},
                  {"Description", "Description of the wave spreading function", FieldForm::Text,
                   textWidth}}});
  table.headings();
  return table;
}

}  // namespace

Status EFPSPR(const std::string& name, double spacing) {
  SeaFunction function;
  if (EFTFUN(name, function) != Status::Ok) return Status::Failed;
  if (function.type == functionType::cosineSpreading) {
    if (!(spacing > 0 && spacing <= 90))
      return refuseNow("The space between directions must be above 0 and at most 90 degrees. It is",
                       spacing);
    tabulateCosine(function.parameters.at(0), spacing, function);
  }
  const std::size_t points = std::min(function.abscissae.size(), function.ordinates.size());
  ReportTable table = startTable();
  for (std::size_t i = 0; i < points && table.goesOn(); ++i) {
    if (i == 0) {
      PTPCVA(1, name);
      PTPCVA(4, function.texts[0]);
    }
    PTPDVA(2, function.abscissae[i] * degreesPerRadian);
    PTPDVA(3, function.ordinates[i]);
    table.record();
  }
  return table.finish();
}

}  // namespace korvelt
