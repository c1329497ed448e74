// The set-up of an analysis: what the engineer has defined becomes the AnalysisModel that the
// methods work with. Only the records that the analysed object needs are read.
//
//   const AnalysisOptions options = DROPTS(RunType::Probability);
//   AnalysisModel model;
//   if (readAnalysisModel(event, options, model) != Status::Ok) return;
#pragma once

#include "engine/basis/options.h"
#include "engine/model/analysis_model.h"

namespace korvelt {

// `object` is the record of an event, or of a variable whose own distribution or value is wanted.
// Failed: the model cannot be analysed so; messages have named what is wrong.
Status readAnalysisModel(int object, const AnalysisOptions& options, AnalysisModel& model);

}  // namespace korvelt
