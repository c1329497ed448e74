#include "app/analyses/sn_analyses.h"

#include "app/analyses/point_model.h"
#include "app/parameters/engine_objects.h"
#include "base/messages.h"
#include "base/trace.h"

namespace korvelt {

int SNMANF(RunMode mode, int point) {
  const Traced trace("SNMANF", mode, point);
  const std::string owner = fatiguePoints.name(point);
  const std::string name = analysisName(owner, PointAnalysis::SnFailure);
  if (FAPPRB(PointAnalysis::SnFailure, point) != 0) return 1;
  MSGUST(informOfModel);
  if (mode == RunMode::OnlyUpdate) return 0;
  if (checkAtMedians(PointAnalysis::SnFailure, point) != 0) return 1;

  const CMNPSS study;
  TemporarySettings settings;
  chooseMethod(settings, "SNM");
  if (FAPPST(DAGEIC("SNM NUM STEP")) != 0) return 1;
  const RunType run =
      mode == RunMode::Probabilistic ? RunType::Probability : RunType::Deterministic;
  return runAndSave(run, ModelObject::Event, name, "SN analysis of fatigue point " + owner) == 0
             ? 0
             : failed("SNMANF");
}

int SNMANT(RunMode mode, int point) {
  const Traced trace("SNMANT", mode, point);
  const std::string owner = fatiguePoints.name(point);
  const std::string name = analysisName(owner, PointAnalysis::SnLife);
  const bool isDeterministic = mode == RunMode::Deterministic;
  if (FAPPRB(PointAnalysis::SnLife, point, isDeterministic ? CurveUse::Design : CurveUse::Mean) !=
      0) {
    return 1;
  }
  MSGUST(informOfModel);
  if (mode == RunMode::OnlyUpdate) return 0;
  if (checkAtMedians(PointAnalysis::SnLife, point) != 0) return 1;

  if (isDeterministic && analyseAtMeans(name) != 0) return failed("SNMANT");
  const RunType run = isDeterministic ? RunType::Deterministic : RunType::Distribution;
  return runAndSave(run, ModelObject::Variable, name,
                    "Time to SN failure for fatigue point " + owner) == 0
             ? 0
             : failed("SNMANT");
}

}  // namespace korvelt
