#include "app/reports/fatigue_points.h"

#include "app/reports/point_rows.h"
#include "app/tables/inspections.h"
#include "base/text.h"
#include "base/trace.h"

namespace korvelt {
namespace {

constexpr OwnerTable table{.name = "PRTFAP",
                           .heading = "Fatigue point Description",
                           .owner = "FatigPnt",
                           .explanation = "Name of the Fatigue point",
                           .contentsWidth = 20,
                           .valueWidth = 49,
                           .things = "Fatigue points"};

void addPoint(PointRows& rows, OwnerRecord owner) {
  const Record<fatiguePoints> point(owner);
  rows.add("Type", point.typeDescription());
  addDescription(rows, pointDescription(point));
  if (const std::string place = placeOf(point); !place.empty()) rows.add("Position", place);
  const int diameter = point.value("ODiam");
  rows.addValue("Outer Diam", diameter);
  rows.addValue(diameter == noRecord ? "Width" : "Eqv. Width", point.value("Width"));
  rows.addValue("Thickness", point.value("Thick"));

  const auto [target, value] = FAPTAR(point);
  rows.add("Target " + target, target.empty() ? "Not assigned" : CSDBLT(value));
  const std::string quality = inspectionQuality(point);
  rows.add("Insp. Qual.", quality.empty()
                              ? "Not assigned"
                              : (quality[0] == 'L' ? "Length POD curve: " : "Depth POD curve: ") +
                                    quality.substr(1));
  const std::vector<Record<inspections>> all = inspectionsOf(point);
  if (all.empty()) rows.add("Inspection", "None performed");
  for (const Record<inspections> each : all)
    rows.add("Inspection", padded(each.name(), 9) + "at time " + CSDBLT(ISPTIM(each)));
  addOwnedRecords(rows, point);
}

}  // namespace

Status FAPPRI(const std::vector<Record<fatiguePoints>>& points) {
  const Traced trace("FAPPRI", points.size());
  return printOwners(table, {points.begin(), points.end()}, addPoint);
}

}  // namespace korvelt
