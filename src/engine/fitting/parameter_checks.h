// Refuses parameters that contradict themselves, theory or the data, before a fit begins.
#pragma once

#include "engine/fitting/parameter_search.h"

namespace korvelt {

// False, after a message.
[[nodiscard]] bool areParametersUsable(const FitProblem& problem);

}  // namespace korvelt
