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

void addPoint(PointRows& rows, int point) {
  rows.add("Type", fatiguePoints.typeDescription(point));
  addDescription(rows, pointDescription(point));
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
  for (const int each : all)
    rows.add("Inspection", padded(inspections.name(each), 9) + "at time " + CSDBLT(ISPTIM(each)));
  addOwnedRecords(rows, point);
}

}  // namespace

int FAPPRI(const std::vector<int>& points) {
  const Traced trace("FAPPRI", points.size());
  return printOwners(table, points, addPoint);
}

}  // namespace korvelt
