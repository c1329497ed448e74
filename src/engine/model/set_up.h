// The set-up of an analysis: what the engineer has defined becomes the AnalysisModel that the
// methods work with. Only the records that the analysed object needs are read.
//
//   AnalysisModel model;
//   if (readAnalysisModel({event, DROPTS(RunType::Probability)}, model) != Status::Ok) return;
#pragma once

#include <vector>

#include "engine/basis/object_names.h"
#include "engine/basis/options.h"
#include "engine/model/analysis_model.h"
#include "engine/objects/assignments.h"

namespace korvelt {

struct SetUpRequest {
  int object;  // the record of an event, or of a variable whose own distribution or value is wanted
  const AnalysisOptions& options;
  std::vector<AssignedStudy> studies = {};

  // By these inputs there are sensitivities; none: by those that the engineer has selected.
  std::vector<PartOfVariable> sensitiveTo = {};
};

// Failed: the model cannot be analysed so; messages have named what is wrong.
Status readAnalysisModel(const SetUpRequest& request, AnalysisModel& model);

}  // namespace korvelt
