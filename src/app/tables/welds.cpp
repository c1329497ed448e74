#include "app/tables/welds.h"

#include <algorithm>

#include "app/parameters/values.h"
#include "app/tables/force_data.h"
#include "app/tables/inspections.h"
#include "app/tables/repairs.h"
#include "app/tables/stress_ranges.h"

namespace korvelt {
namespace {

Record<inspections> lastRepairBefore(Record<inspections> inspection) {
  Record<inspections> last;
  for (const Record<inspections> each : inspectionsOf(inspectedPoint(inspection))) {
    if (each == inspection) break;
    if (isRepaired(each)) last = each;
  }
  return last;
}

}  // namespace

Weld weldAt(OwnerRecord owner) {
  Weld weld{.name = ownerName(owner)};
  const OwnerKind kind = ownerKind(owner);
  if (kind == OwnerKind::FatiguePoint) weld.point = Record<fatiguePoints>(owner);
  if (kind != OwnerKind::Inspection) return weld;
  weld.inspection = Record<inspections>(owner);
  weld.point = inspectedPoint(weld.inspection);
  weld.repair = isRepaired(weld.inspection) ? weld.inspection : lastRepairBefore(weld.inspection);
  return weld;
}

Weld inspectedWeld(Record<inspections> inspection) {
  const Record<inspections> repair = lastRepairBefore(inspection);
  return weldAt(repair != noRecord ? OwnerRecord(repair) : inspectedPoint(inspection));
}

std::vector<Record<inspections>> laterInspections(const Weld& weld) {
  std::vector<Record<inspections>> all = inspectionsOf(weld.point);
  if (weld.isFromInspection()) {
    const auto own = std::ranges::find(all, weld.inspection);
    all.erase(all.begin(), own == all.end() ? own : own + 1);
  }
  return all;
}

std::vector<Weld> withLaterInspections(const Weld& weld) {
  std::vector<Weld> all{weld};
  for (const Record<inspections> each : laterInspections(weld)) all.push_back(weldAt(each));
  return all;
}

std::string descriptionOf(const Weld& weld) {
  return weld.isFromInspection() ? inspectionDescription(weld.inspection)
                                 : pointDescription(weld.point);
}

int ISPLNK(const AppTable& table, const Weld& weld) {
  const int record = table.of(weld.madeAt());
  // After a repair, stress ranges and forces without a type are those from before.
  constexpr int none = 1;
  const bool goesOn = (&table == &stressRanges || &table == &forceData) &&
                      (record == noRecord || table.is(record, none));
  return goesOn && weld.repair != noRecord ? ISPLNK(table, inspectedWeld(weld.repair)) : record;
}

int thicknessValue(const Weld& weld) {
  return weld.repair != noRecord ? weld.repair.value("Thick") : weld.point.value("Thick");
}

PointGeometry ISPGEO(const Weld& weld) {
  PointGeometry geometry = FAPGEO(weld.point);
  if (const int value = thicknessValue(weld); value != noRecord)
    geometry.thickness = SDVVAL(value).value;
  return geometry;
}

}  // namespace korvelt
