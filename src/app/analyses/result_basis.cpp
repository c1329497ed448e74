#include "app/analyses/result_basis.h"

#include <algorithm>
#include <sstream>

#include "app/analyses/point_model.h"
#include "app/parameters/engine_objects.h"
#include "app/tables/repairs.h"
#include "base/number_fields.h"
#include "base/numbers.h"

namespace korvelt {
namespace {

// Dates come first in each line; behind them stands what else counts.

std::string textOf(const ServiceLife& life) { return CSDBLT(life.start) + " " + CSDBLT(life.end); }

std::string textOf(Record<inspections> inspection) {
  std::string text = ownerName(inspection) + " " + CSDBLT(ISPTIM(inspection));
  for (const CrackSize size : crackSizes) {
    const Observation seen = ISPOBS(inspection, size);
    text += " " + std::to_string(static_cast<int>(seen.finding));
    if (needsCurve(seen.finding)) text += " " + seen.curve;
    if (needsSize(seen.finding)) text += " " + CSDBLT(seen.size);
  }
  const Repair repair = ISPREP(inspection);
  return text + " " + std::to_string(static_cast<int>(repair.type)) + " " +
         CSDBLT(repair.grindDepth);
}

PointAnalysis analysisOf(const std::string& result, const Weld& weld) {
  const bool isSn = result == analysisName(weld.name, PointAnalysis::SnFailure);
  return isSn ? PointAnalysis::SnFailure : PointAnalysis::CgFailure;
}

// On which the result depends. SN analyses know no cracks, only the weld that a repair has left.
std::vector<Record<inspections>> inspectionsBehind(const std::string& result, const Weld& weld) {
  if (analysisOf(result, weld) == PointAnalysis::CgFailure) return inspectionsOf(weld.point);
  if (weld.isFromInspection()) return {weld.inspection};
  return {};
}

// What is kept: the kind of the probabilities, the service life, and a line for each inspection.
// The limit state stands behind the service life.
constexpr std::size_t datesBegin = 1;
std::vector<std::string> presentTexts(const std::string& result, const Weld& weld,
                                      std::string_view kind) {
  ServiceLife life;
  (void)CMNLIF(life);
  std::vector<std::string> texts{std::string(kind), textOf(life)};
  for (const Record<inspections> each : inspectionsBehind(result, weld))
    texts.push_back(textOf(each));
  return texts;
}

}  // namespace

double ResultBasis::startOf(std::string_view owner) const {
  const auto found = std::ranges::find(inspections, owner, &InspectionDate::name);
  return found == inspections.end() ? life.start : found->time;
}

Status keepBasis(const std::string& result, const Weld& weld, std::string_view kind) {
  std::vector<std::string> texts = presentTexts(result, weld, kind);
  texts[datesBegin] += presentLimitState(analysisOf(result, weld), weld);
  return setKRVRSD(result, texts);
}

ResultBasis basisOf(const std::string& result, const Weld& weld) {
  std::vector<std::string> kept;
  if (PIEXOB(ModelObject::Result, result)) (void)KRVRSD(result, kept);
  const std::string kind = kept.empty() ? "" : kept[0];
  std::vector<std::string> present = presentTexts(result, weld, kind);
  if (kept.size() <= datesBegin) kept = present;  // as those of older models
  if (kept[datesBegin] != present[datesBegin])    // nor do all know their limit state
    present[datesBegin] += presentLimitState(analysisOf(result, weld), weld);

  ResultBasis basis{.kind = kind, .isOld = kept != present};
  std::istringstream(kept[datesBegin]) >> basis.life.start >> basis.life.end;
  for (std::size_t i = datesBegin + 1; i < kept.size(); ++i) {
    InspectionDate& each = basis.inspections.emplace_back();
    std::istringstream(kept[i]) >> each.name >> each.time;
  }
  return basis;
}

}  // namespace korvelt
