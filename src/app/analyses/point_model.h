// The probabilistic model of a fatigue point: the engine's variables and events with which its
// analyses run. Each analysis updates them first, so they follow the point's data.
#pragma once

#include "app/common/time_points.h"
#include "app/limitstates/function_model.h"
#include "app/tables/fatigue_points.h"

namespace korvelt {

// Creates or updates the variable, and for failures the event, of an analysis. Leaves message lines
// about both. 1 after a recorded error.
[[nodiscard]] int FAPPRB(PointAnalysis analysis, int point, CurveUse use = CurveUse::Mean);

// Whether the variable of an analysis has a value where all that is random has its median. Where it
// has none, every search would fail: 1 after a recorded error, with message lines that say why.
[[nodiscard]] int checkAtMedians(PointAnalysis analysis, int point);

// Has the next analysis repeated for times from the start to the end of the service life, or to the
// first inspection. A negative count goes backwards. 1 after a recorded error.
[[nodiscard]] int FAPPST(int count, Probability probability = Probability::UntilThen);

}  // namespace korvelt
