// The course of a run: prepared, analysed for every step of its parameter study, stored.
#pragma once

#include "engine/driver/result_header.h"
#include "engine/driver/run.h"

namespace korvelt {

// `record` is the event or the variable that was made of the request.
Status DRPRDI(const AnalysisRequest& request, const RunTitle& title, int record, Indices& indices);

// The same from the state that the current result keeps.
Status restartRun(const RunTitle& title);

}  // namespace korvelt
