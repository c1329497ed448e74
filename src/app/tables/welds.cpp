#include "app/tables/welds.h"

#include "app/parameters/values.h"
#include "app/tables/force_data.h"
#include "app/tables/inspections.h"
#include "app/tables/repairs.h"
#include "app/tables/stress_ranges.h"

namespace korvelt {
namespace {

int lastRepairBefore(int inspection) {
  const int point = inspectedPoint(inspection);
  int madeAt = point;
  for (const int each : inspectionsOf(point)) {
    if (each == inspection) break;
    if (isRepaired(each)) madeAt = each;
  }
  return madeAt;
}

}  // namespace

Weld weldAt(int owner) {
  Weld weld{.kind = ownerKind(owner),
            .name = ownerName(owner),
            .record = owner,
            .point = owner,
            .madeAt = owner};
  if (weld.isFromInspection()) {
    weld.point = inspectedPoint(owner);
    if (!isRepaired(owner)) weld.madeAt = lastRepairBefore(owner);
  }
  return weld;
}

Weld inspectedWeld(int inspection) { return weldAt(lastRepairBefore(inspection)); }

std::vector<Weld> withLaterInspections(const Weld& weld) {
  std::vector<Weld> all{weld};
  for (const int each : laterInspections(weld.record)) all.push_back(weldAt(each));
  return all;
}

std::string descriptionOf(const Weld& weld) {
  return weld.isFromInspection() ? inspectionDescription(weld.record)
                                 : pointDescription(weld.point);
}

int ISPLNK(const AppTable& table, const Weld& weld) {
  const int record = table.of(weld.madeAt);
  // After a repair, stress ranges and forces without a type are those from before.
  constexpr int none = 1;
  const bool goesOn = (&table == &stressRanges || &table == &forceData) &&
                      (record == noRecord || table.is(record, none));
  return goesOn && weld.madeAt != weld.point ? ISPLNK(table, inspectedWeld(weld.madeAt)) : record;
}

int thicknessValue(const Weld& weld) {
  return (weld.madeAt == weld.point ? fatiguePoints : inspections).value(weld.madeAt, "Thick");
}

PointGeometry ISPGEO(const Weld& weld) {
  PointGeometry geometry = FAPGEO(weld.point);
  if (const int value = thicknessValue(weld); value != noRecord)
    geometry.thickness = SDVVAL(value).value;
  return geometry;
}

}  // namespace korvelt
