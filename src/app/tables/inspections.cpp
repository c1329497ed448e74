#include "app/tables/inspections.h"

#include <algorithm>
#include <cmath>

#include "app/common/pending_message.h"
#include "app/parameters/engine_objects.h"
#include "app/parameters/service_life.h"
#include "app/parameters/values.h"
#include "app/tables/calibrations.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/detection_curves.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/force_data.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/repairs.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/usual_levels.h"
#include "app/tables/weld_effects.h"
#include "app/tables/welds.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "base/trace.h"
#include "engine/objects/values.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

constinit const struct : TableDefinition {
  Field<std::string> description{*this, "DES", kind::text(50), "Description of the Inspection"};
  Field<int> point{*this, "FAP", "Record number of the inspected fatigue point"};
  Field<std::string> depthFinding{*this, "DTY", kind::text(16), "Type of depth inspection"};
  Field<int> depthCurve{*this, "DPD", "Record number of the depth POD variable"};
  Field<std::string> lengthFinding{*this, "LTY", kind::text(16), "Type of length inspection"};
  Field<int> lengthCurve{*this, "LPD", "Record number of the length POD variable"};
  Field<std::string> repair{*this, "REP", kind::text(16), "Type of repair"};
} table{{"ISP", "Inspection"}};

constexpr UncertaintyChoice medium{Uncertainty::Medium};
constexpr UncertaintyLevels levelsOfTime{.deviation = {0.05, 0.1, 0.2}, .cov = {}};

constexpr ParameterDescription parameters[] = {
    {.name = "Depth",
     .description = "Depth of crack at inspection",
     .levels = usualLevels,
     .uncertainty = medium,
     .optimisation = aboveZero},
    {.name = "Length",
     .description = "Length of crack at inspection",
     .levels = usualLevels,
     .uncertainty = medium,
     .optimisation = aboveZero},
    {.name = "Grind",
     .description = "Depth of grind at inspection",
     .levels = usualLevels,
     .uncertainty = medium,
     .optimisation = aboveZero},
    {.name = "Time", .description = "Time of inspection", .levels = levelsOfTime},
    {.name = "Thick", .description = "Thickness after repair", .levels = usualLevels}};

constexpr std::string_view findings[] = {"Not Observed", "No Crack Found", "Unknown",
                                         "Greater Than", "Equal To",       "Less Than"};
std::string_view textOf(Finding finding) { return findings[static_cast<int>(finding) - 1]; }

// Where the observation of one size lies.
struct Direction {
  std::string_view name;  // also of the parameter
  const Field<std::string>& finding;
  const Field<int>& curve;
  InspectionObject detectable;
};
const Direction& directionOf(CrackSize size) {
  static constexpr Direction depth{"Depth", table.depthFinding, table.depthCurve,
                                   InspectionObject::DepthCurve};
  static constexpr Direction length{"Length", table.lengthFinding, table.lengthCurve,
                                    InspectionObject::LengthCurve};
  return size == CrackSize::Depth ? depth : length;
}

// ---- The inspections of a point, in the order of their times

void takeFromPoint(Record<inspections> inspection) {
  const Record<fatiguePoints> point = inspectedPoint(inspection);
  std::vector<Record<inspections>> others = inspectionsOf(point);
  std::erase(others, inspection);
  (void)setInspectionsOf(point, others);  // shorter than before: there is room
}

Status addToPoint(Record<inspections> inspection) {
  const Record<fatiguePoints> point = inspectedPoint(inspection);
  const double time = ISPTIM(inspection);
  const std::string name = inspection.name();
  std::vector<Record<inspections>> all = inspectionsOf(point);
  const auto cannotAdd = [&] {
    return refuse("Cannot add inspection", name, "to fatigue point", point.name());
  };
  constexpr double same = 1e-4;
  for (const Record<inspections> each : all) {
    if (std::abs(ISPTIM(each) - time) >= same) continue;
    line("The inspections", name, "and", each.name(), "occur at the same time:", time);
    return cannotAdd();
  }
  if (all.size() >= mostInspections) {
    line("Max", mostInspections, "inspections allowed for one fatigue point");
    return cannotAdd();
  }
  const auto later =
      std::ranges::find_if(all, [&](Record<inspections> each) { return ISPTIM(each) > time; });
  all.insert(later, inspection);
  return setInspectionsOf(point, all);
}

Status checkTime(double time, const ServiceLife& life) {
  if (time <= life.start) {
    line("The time of the inspection:", time);
    line("must be after the start of the service life:", life.start);
    return Status::Failed;
  }
  if (time >= life.end) {
    line("The time of the inspection:", time);
    line("must be before the end of the service life:", life.end);
    return Status::Failed;
  }
  return Status::Ok;
}

Status setTime(Record<inspections> inspection, double time) {
  ServiceLife life;
  if (CMNLIF(life) != Status::Ok || checkTime(time, life) != Status::Ok) return Status::Failed;
  return inspection.setValue("Time", time);
}

