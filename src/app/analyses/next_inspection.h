// The search for the next time at which a fatigue point must be inspected.
#pragma once

#include <optional>
#include <string>

#include "app/analyses/updated_reliability.h"
#include "app/tables/inspection_plans.h"

namespace korvelt {

class InspectionSearch {
 public:
  // Its arguments must outlive it.
  InspectionSearch(UpdatedReliability& reliability, const PointPlan& plan,
                   const PlanSettings& settings, const PlanTimes& times);

  // The next inspection after the last one of the plan. Nothing when it goes no further; reach()
  // then tells why, and message lines do unless it has reached the end of the service life.
  std::optional<PlannedInspection> next();
  PointPlan::Reach reach() const { return reach_; }

 private:
  using Found = std::optional<PlannedInspection>;
  Found nextPrescribed();
  Found nextOptimised();
  Found whereIndexIs(const PlannedInspection& above, const PlannedInspection& below);

  std::optional<double> indexAt(double time);
  Found stop(PointPlan::Reach reach);
  Found missTarget(double time);
  double from() const;

  UpdatedReliability& reliability_;
  const PointPlan& plan_;
  const PlanSettings& settings_;
  const PlanTimes& times_;
  const std::string name_;  // of the point
  int analyses_ = 0;        // in the search for this inspection
  PointPlan::Reach reach_ = PointPlan::Reach::EndOfLife;
};

// The message that a target is missed at a time.
void tellMissedTarget(const std::string& point, double target, double time);

}  // namespace korvelt
