// Fatigue points: the welded details whose life is computed. A point owns one record of each other
// table here, which are made with it. A tube has the parameters "ODiam" and "Thick", a plate
// "Width" and "Thick".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/structure/hot_spots.h"
#include "app/tables/app_table.h"
#include "base/status.h"

namespace korvelt {

extern const AppTable fatiguePoints;

enum class PointType { Tube = 1, Plate, Member, Chord, Brace };  // the last three are in the frame

struct NewPoint {
  std::string name, description = {};
  PointType type = PointType::Plate;
  double width = 0;  // of a plate, or the outer diameter of a tube
  double thickness = 0;
  HotSpot hotspot = {};  // in the frame, which has the dimensions
};
// Creates a point with all its records. One in the frame takes from it what it can; messages tell
// what is missing. Failed after a recorded error; nothing is left behind then.
Status FAPNEW(const NewPoint& point, Record<fatiguePoints>& record);

// Deletes a point with everything that belongs to it, also in the engine. Failed after a recorded
// error: it still has inspections.
Status FAPDEL(Record<fatiguePoints>&);

// 0 where the point has no such value.
struct PointGeometry {
  double outerDiameter = 0, thickness = 0, width = 0;

  // The length along which a crack can grow.
  double crackWidth() const { return outerDiameter > 0 ? 3.14 * outerDiameter : width; }
};
PointGeometry FAPGEO(Record<fatiguePoints>);

// What the analyses of a point are called in the engine: their variables, events and results.
enum class PointAnalysis { SnLife, SnFailure, CgLife, CgFailure };
constexpr bool isLife(PointAnalysis analysis) {
  return analysis == PointAnalysis::SnLife || analysis == PointAnalysis::CgLife;
}
std::string analysisName(std::string_view owner, PointAnalysis analysis);
// Deletes them all.
void deleteAnalyses(std::string_view owner);

std::string pointDescription(Record<fatiguePoints>);

// Where a point lies in the frame; nothing for one that doesn't. And the same for people: "Joint
// J12, Brace B7, Hotspot 2 in Chord".
std::optional<HotSpot> hotSpotOf(Record<fatiguePoints>);
std::string placeOf(Record<fatiguePoints>);

// How reliable it must stay: "Lifetime Reliability", "Annual Probability" ... Blank: not assigned.
struct TargetReliability {
  std::string type = {};
  double value = 0;
};
TargetReliability FAPTAR(Record<fatiguePoints>);
void setFAPTAR(Record<fatiguePoints>, const TargetReliability& target);

// How well it is inspected: "D" (depth) or "L" (length), and the name of the variable that is the
// probability of detection. Blank: not assigned.
std::string inspectionQuality(Record<fatiguePoints>);
void setInspectionQuality(Record<fatiguePoints>, std::string_view quality);

// At all points. Without a new name it is deleted, and those that had it are told.
void renameDetectionCurve(std::string_view name, std::string_view newName);

// In the order of their times.
std::vector<Record<inspections>> inspectionsOf(Record<fatiguePoints>);
Status setInspectionsOf(Record<fatiguePoints>, const std::vector<Record<inspections>>& all);

}  // namespace korvelt
