// The event of a nested analysis: it depends on outer variables and on the probabilities of inner
// events, each of them an analysis of the system.
#pragma once

#include "engine/system/cut_set.h"

namespace korvelt {

// Its first-order probability, printed and stored as the request says. The result has the form of a
// system's with one cut set of one event. `before` is that of the last step of a parameter study,
// if there was one.
Status DRGBFM(Analysis& analysis, const SystemRequest& request, const SystemResult* before,
              SystemResult& result);

}  // namespace korvelt
