// Inspections of fatigue points: when a point was inspected, what was seen of a crack, and which
// repair followed (repairs.h). The numbers are parameters, which may be uncertain: "Depth" and
// "Length" of the crack, "Time", "Grind" and "Thick". Points and inspections share one name space.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/parameters/service_life.h"
#include "app/tables/fatigue_points.h"
#include "base/status.h"

namespace korvelt {

struct Weld;

extern const AppTable inspections;

inline constexpr std::size_t mostInspections = 20;  // of a point

struct NewInspection {
  std::string name, description = {};
  Record<fatiguePoints> point = {};
  double time = 0;
};
// Creates an inspection at which nothing was observed. Failed after a recorded error; nothing is
// left behind then.
Status ISPNEW(const NewInspection& given, Record<inspections>& record);

// Deletes an inspection with everything that belongs to it, also in the engine. Failed after a
// recorded error.
Status ISPDEL(Record<inspections>&);

Record<fatiguePoints> inspectedPoint(Record<inspections>);
std::string inspectionDescription(Record<inspections>);
double ISPTIM(Record<inspections>);
// Failed after a recorded error when an inspection would not be inside such a service life.
Status checkInspections(const ServiceLife& life);
// The same for those of one point, and when they are in another order than they were created for:
// variables of the engineer's own can stand for their times, and change.
Status checkInspections(Record<fatiguePoints> point);

// ---- What was seen, of the depth and of the full length of a crack

enum class CrackSize { Depth, Length };
inline constexpr CrackSize crackSizes[] = {CrackSize::Depth, CrackSize::Length};

enum class Finding { NotObserved = 1, NoCrack, Crack, GreaterThan, EqualTo, LessThan };
constexpr bool needsCurve(Finding finding) {
  return finding == Finding::NoCrack || finding == Finding::Crack;
}
constexpr bool needsSize(Finding finding) { return finding > Finding::Crack; }
// Of a text such as "Greater Than", in which dialogs name them.
Finding findingNamed(std::string_view text);

struct Observation {
  Finding finding = Finding::NotObserved;
  // The variable with the probability of detection; blank when it does not exist any more.
  std::string curve = {};
  double size = 0;  // that was measured
};
Observation ISPOBS(Record<inspections>, CrackSize size);
Status setISPOBS(Record<inspections>, CrackSize size, const Observation& seen);

// The size that no crack in a weld reaches, and what of the weld limits it. One through a plate
// grows along its width. 0: the frame does not tell it.
struct CrackRoom {
  double size;
  std::string_view limit;
};
CrackRoom roomForCrack(const Weld& weld, CrackSize size);

// ---- What belongs to an inspection in the engine, beside its analyses (analysisName)
enum class InspectionObject {
  DepthSeen,   // the event that the depth was such as it was observed, and its variable
  LengthSeen,  // the same for the length
  AllSeen,     // the event that all was as observed until then
  DepthCurve,  // the least depth that was detectable: each inspection has its own
  LengthCurve,
  GroundThickness
};
std::string objectName(Record<inspections>, InspectionObject object);

// Deletes the events of what was seen there and later. The next analysis makes them anew.
void forgetObservations(Record<inspections>);

// Installs the definitions of the parameters, and the usual detection curves.
Status ISPINI();

}  // namespace korvelt
