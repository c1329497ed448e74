#include "app/reports/fatigue_points.h"

#include "app/reports/point_rows.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/force_data.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/inspections.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/weld_effects.h"
#include "base/listing/print_table.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/text.h"
#include "base/trace.h"

namespace korvelt {
namespace {

int startTable() {
  PTNEWP();
  if (PTDEFT("PRTFAP", Placement::Columns)) {
    PTTHDR("Fatigue point Description");
    PTDFLD({"FatigPnt", "Name of the Fatigue point", FieldForm::Text, 8});
    PTDFLD({"Contents", "Contents", FieldForm::Text, 20});
    PTDFLD({"Value", "Value", FieldForm::Text, 49});
    if (const int status = PTTEND()) return status;
  }
  if (const int status = PTACTV("PRTFAP")) return status;
  PTWNOM();
  PTWLIN();
  return PTNPAG(PageStep::ColumnHeadings);
}

void printPoint(int point) {
  PointRows rows(fatiguePoints.name(point));
  rows.add("Type", fatiguePoints.typeDescription(point));
  const std::string description = pointDescription(point);
  if (!CsIsBlank(description) && !CsEqualNc(description, "None")) {
    rows.add("Description", description);
  }
  if (const std::string place = placeOf(point); !place.empty()) rows.add("Position", place);
  const int diameter = fatiguePoints.value(point, "ODiam");
  rows.addValue("Outer Diam", diameter);
  rows.addValue(diameter == noRecord ? "Width" : "Eqv. Width", fatiguePoints.value(point, "Width"));
  rows.addValue("Thickness", fatiguePoints.value(point, "Thick"));

  const auto [target, value] = FAPTAR(point);
  rows.add("Target " + target, target.empty() ? "Not assigned" : CSDBLT(value));
  const std::string quality = inspectionQuality(point);
  rows.add("Insp. Qual.", quality.empty()
                              ? "Not assigned"
                              : (quality[0] == 'L' ? "Length POD curve: " : "Depth POD curve: ") +
                                    quality.substr(1));
  const std::vector<int> all = inspectionsOf(point);
  if (all.empty()) rows.add("Inspection", "None performed");
  for (const int each : all) {
    rows.add("Inspection", padded(ownerName(each), 9) + "at time " + CSDBLT(ISPTIM(each)));
  }

  FSIPRI(rows, forceData.of(point));
  STRPRI(rows, stressRanges.of(point));
  SNMPRI(rows, snModels.of(point));
  CGMPRI(rows, crackGrowthModels.of(point));
  CGFPRI(rows, geometryFunctions.of(point));
  CGWPRI(rows, weldEffects.of(point));
}

}  // namespace

int FAPPRI(const std::vector<int>& points) {
  const Traced trace("FAPPRI", points.size());
  int status = startTable();
  for (std::size_t i = 0; i < points.size() && status == 0 && !PTPEND(); ++i) {
    if (i > 0) PTWLIN();
    printPoint(points[i]);
  }
  if (status == 0 && !PTPEND()) status = PTWLIN();
  if (status == 0) return 0;
  line(PTMTXT(status));
  line("Print of Fatigue points failed");
  return failed("FAPPRI");
}

}  // namespace korvelt
