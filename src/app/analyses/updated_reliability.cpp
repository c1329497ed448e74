#include "app/analyses/updated_reliability.h"

#include <algorithm>

#include "app/analyses/failure_steps.h"
#include "app/analyses/observations.h"
#include "app/analyses/point_model.h"
#include "app/analyses/point_runs.h"
#include "app/parameters/engine_objects.h"
#include "app/parameters/service_life.h"
#include "app/tables/repairs.h"
#include "base/messages.h"
#include "distributions/standard_normal.h"

namespace korvelt {
namespace {

using Monitor = PlanSettings::Monitor;

// Up to which level the messages of the engine are hidden: the engineer may want to see them.
int hiddenLevel(Monitor monitor, int level) {
  constexpr int nothing = -1;
  return monitor == Monitor::All ? nothing : level;
}

}  // namespace

int UpdatedReliability::follow(int inspection) {
  const HiddenMessages quiet(hiddenLevel(settings_.monitor, 1));
  const int weld = inspection == noRecord ? point_ : weldOwner(inspection);
  failure_ = analysisName(ownerName(weld), PointAnalysis::CgFailure);
  observed_.clear();
  inspections_ = 0;
  if (FAPPRB(PointAnalysis::CgFailure, weld) != 0 ||
      checkAtMedians(PointAnalysis::CgFailure, weld) != 0) {
    return 1;
  }
  if (inspection != noRecord) {
    const std::vector<int> all = inspectionsOf(point_);
    inspections_ = std::ranges::find(all, inspection) - all.begin() + 1;
    if (ISPPRB(inspection, settings_.mostObservations, observed_) != 0) return 1;
  }
  MSGUST(informOfModel);
  return 0;
}

std::optional<double> UpdatedReliability::at(double time) {
  const UsualLimitStateForm form;
  std::optional<double> beta = analyse(time);
  // That nobody fails within a year may be noise of the analysis.
  constexpr double certain = 36;
  if (!wasInterrupted_ && !(beta && *beta < certain)) {
    CMNLFT();
    if (const std::optional<double> other = analyse(time)) beta = other;
  }
  if (beta) tell(time, *beta);
  return beta;
}

std::optional<double> UpdatedReliability::analyse(double time) {
  const std::string variable = inputOf(serviceLifeValue(lifeEnd)).variable;
  if (CMNPST(variable, time, time, 1, probability_) != 0) return {};
  AnalysisRequest request{.object = {ModelObject::Event, failure_}};
  if (!observed_.empty()) request.condition = {ModelObject::Event, observed_};
  int status = 0;
  {
    const int level = settings_.monitor == Monitor::Off ? 2 : 1;
    const HiddenMessages quiet(hiddenLevel(settings_.monitor, level));
    status = PIRUN(request);
  }
  wasInterrupted_ = status == static_cast<int>(Status::Interrupted);
  const std::vector<FailureStep> steps =
      status == 0 ? currentFailureSteps() : std::vector<FailureStep>();
  if (steps.empty() || !steps[0].beta) return {};
  if (probability_ == Probability::UntilThen) return steps[0].beta;
  if (steps.size() < 2 || !steps[1].beta) return {};
  // Of those that survive until then, how many survive the year.
  return DISLNI(DISLNP(*steps[1].beta) - DISLNP(*steps[0].beta));
}

void UpdatedReliability::tell(double time, double beta) const {
  if (settings_.monitor == Monitor::Off) return;
  fill("$$$$$$$$: Beta = $$$.$$$ at $$$$.$$", fatiguePoints.name(point_), beta, time);
  if (inspections_ > 0) {
    fill("conditioned on $$ " + std::string(inspections_ > 1 ? "inspections" : "inspection"),
         inspections_);
  }
  MSGUSE(0);
}

}  // namespace korvelt
