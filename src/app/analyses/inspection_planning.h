// Inspection planning: when each fatigue point must be inspected so that its reliability index
// against crack growth stays above its target. Each planned inspection is expected to find no
// crack; the search goes on from there to the end of the service life.
//
// The settings say how (planSettings, tables/inspection_plans.h): an inspection comes where the
// index has fallen to the target, or at the last of the prescribed times at which it still meets
// it.
#pragma once

#include <string>
#include <vector>

#include "app/tables/app_table.h"
#include "base/status.h"

namespace korvelt {

struct PlanRequest {
  std::string name, description = {};
  double start = 0;  // of the search
  std::vector<Record<fatiguePoints>> points = {};
  int leftOut = 0;  // points that were asked for, and for which the plan has no room
};
inline constexpr std::size_t mostPlannedPoints = 100;

// Makes a plan and tells what it finds. What an interrupted search has found is kept. Failed after
// a recorded error, and there is no plan: none of the points could be planned.
Status IPLRUN(const PlanRequest& request);

}  // namespace korvelt
