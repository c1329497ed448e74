#include "app/tables/fatigue_points.h"

#include "app/common/pending_message.h"
#include "app/parameters/engine_objects.h"
#include "app/parameters/values.h"
#include "app/tables/calibrations.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/force_data.h"
#include "app/tables/frame_points.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/inspection_plans.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/usual_levels.h"
#include "app/tables/weld_effects.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "base/refusal.h"
#include "base/short_list.h"
#include "base/text.h"
#include "base/trace.h"
#include "database/dynamic_arrays.h"
#include "database/searches.h"

namespace korvelt {
namespace {

constinit const struct : TableDefinition {
  Field<std::string> description{*this, "DES", kind::text(50), "Description of the Fatigue point"};
  TypeField type{*this, "Type of Fatigue point"};
  Field<std::string> joint{*this, "JNT", kind::text(8), "Joint name"};
  Field<std::string> member{*this, "MEM", kind::text(8), "Member/Brace name"};
  Field<std::string> position{*this, "POS", kind::text(16), "Member position / Weldside"};
  Field<int> hotspot{*this, "HOT", "Hotspot number"};
  Field<std::string> geometry{*this, "GEO", kind::text(16), "Geometry type"};
  Field<std::string> targetType{*this, "TAT", kind::text(20), "Target reliability type"};
  Field<float> target{*this, "TAR", "Target reliability"};
  DynamicArray<int> inspections{*this, "ISP", "Inspections"};
  Field<std::string> quality{*this, "ISQ", kind::text(13), "Inspection quality"};
} table{{"FAP", "Fatigue point"}};

constexpr TypeName types[] = {
    {"Tube", "Point in Tube geometry", "FAP-USER-TUBE"},
    {"Plate", "Point in Plate geometry", "FAP-USER-PLATE"},
    {"Member", "Hotspot located on a member", "FAP-MOD-MEMBER"},
    {"Chord", "Hotspot in chord at chord/brace connection", "FAP-MOD-CHORD"},
    {"Brace", "Hotspot in brace at chord/brace connection", "FAP-MOD-BRACE"}};

constexpr ParameterDescription parameters[] = {
    {.name = "ODiam",
     .description = "Outer diameter",
     .levels = usualLevels,
     .optimisation = aboveZero},
    {.name = "Thick", .description = "Thickness", .levels = usualLevels, .optimisation = aboveZero},
    {.name = "Width", .description = "Width", .levels = usualLevels, .optimisation = aboveZero}};

constexpr float noTarget = -101, lowestTarget = -100;

Status fillPoint(int record) {
  put(record, table.hotspot, -1, table.target, noTarget);
  return Status::Ok;
}

// The records that a point owns; they are deleted with it, in this order.
const AppTable* const ownedTables[] = {&forceData,   &stressRanges,      &snModels,
                                       &weldEffects, &geometryFunctions, &crackGrowthModels,
                                       &calibrations};

void releasePoint(Record<fatiguePoints> point) {
  deleteAnalyses(point.name());
  deletePointPlans(point);
  MSGUST(BoxFor::Nothing);
  for (const AppTable* records : ownedTables) {
    int owned = records->of(point);
    (void)records->remove(owned);
  }
}

constexpr TableDescription description{
    .table = table,
    .record = "Fatigue point",
    .owner = OwnedBy::Nobody,
    .types = types,
    .parameters = parameters,
    .fill = fillPoint,
    .release = [](int record) { releasePoint(Record<fatiguePoints>(record)); }};

bool isInFrame(PointType type) { return type >= PointType::Member; }

void storePlace(Record<fatiguePoints> point, PointType type, const HotSpot& spot) {
  const bool alongMember = type == PointType::Member;
  const std::string_view side = type == PointType::Chord ? "Chord" : "Brace";
  put(point, table.joint, alongMember ? "" : spot.joint, table.member, spot.member, table.position,
      alongMember ? std::string_view(spot.position) : side, table.hotspot, spot.number);
}

Status storeGeometry(Record<fatiguePoints> point, std::string_view geometry, double width,
                     double thickness) {
  put(point, table.geometry, geometry);
  const std::pair<std::string_view, double> numbers[] = {
      {geometry == "Tube" ? "ODiam" : "Width", width}, {"Thick", thickness}};
  for (const auto& [parameter, number] : numbers) {
    if (number > 0 && point.setValue(parameter, number) != Status::Ok)
      return refuse("Cannot initialise geometry data");
  }
  return Status::Ok;
}

Status createOwned(Record<fatiguePoints> point) {
  const struct {
    const AppTable& table;
    std::string_view failure;
  } owned[] = {{forceData, "Cannot initialise force data record"},
               {stressRanges, "Cannot initialise stress range data record"},
               {snModels, "Cannot initialise SN data record"},
               {crackGrowthModels, "Cannot initialise crack growth model data"},
               {geometryFunctions, "Cannot initialise geometry function data"},
               {weldEffects, "Cannot initialise weld effect data"}};
  constexpr int none = 1;  // the first type of each, or its only one
  for (const auto& [records, failure] : owned) {
    int record;
    if (records.create(point, none, record) != Status::Ok) return refuse(failure);
  }
  return Status::Ok;
}

Status describe(Record<fatiguePoints> point, const NewPoint& given) {
  put(point, table.description, given.description);
  if (!isInFrame(given.type)) {
    const std::string_view geometry = given.type == PointType::Tube ? "Tube" : "Plate";
    const Status stored = storeGeometry(point, geometry, given.width, given.thickness);
    return stored == Status::Ok ? createOwned(point) : stored;
  }
  storePlace(point, given.type, given.hotspot);
  HotSpotStresses stresses;
  if (stressesAt(given.hotspot, stresses) != Status::Ok ||
      storeGeometry(point, stresses.geometry, stresses.width, stresses.thickness) != Status::Ok ||
      createOwned(point) != Status::Ok)
    return Status::Failed;
  return takeFromFrame(point, given.hotspot, stresses);
}

}  // namespace

const AppTable fatiguePoints(description);

Status FAPNEW(const NewPoint& given, Record<fatiguePoints>& record) {
  const Traced trace("FAPNEW", given.name, given.type, given.width, given.thickness);
  record = {};
  if (!isFreeOwnerName(given.name)) return failed("FAPNEW");
  Record<fatiguePoints> point;
  if (fatiguePoints.create(given.name, given.type, point) != Status::Ok) return failed("FAPNEW");
  if (describe(point, given) != Status::Ok) {
    (void)failed("FAPNEW");
    const PendingMessage reason;
    (void)fatiguePoints.remove(point);
    return Status::Failed;
  }
  record = point;
  return Status::Ok;
}

Status FAPDEL(Record<fatiguePoints>& point) {
  const Traced trace("FAPDEL", point);
  const std::string name = point.name();
  if (const std::size_t count = inspectionsOf(point).size(); count > 0) {
    line(name, "has", count, count == 1 ? "inspection" : "inspections", "assigned.");
    return failed("FAPDEL", "Cannot delete fatigue point",
                  name + ". Delete its inspections first.");
  }
  if (fatiguePoints.remove(point) != Status::Ok) return Status::Failed;
  line("Deleted fatigue point", name);
  return Status::Ok;
}

PointGeometry FAPGEO(Record<fatiguePoints> point) {
  const auto number = [&](std::string_view parameter) {
    const int value = point.value(parameter);
    return value == noRecord ? 0 : SDVVAL(value).value;
  };
  return {number("ODiam"), number("Thick"), number("Width")};
}

std::string analysisName(std::string_view owner, PointAnalysis analysis) {
  constexpr std::string_view suffixes[] = {"-SNLife", "-SNFail", "-CGLife", "-CGFail"};
  constexpr std::size_t longest = 12;
  return (std::string(owner) + std::string(suffixes[static_cast<int>(analysis)]))
      .substr(0, longest);
}

void deleteAnalyses(std::string_view owner) {
  using enum PointAnalysis;
  for (const PointAnalysis each : {SnLife, SnFailure, CgLife, CgFailure}) {
    const std::string analysis = analysisName(owner, each);
    CMNDPD(ModelObject::Event, analysis);
    CMNDPD(ModelObject::Variable, analysis);
    CMNDPD(ModelObject::Result, analysis);
  }
}

std::string pointDescription(Record<fatiguePoints> point) { return get(point, table.description); }

std::optional<HotSpot> hotSpotOf(Record<fatiguePoints> point) {
  const auto type = static_cast<PointType>(point.type());
  if (!isInFrame(type)) return {};
  const HotSpotSide side = type == PointType::Member  ? HotSpotSide::Member
                           : type == PointType::Chord ? HotSpotSide::Chord
                                                      : HotSpotSide::Brace;
  return HotSpot{side, get(point, table.joint), get(point, table.member),
                 get(point, table.position), get(point, table.hotspot)};
}

std::string placeOf(Record<fatiguePoints> point) {
  const std::optional<HotSpot> spot = hotSpotOf(point);
  if (!spot) return "";
  const std::string number = ", Hotspot " + std::to_string(spot->number);
  if (spot->side == HotSpotSide::Member)
    return "Member " + spot->member + number + " at " + spot->position;
  return "Joint " + spot->joint + ", Brace " + spot->member + number + " in " + spot->position;
}

TargetReliability FAPTAR(Record<fatiguePoints> point) {
  const float value = get(point, table.target);
  if (value <= lowestTarget) return {};
  return {get(point, table.targetType), GRR2DP(value)};
}

void setFAPTAR(Record<fatiguePoints> point, const TargetReliability& target) {
  put(point, table.targetType, target.type, table.target, static_cast<float>(target.value));
  line("Assigned", target.type, ":", target.value, "to", point.name());
}

std::string inspectionQuality(Record<fatiguePoints> point) { return get(point, table.quality); }

void renameDetectionCurve(std::string_view name, std::string_view newName) {
  if (!table.exists()) return;  // the engine's own models have no points
  std::vector<std::string> without;
  for (const int point : recordsOf(table)) {
    const std::string quality = get(point, table.quality);
    if (quality.empty() || !CsEqualNc(quality.substr(1), name)) continue;
    put(point, table.quality, newName.empty() ? "" : quality[0] + std::string(newName));
    if (newName.empty()) without.push_back(fatiguePoints.name(point));
  }
  if (!without.empty())
    say(Level::Warning, "These have no inspection quality now:", shortList(without));
}

void setInspectionQuality(Record<fatiguePoints> point, std::string_view quality) {
  const std::string name = point.name();
  put(point, table.quality, quality);
  if (quality.empty()) {
    line("No inspection quality assigned to", name);
  } else {
    line("Assigned inspection quality:", quality.substr(1),
         quality[0] == 'L' ? "(Length) to" : "(Depth) to", name);
  }
}

std::vector<Record<inspections>> inspectionsOf(Record<fatiguePoints> point) {
  if (!point.exists()) return {};
  const std::vector<int> all = get(point, table.inspections);
  return std::vector<Record<inspections>>(all.begin(), all.end());
}

Status setInspectionsOf(Record<fatiguePoints> point, const std::vector<Record<inspections>>& all) {
  return put(point, table.inspections, std::vector<int>(all.begin(), all.end()));
}

}  // namespace korvelt
