#include "app/analyses/next_inspection.h"

#include <cmath>

#include "app/tables/fatigue_points.h"
#include "base/messages.h"
#include "numerics/root_search.h"

namespace korvelt {
namespace {

constexpr double sameTime = 1e-3;  // years

}  // namespace

InspectionSearch::InspectionSearch(UpdatedReliability& reliability, const PointPlan& plan,
                                   const PlanSettings& settings, const PlanTimes& times)
    : reliability_(reliability),
      plan_(plan),
      settings_(settings),
      times_(times),
      name_(fatiguePoints.name(plan.point)) {}

std::optional<PlannedInspection> InspectionSearch::next() {
  analyses_ = 0;
  reach_ = PointPlan::Reach::EndOfLife;
  return settings_.type == PlanType::Prescribed ? nextPrescribed() : nextOptimised();
}

double InspectionSearch::from() const {
  return plan_.inspections.empty() ? times_.start : plan_.inspections.back().time;
}

InspectionSearch::Found InspectionSearch::stop(PointPlan::Reach reach) {
  reach_ = reach;
  return {};
}

InspectionSearch::Found InspectionSearch::missTarget(double time) {
  tellMissedTarget(name_, plan_.target, time);
  return stop(PointPlan::Reach::TargetMissed);
}

std::optional<double> InspectionSearch::indexAt(double time) {
  ++analyses_;
  const std::optional<double> beta = reliability_.at(time);
  if (beta) return beta;
  stop(reliability_.wasInterrupted() ? PointPlan::Reach::Interrupted : PointPlan::Reach::Stopped);
  if (reliability_.wasInterrupted()) return {};
  fill("$$$$$$$$: Unable to calculate beta at $$$$.$$", name_, time);
  line(name_ + ": Cannot continue planning from this point");
  return {};
}

// The last of the given times at which the index is above the target. At the end of the service
// life nobody inspects, but the target must hold until then.
InspectionSearch::Found InspectionSearch::nextPrescribed() {
  std::vector<double> times;
  for (const double time : times_.prescribed) {
    if (time > from() && time < times_.end - sameTime) times.push_back(time);
  }
  times.push_back(times_.end);
  Found before;
  for (const double time : times) {
    const std::optional<double> beta = indexAt(time);
    if (!beta) return {};
    if (*beta < plan_.target) {
      if (before && before->time > from() + sameTime) return before;
      return time == times_.end ? missTarget(time) : Found({time, *beta});
    }
    before = {time, *beta};
  }
  return {};
}

// Where the index falls to the target.
InspectionSearch::Found InspectionSearch::nextOptimised() {
  const std::optional<double> atEnd = indexAt(times_.end);
  if (!atEnd || *atEnd > plan_.target - settings_.accuracy) return {};
  PlannedInspection below{times_.end, *atEnd};
  while (below.time - from() > settings_.accuracy) {
    const double time = from() + (below.time - from()) / 2;
    const std::optional<double> beta = indexAt(time);
    if (!beta) return {};
    if (*beta >= plan_.target) return whereIndexIs({time, *beta}, below);
    below = {time, *beta};
  }
  // Not even at the beginning. Another inspection at this time would not help.
  if (!plan_.inspections.empty()) return missTarget(from());
  return PlannedInspection{from(), below.beta};
}

InspectionSearch::Found InspectionSearch::whereIndexIs(const PlannedInspection& above,
                                                       const PlannedInspection& below) {
  PlannedInspection last = above, lastAbove = above;
  bool isFailed = false;
  const auto distance = [&](double time) {
    const bool isLate = analyses_ >= settings_.mostAnalyses;
    const std::optional<double> beta = isLate ? std::nullopt : indexAt(time);
    if (isLate) {
      line(name_ + ": No convergence achieved");
      stop(PointPlan::Reach::Stopped);
    }
    isFailed = !beta;
    if (!beta) return 0.0;  // ends the search
    last = {time, *beta};
    const double difference = *beta - plan_.target;
    if (difference >= 0) lastAbove = last;
    return std::abs(difference) < settings_.accuracy ? 0 : difference;
  };
  YZEROR(above.time, above.beta - plan_.target, below.time, below.beta - plan_.target, distance,
         settings_.accuracy);
  if (isFailed) return {};
  // Where the index jumps, the target holds before the jump.
  return std::abs(last.beta - plan_.target) < settings_.accuracy ? last : lastAbove;
}

void tellMissedTarget(const std::string& point, double target, double time) {
  fill("$$$$$$$$: CANNOT MAINTAIN TARGET RELIABILITY: $$$.$$$ at time $$$$.$$", point, target,
       time);
}

}  // namespace korvelt
