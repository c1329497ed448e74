#pragma once

#include "app/tables/inspection_plans.h"

namespace korvelt {

// Prints a plan: all inspections in the order of their times, or point by point. 0, also when the
// user has stopped the listing; 1 after a recorded error.
enum class PlanOrder { Chronological, Pointwise };
[[nodiscard]] int IPLPRI(Record<inspectionPlans>, PlanOrder order);

}  // namespace korvelt
