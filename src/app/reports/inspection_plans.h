#pragma once

namespace korvelt {

// Prints a plan: all inspections in the order of their times, or point by point. 0, also when the
// user has stopped the listing; 1 after a recorded error.
enum class PlanOrder { Chronological, Pointwise };
[[nodiscard]] int IPLPRI(int plan, PlanOrder order);

}  // namespace korvelt
