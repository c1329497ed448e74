#pragma once

#include "app/tables/inspection_plans.h"
#include "base/status.h"

namespace korvelt {

// Prints a plan: all inspections in the order of their times, or point by point. Ok, also when the
// user has stopped the listing; Failed after a recorded error.
enum class PlanOrder { Chronological, Pointwise };
Status IPLPRI(Record<inspectionPlans>, PlanOrder order);

}  // namespace korvelt
