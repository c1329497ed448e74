// The crossing rate of a system in which some random variables stay as they are while the time goes
// on. Its global event (model/time_derivatives.cpp) is the failure at one moment.
#pragma once

#include "engine/system/crossing_rate.h"

namespace korvelt {

// As CRRENT, for a nested analysis.
Status findGlobalCrossings(Analysis& analysis, const SystemRequest& request,
                           std::optional<SystemResult>& last, CrossingRate& crossings);

}  // namespace korvelt
