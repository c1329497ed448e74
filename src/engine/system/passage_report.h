// What analyses of continuous processes print and store.
#pragma once

#include "engine/system/process_span.h"

namespace korvelt {

// The mean crossing rate of a system, and of each of its cut sets when there are several.
Status CRRSRT(Analysis& analysis, const SystemRequest& request, const CrossingRates& ofSets,
              const CrossingRate& crossings);

// That of a nested analysis.
Status CRTAAP(Analysis& analysis, const SystemRequest& request, const CrossingRate& crossings);

// The probability of a first passage.
Status CRRSCP(Analysis& analysis, const SystemRequest& request, const SystemResult& result);

}  // namespace korvelt
