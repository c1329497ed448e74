// The distribution of a variable without simulation: its values along the direction in which it
// rises fastest from the medians.
#pragma once

#include "engine/evaluation/analysis.h"

namespace korvelt {

// Finds, tells and stores the distribution.
Status FDMDRV(Analysis& analysis);

}  // namespace korvelt
