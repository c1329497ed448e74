#include "app/analyses/sn_analyses.h"
#include "app/tables/sn_models.h"

#include "app/analyses/point_model.h"
#include "app/analyses/result_basis.h"
#include "app/parameters/engine_objects.h"
#include "base/messages.h"
#include "base/trace.h"

namespace korvelt {

int SNMANF(RunMode mode, const Weld& weld) {
  const Traced trace("SNMANF", mode, weld.record());
  const std::string name = analysisName(weld.name, PointAnalysis::SnFailure);
  if (FAPPRB(PointAnalysis::SnFailure, weld) != 0) return 1;
  MSGUST(informOfModel);
  if (mode == RunMode::OnlyUpdate) return 0;
  if (checkAtMedians(PointAnalysis::SnFailure, weld) != 0) return 1;

  const CMNPSS study;
  TemporarySettings settings;
  chooseMethod(settings,
               {get(snSettings.method), get(snSettings.importance), get(snSettings.sensitivities)});
  if (FAPPST(weld, StudyUntil::EndOfLife, get(snSettings.steps)) != 0) return 1;
  const RunType run =
      mode == RunMode::Probabilistic ? RunType::Probability : RunType::Deterministic;
  const int status =
      runAndSave(run, ModelObject::Event, name, "SN analysis " + analysedFrom(weld, "of"));
  if (status != 0) {
    if (status != static_cast<int>(Status::Interrupted)) tellCertainty(name, weld);
    return failed("SNMANF");
  }
  return keepBasis(name, weld, "Life Time") == 0 ? 0 : failed("SNMANF");
}

int SNMANT(RunMode mode, const Weld& weld) {
  const Traced trace("SNMANT", mode, weld.record());
  const std::string name = analysisName(weld.name, PointAnalysis::SnLife);
  const bool isDeterministic = mode == RunMode::Deterministic;
  if (FAPPRB(PointAnalysis::SnLife, weld, isDeterministic ? CurveUse::Design : CurveUse::Mean) != 0)
    return 1;
  MSGUST(informOfModel);
  if (mode == RunMode::OnlyUpdate) return 0;
  if ((isDeterministic ? checkAtMeans : checkAtMedians)(PointAnalysis::SnLife, weld) != 0) return 1;

  return runLife(mode, name, "Time to SN failure " + analysedFrom(weld, "for")) == 0
             ? 0
             : failed("SNMANT");
}

}  // namespace korvelt
