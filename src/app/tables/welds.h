// The weld at a fatigue point, as analyses, dialogs and reports look at it: from its beginning, or
// from an inspection on. Whoever starts one of these finds the weld once and hands it on:
//
//   const Weld weld = weldAt(recordNamed<fatiguePoints>("W1"));
//   if (SNMANF(RunMode::Probabilistic, weld) != Status::Ok) return Status::Failed;
#pragma once

#include <string>
#include <vector>

#include "app/tables/fatigue_points.h"

namespace korvelt {

struct Weld {
  std::string name = {};  // of the fatigue point, or of the inspection
  Record<fatiguePoints> point = {};
  Record<inspections> inspection = {};  // from which on; or none
  // The last one with a repair up to then, which made it a new weld; or none.
  Record<inspections> repair = {};

  bool isFromInspection() const { return inspection != noRecord; }
  OwnerRecord record() const { return isFromInspection() ? OwnerRecord(inspection) : point; }
  // The owner of its models.
  OwnerRecord madeAt() const { return repair != noRecord ? OwnerRecord(repair) : point; }
};
Weld weldAt(OwnerRecord owner);  // without a point when there is no such owner

// The weld that was inspected: what came before the repair.
Weld inspectedWeld(Record<inspections>);

// The inspections behind the one from which on we look; the same weld, followed by how it is from
// each of them on.
std::vector<Record<inspections>> laterInspections(const Weld& weld);
std::vector<Weld> withLaterInspections(const Weld& weld);

std::string descriptionOf(const Weld& weld);  // by the engineer; may be blank

// The record of a table that applies to the weld, such as the stress ranges: its own, or of those
// before it; none when the point has none either.
int ISPLNK(const AppTable& table, const Weld& weld);
template <const AppTable& table>
Record<table> ISPLNK(const Weld& weld) {
  return Record<table>(ISPLNK(table, weld));
}

// The value of its thickness, and its geometry with this thickness.
int thicknessValue(const Weld& weld);
PointGeometry ISPGEO(const Weld& weld);

}  // namespace korvelt
