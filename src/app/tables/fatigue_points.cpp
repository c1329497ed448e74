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
#include "base/trace.h"
#include "database/dynamic_arrays.h"

namespace korvelt {
namespace {

constexpr FieldDescription fields[] = {{"DES", kind::text(50), "Description of the Fatigue point"},
                                       typeField("Type of Fatigue point"),
                                       {"JNT", kind::text(8), "Joint name"},
                                       {"MEM", kind::text(8), "Member/Brace name"},
                                       {"POS", kind::text(16), "Member position / Weldside"},
                                       {"HOT", kind::integer, "Hotspot number"},
                                       {"GEO", kind::text(16), "Geometry type"},
                                       {"TAT", kind::text(20), "Target reliability type"},
                                       {"TAR", kind::real, "Target reliability"},
                                       {"ISP", DynamicKind::Integers, "Inspections"},
                                       {"ISQ", kind::text(13), "Inspection quality"}};

constexpr TypeName types[] = {
    {"Tube", "Point in Tube geometry", "FAP-USER-TUBE"},
    {"Plate", "Point in Plate geometry", "FAP-USER-PLATE"},
    {"Member", "Hotspot located on a member", "FAP-MOD-MEMBER"},
    {"Chord", "Hotspot in chord at chord/brace connection", "FAP-MOD-CHORD"},
    {"Brace", "Hotspot in brace at chord/brace connection", "FAP-MOD-BRACE"}};

constexpr ParameterDescription parameters[] = {
    {.name = "ODiam", .description = "Outer diameter", .levels = usualLevels},
    {.name = "Thick", .description = "Thickness", .levels = usualLevels},
    {.name = "Width", .description = "Width", .levels = usualLevels}};

const Field<std::string> descriptionField("FAP.DES"), geometryField("FAP.GEO"),
    targetTypeField("FAP.TAT"), qualityField("FAP.ISQ");
const Field<std::string> jointField("FAP.JNT"), memberField("FAP.MEM"), positionField("FAP.POS");
const Field<int> hotspotField("FAP.HOT");
const Field<float> targetField("FAP.TAR");
const DynamicArray<int> inspectionsField("FAP.ISP");

constexpr float noTarget = -101, lowestTarget = -100;

int fillPoint(int record) {
  put(record, hotspotField, -1, targetField, noTarget);
  return 0;
}

// The records that a point owns; they are deleted with it, in this order.
const AppTable* const ownedTables[] = {&forceData,   &stressRanges,      &snModels,
                                       &weldEffects, &geometryFunctions, &crackGrowthModels,
                                       &calibrations};

void releasePoint(int point) {
  deleteAnalyses(fatiguePoints.name(point));
  deletePointPlans(point);
  constexpr int inform = 9;
  MSGUST(inform);
  for (const AppTable* table : ownedTables) {
    int owned = table->of(point);
    (void)table->remove(owned);
  }
}

constexpr TableDescription description{.key = "FAP",
                                       .name = "Fatigue point",
                                       .record = "Fatigue point",
                                       .owner = OwnedBy::Nobody,
                                       .fields = fields,
                                       .types = types,
                                       .parameters = parameters,
                                       .fill = fillPoint,
                                       .release = releasePoint};

bool isInFrame(PointType type) { return type >= PointType::Member; }

void storePlace(int point, PointType type, const HotSpot& spot) {
  const bool alongMember = type == PointType::Member;
  const std::string_view side = type == PointType::Chord ? "Chord" : "Brace";
  put(point, jointField, alongMember ? "" : spot.joint, memberField, spot.member, positionField,
      alongMember ? std::string_view(spot.position) : side, hotspotField, spot.number);
}

int storeGeometry(int point, std::string_view geometry, double width, double thickness) {
  put(point, geometryField, geometry);
  const std::pair<std::string_view, double> numbers[] = {
      {geometry == "Tube" ? "ODiam" : "Width", width}, {"Thick", thickness}};
  for (const auto& [parameter, number] : numbers) {
    if (number > 0 && fatiguePoints.setValue(point, parameter, number) != 0) {
      line("Cannot initialise geometry data");
      return 1;
    }
  }
  return 0;
}

int createOwned(int point) {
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
  for (const auto& [table, failure] : owned) {
    int record;
    if (table.create(point, none, record) == 0) continue;
    line(failure);
    return 1;
  }
  return 0;
}

}  // namespace

const AppTable fatiguePoints(description);

int FAPNEW(const NewPoint& given, int& record) {
  const Traced trace("FAPNEW", given.name, given.type, given.width, given.thickness);
  record = noRecord;
  if (!isFreeOwnerName(given.name)) return failed("FAPNEW");
  int point;
  if (fatiguePoints.create(given.name, given.type, point) != 0) return failed("FAPNEW");
  put(point, descriptionField, given.description);
  const auto fill = [&] {
    if (!isInFrame(given.type)) {
      const std::string_view geometry = given.type == PointType::Tube ? "Tube" : "Plate";
      return storeGeometry(point, geometry, given.width, given.thickness) != 0 ||
             createOwned(point) != 0;
    }
    storePlace(point, given.type, given.hotspot);
    const HotSpotStresses stresses = stressesAt(given.hotspot);
    return storeGeometry(point, stresses.geometry, stresses.width, stresses.thickness) != 0 ||
           createOwned(point) != 0 || takeFromFrame(point, given.hotspot, stresses) != 0;
  };
  if (fill()) {
    (void)failed("FAPNEW");
    const PendingMessage reason;
    (void)fatiguePoints.remove(point);
    return 1;
  }
  record = point;
  return 0;
}

int FAPDEL(int& point) {
  const Traced trace("FAPDEL", point);
  if (const std::size_t count = inspectionsOf(point).size(); count > 0) {
    const std::string name = fatiguePoints.name(point);
    line(name, "has", count, count == 1 ? "inspection" : "inspections", "assigned.");
    line("Cannot delete fatigue point", name);
    return failed("FAPDEL");
  }
  return fatiguePoints.remove(point);
}

PointGeometry FAPGEO(int point) {
  const auto number = [&](std::string_view parameter) {
    const int value = fatiguePoints.value(point, parameter);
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

std::string pointDescription(int point) { return get(point, descriptionField); }

std::optional<HotSpot> hotSpotOf(int point) {
  const auto type = static_cast<PointType>(fatiguePoints.type(point));
  if (!isInFrame(type)) return {};
  const HotSpotSide side = type == PointType::Member  ? HotSpotSide::Member
                           : type == PointType::Chord ? HotSpotSide::Chord
                                                      : HotSpotSide::Brace;
  return HotSpot{side, get(point, jointField), get(point, memberField), get(point, positionField),
                 get(point, hotspotField)};
}

std::string placeOf(int point) {
  const std::optional<HotSpot> spot = hotSpotOf(point);
  if (!spot) return "";
  const std::string number = ", Hotspot " + std::to_string(spot->number);
  if (spot->side == HotSpotSide::Member) {
    return "Member " + spot->member + number + " at " + spot->position;
  }
  return "Joint " + spot->joint + ", Brace " + spot->member + number + " in " + spot->position;
}

TargetReliability FAPTAR(int point) {
  const float value = get(point, targetField);
  if (value <= lowestTarget) return {};
  return {get(point, targetTypeField), GRR2DP(value)};
}

void setFAPTAR(int point, const TargetReliability& target) {
  put(point, targetTypeField, target.type, targetField, static_cast<float>(target.value));
  line("Assigned", target.type, ":", target.value, "to", fatiguePoints.name(point));
}

std::string inspectionQuality(int point) { return get(point, qualityField); }

void setInspectionQuality(int point, std::string_view quality) {
  const std::string name = fatiguePoints.name(point);
  put(point, qualityField, quality);
  if (quality.empty()) {
    line("No inspection quality assigned to", name);
  } else {
    line("Assigned inspection quality:", quality.substr(1),
         quality[0] == 'L' ? "(Length) to" : "(Depth) to", name);
  }
}

std::vector<int> inspectionsOf(int point) {
  return fatiguePoints.has(point) ? get(point, inspectionsField) : std::vector<int>{};
}

int setInspectionsOf(int point, const std::vector<int>& all) {
  return put(point, inspectionsField, all) == 0 ? 0 : 1;
}

}  // namespace korvelt
