// Repairs after inspections. From a repair on the weld is another one: the inspection owns an SN
// model, a crack growth model, a geometry function and a weld effect, which begin as copies of
// those before. Grinding takes thickness away, and so does each later one.
#pragma once

#include <string_view>

#include "app/tables/inspections.h"

namespace korvelt {

enum class RepairType { None = 1, Grind, Other };
std::string_view textOf(RepairType type);
RepairType repairNamed(std::string_view text);  // "Grind"

struct Repair {
  RepairType type = RepairType::None;
  double grindDepth = 0;  // of "Grind"
};
Repair ISPREP(int inspection);
bool isRepaired(int inspection);

// Changes the repair after an inspection. 1 after a recorded error, and nothing has changed: it, or
// a later one, would leave no thickness.
[[nodiscard]] int setISPREP(int inspection, const Repair& repair);

// ---- What holds at a point, or from an inspection on

// The owner of the weld: the last inspection with a repair up to this one, or the point.
int weldOwner(int owner);
// The same before an inspection: the weld that was inspected.
int inspectedWeld(int inspection);

// The record of a table that applies there, such as the stress ranges: of the owner itself, or of
// those before it; noRecord when the point has none either.
int ISPLNK(const AppTable& table, int owner);

// The value of the thickness of the weld there, and its geometry with this thickness.
int thicknessValue(int owner);
PointGeometry ISPGEO(int owner);

}  // namespace korvelt
