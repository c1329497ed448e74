#include "app/analyses/crack_analyses.h"

#include "app/analyses/point_model.h"
#include "app/parameters/engine_objects.h"
#include "base/messages.h"
#include "base/trace.h"

namespace korvelt {
namespace {

// While it lives, an analysis may change the form of the limit states.
class LimitStateFormGuard {
 public:
  LimitStateFormGuard() { CMNLFS(LimitStateForm::LogDifference, Tell::No); }
  ~LimitStateFormGuard() { CMNLFS(LimitStateForm::LogDifference, Tell::No); }
  LimitStateFormGuard(const LimitStateFormGuard&) = delete;
  LimitStateFormGuard& operator=(const LimitStateFormGuard&) = delete;
};

int run(RunType type, const std::string& event) {
  return PIRUN({.run = type, .object = {ModelObject::Event, event}, .condition = {}});
}

// Where the search fails with one form of the limit state, it may succeed with the other.
int runWithEitherForm(RunType type, const std::string& event) {
  const int status = run(type, event);
  if (status == 0 || status == static_cast<int>(Status::Interrupted)) return status;
  CMNLFT();
  return run(type, event);
}

}  // namespace

int CGMANF(RunMode mode, int point) {
  const Traced trace("CGMANF", mode, point);
  const std::string owner = fatiguePoints.name(point);
  const std::string event = analysisName(owner, PointAnalysis::CgFailure);
  if (FAPPRB(PointAnalysis::CgFailure, point) != 0) return 1;
  MSGUST(informOfModel);
  if (mode == RunMode::OnlyUpdate) return 0;
  const LimitStateFormGuard form;
  if (checkAtMedians(PointAnalysis::CgFailure, point) != 0) return 1;

  const CMNPSS study;
  TemporarySettings settings;
  chooseMethod(settings, "CGM");
  // The last time comes first: the search is easiest there, and the next ones start from it.
  const std::string kind = DAGETC("CGM LIF ANN");
  const Probability probability =
      kind.starts_with("A") ? Probability::Annual : Probability::UntilThen;
  if (FAPPST(-DAGEIC("CGM NUM STEP"), probability) != 0) return 1;
  const RunType type =
      mode == RunMode::Probabilistic ? RunType::Probability : RunType::Deterministic;
  if (runWithEitherForm(type, event) != 0 ||
      saveResult(event, "Crack growth analysis of fatigue point " + owner) != 0 ||
      setKRVRSD(event, kind) != 0) {
    return failed("CGMANF");
  }
  return 0;
}

int CGMANT(RunMode mode, int point) {
  const Traced trace("CGMANT", mode, point);
  const std::string owner = fatiguePoints.name(point);
  const std::string variable = analysisName(owner, PointAnalysis::CgLife);
  if (FAPPRB(PointAnalysis::CgLife, point) != 0) return 1;
  MSGUST(informOfModel);
  if (mode == RunMode::OnlyUpdate) return 0;
  const LimitStateFormGuard form;
  if (checkAtMedians(PointAnalysis::CgLife, point) != 0) return 1;

  const bool isDeterministic = mode == RunMode::Deterministic;
  if (isDeterministic && analyseAtMeans(variable) != 0) return failed("CGMANT");
  const RunType type = isDeterministic ? RunType::Deterministic : RunType::Distribution;
  return runAndSave(type, ModelObject::Variable, variable,
                    "Time to Crack growth failure for " + owner) == 0
             ? 0
             : failed("CGMANT");
}

}  // namespace korvelt
