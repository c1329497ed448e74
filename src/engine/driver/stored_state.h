// The model of an analysis as a result keeps it, so that the analysis can go on later.
#pragma once

#include "engine/model/analysis_model.h"
#include "engine/results/result_parts.h"

namespace korvelt {

StoredState stateOf(const AnalysisModel& model);

// False: the state was written by another version, or is damaged. Every count and every index in
// the model has been checked.
bool readState(const StoredState& state, AnalysisModel& model);

}  // namespace korvelt
