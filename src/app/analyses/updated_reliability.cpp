#include "app/analyses/updated_reliability.h"

#include <algorithm>
#include <cmath>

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

// Of those that survive until a time, how many survive the year. Where the analysis sees none fail,
// that is its noise: all that it knows is that the year has no more risk than the life until then.
double annualIndex(std::optional<double> now, double later) {
  return now && later < *now ? DISLNI(DISLNP(later) - DISLNP(*now)) : later;
}

// Nothing where the search has gone astray, far beyond all that can happen.
std::optional<double> betaOfStep(std::size_t step) {
  const std::vector<FailureStep> steps = currentFailureSteps();
  const bool isFound =
      step < steps.size() && steps[step].beta && std::abs(*steps[step].beta) < certainBeta;
  return isFound ? steps[step].beta : std::nullopt;
}

}  // namespace

int UpdatedReliability::follow(int inspection) {
  const HiddenMessages quiet(hiddenLevel(settings_.monitor, 1));
  const int weld = inspection == noRecord ? point_ : weldOwner(inspection);
  failure_ = analysisName(ownerName(weld), PointAnalysis::CgFailure);
  observed_.clear();
  inspections_ = 0;
  ServiceLife life;
  if (CMNLIF(life) != 0) return 1;
  weldBegins_ = weld == point_ ? life.start : ISPTIM(weld);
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

std::optional<ReliabilityAt> UpdatedReliability::at(double time) {
  std::optional<double> now, later;
  if (time <= weldBegins_) {
    now = later = certainBeta;  // a new weld has not failed yet
    if (isAnnual() && analyse(time + 1, Probability::UntilThen) == 0) later = betaOfStep(0);
  } else if (analyse(time, probability_) == 0) {
    now = betaOfStep(0);
    later = isAnnual() ? betaOfStep(1) : now;
  }
  if (wasInterrupted_) return {};
  if (!later) {
    // A weld that never fails has no design point.
    if (occurrenceOf(failure_) != Occurrence::Nowhere) return {};
    now = later = certainBeta;
  }
  const ReliabilityAt found{.time = time,
                            .beta = isAnnual() ? annualIndex(now, *later) : *later,
                            .logSurvival = DISLNP(now.value_or(*later)),
                            .logSurvivalLater = DISLNP(*later)};
  tell(found);
  return found;
}

int UpdatedReliability::analyse(double time, Probability probability) {
  const std::string variable = inputOf(serviceLifeValue(lifeEnd)).variable;
  if (CMNPST(variable, time, time, 1, probability) != 0) return 1;
  AnalysisRequest request{.object = {ModelObject::Event, failure_}};
  if (!observed_.empty()) request.condition = {ModelObject::Event, observed_};
  const int level = settings_.monitor == Monitor::Off ? 2 : 1;
  const HiddenMessages quiet(hiddenLevel(settings_.monitor, level));
  const int status = PIRUN(request);
  wasInterrupted_ = status == static_cast<int>(Status::Interrupted);
  return status;
}

void UpdatedReliability::tellWhyNot() const { tellCertainty(failure_, point_); }

void UpdatedReliability::tell(const ReliabilityAt& found) const {
  if (settings_.monitor == Monitor::Off) return;
  fill("$$$$$$$$: Beta = $$$.$$$ at $$$$.$$", fatiguePoints.name(point_), found.beta, found.time);
  if (inspections_ > 0) {
    fill("conditioned on $$ " + std::string(inspections_ > 1 ? "inspections" : "inspection"),
         inspections_);
  }
  MSGUSE(0);
}

}  // namespace korvelt
