// Analyses of continuous processes: how often an event occurs in a unit of time, and how likely it
// occurs at least once while the process lasts.
#pragma once

#include "engine/system/crossing_rate.h"

namespace korvelt {

// The mean crossing rate of the analysed event over the duration of the process, printed and stored
// as the request says. `last` is the result of the step before of a parameter study, if there was
// one, and then that of this step, at the start of the process.
Status CRRENT(Analysis& analysis, const SystemRequest& request, std::optional<SystemResult>& last,
              CrossingRate& crossings);

// The probability that the analysed event of the system occurs at the start or later. The result
// has the form of a system's; its cut sets are those at the start. `before` is as in FSGO.
Status CRPROB(Analysis& analysis, const SystemRequest& request, const SystemResult* before,
              SystemResult& result);

}  // namespace korvelt
