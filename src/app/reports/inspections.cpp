#include "app/reports/inspections.h"

#include "app/parameters/values.h"
#include "app/reports/point_rows.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/force_data.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/repairs.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/weld_effects.h"
#include "base/listing/print_table.h"
#include "base/messages.h"
#include "base/text.h"
#include "base/trace.h"

namespace korvelt {
namespace {

int startTable() {
  PTNEWP();
  if (PTDEFT("PRTISP", Placement::Columns)) {
    PTTHDR("Inspection Description");
    PTDFLD({"Inspectn", "Name of the Inspection", FieldForm::Text, 8});
    PTDFLD({"Contents", "Contents", FieldForm::Text, 16});
    PTDFLD({"Value", "Value", FieldForm::Text, 53});
    if (const int status = PTTEND()) return status;
  }
  if (const int status = PTACTV("PRTISP")) return status;
  PTWNOM();
  PTWLIN();
  return PTNPAG(PageStep::ColumnHeadings);
}

// "5 (Unc: Medium)"
std::string sizeWithUncertainty(int inspection, std::string_view parameter) {
  const int value = inspections.value(inspection, parameter);
  if (value == noRecord) return "unknown";
  return CSDBLT(SDVVAL(value).value) + " (Unc: " + SDVTXT(value, ValueText::Uncertainty) + ")";
}

std::string textOf(int inspection, CrackSize size) {
  const Observation seen = ISPOBS(inspection, size);
  const std::string curve = seen.curve.empty() ? "deleted" : seen.curve;
  const std::string measured =
      sizeWithUncertainty(inspection, size == CrackSize::Depth ? "Depth" : "Length");
  switch (seen.finding) {
    case Finding::NoCrack:
      return "No crack found. POD curve: " + curve;
    case Finding::Crack:
      return "Crack of unknown size found. POD curve: " + curve;
    case Finding::GreaterThan:
      return "Crack size is greater than " + measured;
    case Finding::EqualTo:
      return "Crack size is equal to " + measured;
    case Finding::LessThan:
      return "Crack size is less than " + measured;
    default:
      return "Not observed";
  }
}

std::string textOfRepair(int inspection) {
  switch (ISPREP(inspection).type) {
    case RepairType::Grind:
      return "Grind repair to depth " + sizeWithUncertainty(inspection, "Grind");
    case RepairType::Other:
      return "General repair performed";
    default:
      return "Not performed";
  }
}

void printInspection(int inspection) {
  PointRows rows(inspections.name(inspection));
  rows.add("Type", "Inspection of fatigue point " + ownerName(inspectedPoint(inspection)) +
                       " at time " + CSDBLT(ISPTIM(inspection)));
  const std::string description = ownerDescription(inspection);
  if (!CsIsBlank(description) && !CsEqualNc(description, "None")) {
    rows.add("Description", description);
  }
  rows.add("Crack Depth", textOf(inspection, CrackSize::Depth));
  rows.add("Crack length", textOf(inspection, CrackSize::Length));
  rows.add("Repair", textOfRepair(inspection));
  FSIPRI(rows, forceData.of(inspection));
  STRPRI(rows, stressRanges.of(inspection));
  SNMPRI(rows, snModels.of(inspection));
  CGMPRI(rows, crackGrowthModels.of(inspection));
  CGFPRI(rows, geometryFunctions.of(inspection));
  CGWPRI(rows, weldEffects.of(inspection));
}

}  // namespace

int ISPPRI(const std::vector<int>& all) {
  const Traced trace("ISPPRI", all.size());
  int status = startTable();
  for (std::size_t i = 0; i < all.size() && status == 0 && !PTPEND(); ++i) {
    if (i > 0) PTWLIN();
    printInspection(all[i]);
  }
  if (status == 0 && !PTPEND()) status = PTWLIN();
  if (status == 0) return 0;
  line(PTMTXT(status));
  line("Print of Inspections failed");
  return failed("ISPPRI");
}

}  // namespace korvelt