// ---- Detection curves

// The least size that is detectable. Where it is random each inspection has one of its own.
Status updateDetectable(const std::string& name, const std::string& description,
                        const std::string& curve) {
  return PIISCV(PDFIRE(ModelObject::Variable, curve))
             ? CMNUFV(name, description, "Identity", {curve})
             : CMNUGV(name, description, curve);
}

// Blank when the engineer has deleted it. (Its record may be that of another variable now.)
std::string curveBehind(const std::string& detectable) {
  const GivenInputs inputs = inputsOf(PDFIRE(ModelObject::Variable, detectable));
  return inputs.empty() || !inputs[0] ? "" : inputs[0]->variable;
}

// ---- Measured sizes

bool fitsWeld(Record<inspections> inspection, CrackSize size, double measured) {
  const auto [room, limit] = roomForCrack(inspectedWeld(inspection), size);
  if (room <= 0 || measured < room) return true;
  line(size == CrackSize::Length ? "The crack length:" : "The crack depth:", measured,
       "must be smaller than the", std::string(limit) + ":", room);
  return false;
}

Status checkMeasurement(Record<inspections> inspection, CrackSize size, const Observation& seen) {
  if (!(seen.size > 0)) return refuse("The crack size measurement:", seen.size, "is not positive");
  const bool isLimited = seen.finding != Finding::LessThan;
  return isLimited && !fitsWeld(inspection, size, seen.size) ? Status::Failed : Status::Ok;
}

// ---- Deleting

void deleteEngineObjects(Record<inspections> inspection) {
  deleteAnalyses(inspection.name());
  for (const InspectionObject each : {InspectionObject::DepthCurve, InspectionObject::LengthCurve})
    CMNDPD(ModelObject::Variable, objectName(inspection, each));
  MSGUST(BoxFor::Nothing);
}

void releaseInspection(Record<inspections> inspection) {
  deleteEngineObjects(inspection);
  takeFromPoint(inspection);
  for (const AppTable* records :
       std::initializer_list<const AppTable*>{&forceData, &stressRanges, &calibrations}) {
    int owned = records->of(inspection);
    (void)records->remove(owned);
  }
}

constexpr TableDescription description{
    .table = table,
    .record = "Inspection",
    .owner = OwnedBy::Nobody,
    .parameterOwner = "Inspection",
    .parameters = parameters,
    .release = [](int record) { releaseInspection(Record<inspections>(record)); }};

}  // namespace

const AppTable inspections(description);

Status ISPNEW(const NewInspection& given, Record<inspections>& record) {
  const Traced trace("ISPNEW", given.name, given.point, given.time);
  record = {};
  constexpr int untyped = 1;
  Record<inspections> inspection;
  Record<stressRanges> stressRange;
  if (!isFreeOwnerName(given.name) ||
      inspections.create(given.name, untyped, inspection) != Status::Ok)
    return failed("ISPNEW");
  put(inspection, table.description, given.description, table.point, given.point, table.repair,
      textOf(RepairType::None));
  for (const CrackSize size : crackSizes) {
    put(inspection, directionOf(size).finding, textOf(Finding::NotObserved),
        directionOf(size).curve, noRecord);
  }
  if (setTime(inspection, given.time) != Status::Ok || addToPoint(inspection) != Status::Ok ||
      stressRanges.create(inspection, StressRangeType::None, stressRange) != Status::Ok) {
    (void)failed("ISPNEW");
    const PendingMessage reason;
    (void)inspections.remove(inspection);
    return Status::Failed;
  }
  line("Created Inspection", given.name, "at fatigue point", given.point.name(), "at time",
       given.time);
  record = inspection;
  return Status::Ok;
}

Status ISPDEL(Record<inspections>& inspection) {
  const std::string name = inspection.name();
  forgetObservations(inspection);
  if (setISPREP(inspection, {}) != Status::Ok ||  // nothing gets thinner
      inspections.remove(inspection) != Status::Ok)
    return Status::Failed;
  line("Deleted inspection", name);
  return Status::Ok;
}

Record<fatiguePoints> inspectedPoint(Record<inspections> inspection) {
  return Record<fatiguePoints>(get(inspection, table.point));
}

std::string inspectionDescription(Record<inspections> inspection) {
  return get(inspection, table.description);
}

Status checkInspections(const ServiceLife& life) {
  for (const int each : recordsOf(table)) {
    const Record<inspections> inspection(each);
    if (checkTime(ISPTIM(inspection), life) != Status::Ok)
      return failed("ISPTIM", "Delete inspection", inspection.name(), "first.");
  }
  return Status::Ok;
}

