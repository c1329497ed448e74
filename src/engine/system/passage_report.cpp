#include "engine/system/passage_report.h"

#include "base/messages.h"
#include "engine/form/importance_factors.h"
#include "engine/system/system_report.h"

namespace korvelt {
namespace {

bool isSecondOrder(const Analysis& analysis) { return analysis.options.sorm != SormMethod::None; }

void storeRate(const Analysis& analysis, ResultPart& part, const CrossingRate& crossings,
               bool isSorm) {
  part.put(isSorm ? item::crossingRateSorm : item::crossingRateForm, crossings.rate);
  if (!crossings.byParameters.empty()) {
    part.put(item::hasSensitivities, 1);
    part.put(item::sensitivityRate, crossings.byParameters);
  }
  part.put(item::importanceOfRate,
           DBTOIM(crossings.byCoordinates, analysis.model.importanceGroups).percent);
}

void putActive(const Analysis& analysis, const CutSets::CutSet& set, ResultPart& part) {
  if (analysis.model.sensitivities.empty()) return;
  part.put(item::sensitivityActive,
           activeParameters(analysis.model, withChanges(analysis.model, set)));
}

}  // namespace

Status CRRSRT(Analysis& analysis, const SystemRequest& request, const CrossingRates& ofSets,
              const CrossingRate& crossings) {
  const bool isSorm = isSecondOrder(analysis);
  if (request.prints) {
    putProbability(isSorm ? "SORM  Crossing rate: " : "FORM  Crossing rate: ", crossings.rate);
    MSGUSE(Level::Information);
  }
  if (!request.stores || !analysis.result.on()) return Status::Ok;
  const auto& sets = analysis.model.analysed.sets;
  for (std::size_t i = 0; i < sets.size(); ++i) {
    ResultPart part =
        analysis.result.part({.type = PartType::CutSet, .first = static_cast<int>(i) + 1});
    if (!ofSets[i].byParameters.empty()) putActive(analysis, sets[i], part);
    storeRate(analysis, part, ofSets[i], isSorm);
    if (const Status status = part.finish(); status != Status::Ok) return status;
  }
  if (sets.size() < 2) return Status::Ok;
  ResultPart part = analysis.result.part({.type = PartType::Union});
  storeRate(analysis, part, crossings, isSorm);
  return part.finish();
}

// It is of first order whatever the method is.
Status CRTAAP(Analysis& analysis, const SystemRequest& request, const CrossingRate& crossings) {
  if (request.prints) {
    putProbability("FORM  Average Crossing rate: ", crossings.rate);
    MSGUSE(Level::Information);
  }
  if (!request.stores || !analysis.result.on()) return Status::Ok;
  ResultPart part = analysis.result.part({.type = PartType::GlobalEvent});
  storeRate(analysis, part, crossings, false);
  return part.finish();
}

Status CRRSCP(Analysis& analysis, const SystemRequest& request, const SystemResult& result) {
  if (request.prints) printProbability(result.logForm, result.logSorm);
  if (!request.stores || !analysis.result.on()) return Status::Ok;
  const bool isUnion = analysis.model.analysed.sets.size() > 1;
  ResultPart part = analysis.result.part(isUnion ? PartKey{.type = PartType::Union}
                                                 : PartKey{.type = PartType::CutSet, .first = 1});
  if (!isUnion && !result.byParameters.empty())
    putActive(analysis, analysis.model.analysed.sets[0], part);
  storeProbability(part, result.logForm, result.logSorm, result.byParameters, false);
  part.put(item::importance, DBTOIM(result.byCoordinates, analysis.model.importanceGroups).percent);
  return part.finish();
}

}  // namespace korvelt
