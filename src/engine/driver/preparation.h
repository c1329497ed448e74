// Analyses that are ready to run: from the model's records (DRPREP in run.h), or from the state
// that a result keeps.
#pragma once

#include <memory>

#include "engine/evaluation/analysis.h"

namespace korvelt {

// The analysis of the current result. Failed: it cannot go on; a message tells why.
Status restoreAnalysis(std::unique_ptr<Analysis>& analysis);

}  // namespace korvelt
