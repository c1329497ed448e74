// The weld at a fatigue point, as analyses, dialogs and reports look at it: from its beginning, or
// from an inspection on. Whoever starts one of these finds the weld once and hands it on:
//
//   const Weld weld = weldAt(fatiguePoints.find("W1"));
//   if (SNMANF(RunMode::Probabilistic, weld) != 0) return 1;
#pragma once

#include <string>
#include <vector>

#include "app/tables/fatigue_points.h"

namespace korvelt {

struct Weld {
  OwnerKind kind = OwnerKind::None;
  std::string name = {};  // of the fatigue point, or of the inspection
  int record = noRecord;  // the same
  int point = noRecord;
  // Where it became what it is: the last inspection with a repair up to this one, or the point.
  // This record owns its models.
  int madeAt = noRecord;

  bool isFromInspection() const { return kind == OwnerKind::Inspection; }
};
Weld weldAt(int owner);  // of kind None when it is neither a point nor an inspection

// The weld that was inspected: what came before the repair.
Weld inspectedWeld(int inspection);

// The same weld, followed by how it is from each later inspection on.
std::vector<Weld> withLaterInspections(const Weld& weld);

std::string descriptionOf(const Weld& weld);  // by the engineer; may be blank

// The record of a table that applies to the weld, such as the stress ranges: its own, or of those
// before it; noRecord when the point has none either.
int ISPLNK(const AppTable& table, const Weld& weld);

// The value of its thickness, and its geometry with this thickness.
int thicknessValue(const Weld& weld);
PointGeometry ISPGEO(const Weld& weld);

}  // namespace korvelt