Status checkInspections(Record<fatiguePoints> point) {
  ServiceLife life;
  if (CMNLIF(life) != Status::Ok) return Status::Failed;
  Record<inspections> before;
  for (const Record<inspections> each : inspectionsOf(point)) {
    const double time = ISPTIM(each);
    if (checkTime(time, life) != Status::Ok)
      return failed("ISPTIM", "Change the time of inspection", each.name());
    if (before != noRecord && time <= ISPTIM(before)) {
      line("Inspection", before.name(), "was before", each.name() + ". Now it is at",
           ISPTIM(before), "and the other one at", time);
      return failed("ISPTIM", "Change the time of one, or delete it and create it anew.");
    }
    before = each;
  }
  return Status::Ok;
}

double ISPTIM(Record<inspections> inspection) {
  const int value = inspection.value("Time");
  return value == noRecord ? 0 : SDVVAL(value).value;
}

// ---- Observations

Finding findingNamed(std::string_view text) {
  const auto found = std::ranges::find(findings, text);
  return found == std::end(findings) ? Finding::NotObserved
                                     : static_cast<Finding>(found - findings + 1);
}

Observation ISPOBS(Record<inspections> inspection, CrackSize size) {
  const Direction& direction = directionOf(size);
  Observation seen{.finding = findingNamed(get(inspection, direction.finding))};
  if (needsCurve(seen.finding))
    seen.curve = curveBehind(objectName(inspection, direction.detectable));
  if (needsSize(seen.finding)) {
    const int value = inspection.value(direction.name);
    if (value != noRecord) seen.size = SDVVAL(value).value;
  }
  return seen;
}

CrackRoom roomForCrack(const Weld& weld, CrackSize size) {
  const GeometryFunctionType type{recordOf<geometryFunctions>(weld.record()).type()};
  const PointGeometry wall = ISPGEO(weld);
  if (size == CrackSize::Length)
    return {wall.crackWidth(), wall.outerDiameter > 0 ? "circumference" : "width"};
  const bool mayGoThrough = type == GeometryFunctionType::None || goesThroughPlate(type);
  return mayGoThrough && wall.width > 0 ? CrackRoom{wall.width, "width"}
                                        : CrackRoom{wall.thickness, "thickness"};
}

Status setISPOBS(Record<inspections> inspection, CrackSize size, const Observation& seen) {
  const Direction& direction = directionOf(size);
  const Traced trace("ISPOBS", "PUT", direction.name, inspection, seen.finding);
  const std::string name = inspection.name();
  const std::string detectable = objectName(inspection, direction.detectable);
  if (needsSize(seen.finding) && checkMeasurement(inspection, size, seen) != Status::Ok)
    return failed("ISPOBS");
  int curve = noRecord;
  if (needsCurve(seen.finding)) {
    curve = PDFIRE(ModelObject::Variable, seen.curve);
    if (curve == noRecord) return failed("ISPOBS", "POD curve:", seen.curve, "does not exist");
    const std::string text = std::string(direction.name) + " POD curve for inspection " + name;
    if (updateDetectable(detectable, text, seen.curve) != Status::Ok)
      return failed("ISPOBS", "Cannot update POD variable");
  } else {
    CMNDPD(ModelObject::Variable, detectable);
  }
  if (needsSize(seen.finding) && inspection.setValue(direction.name, seen.size) != Status::Ok)
    return failed("ISPOBS", "Cannot store the value of", direction.name);
  put(inspection, direction.finding, textOf(seen.finding), direction.curve, curve);
  line(direction.name, "inspection at", name, ":", textOf(seen.finding));
  if (needsCurve(seen.finding)) MSGTXT(0, ". POD curve: " + seen.curve);
  if (needsSize(seen.finding)) MSGDBL(1, seen.size);
  return Status::Ok;
}

// ----

std::string objectName(Record<inspections> inspection, InspectionObject object) {
  constexpr std::string_view suffixes[] = {"-INDep", "-INLen", "-INAll",
                                           "-DPOD",  "-LPOD",  "-GThick"};
  constexpr std::size_t longest = 12;
  return (inspection.name() + std::string(suffixes[static_cast<int>(object)])).substr(0, longest);
}

void forgetObservations(Record<inspections> inspection) {
  std::vector<Record<inspections>> all = laterInspections(weldAt(inspection));
  all.insert(all.begin(), inspection);
  for (const Record<inspections> each : all)
    CMNDPD(ModelObject::Event, objectName(each, InspectionObject::AllSeen));
  MSGUST(BoxFor::Nothing);
  for (const Record<inspections> each : all) {
    for (const InspectionObject size :
         {InspectionObject::DepthSeen, InspectionObject::LengthSeen}) {
      CMNDPD(ModelObject::Event, objectName(each, size));
      CMNDPD(ModelObject::Variable, objectName(each, size));
    }
    MSGUST(BoxFor::Nothing);  // a message has room for few lines
  }
}

Status ISPINI() {
  return inspections.install() == Status::Ok ? installDetectionCurves() : Status::Failed;
}

}  // namespace korvelt
