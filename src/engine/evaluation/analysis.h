// One analysis, from its set-up to its stored result. There is no current one: whoever needs it
// gets it as an argument, or only the part of it that is needed.
#pragma once

#include <vector>

#include "engine/basis/options.h"
#include "engine/basis/random_stream.h"
#include "engine/basis/run_history.h"
#include "engine/evaluation/evaluator.h"
#include "engine/model/analysis_model.h"
#include "engine/results/result_parts.h"

namespace korvelt {

struct Analysis {
  // For tests and for DRPREP, which adds the inner analyses. The evaluators are not initialised
  // yet.
  Analysis(AnalysisModel theModel, const AnalysisOptions& theOptions);
  Analysis(const Analysis&) = delete;  // evaluators refer to the model
  Analysis& operator=(const Analysis&) = delete;

  const AnalysisModel model;
  AnalysisOptions options;            // methods only read them
  std::vector<Evaluator> evaluators;  // one for each subproblem
  RandomStream random;
  RunHistory history;
  ResultWriter result;  // idle when nothing is stored

  Evaluator& system() { return evaluators[static_cast<std::size_t>(model.system)]; }
  Evaluator& top() { return evaluators[static_cast<std::size_t>(model.top())]; }

  // The options of the search in a subproblem.
  SearchKind searchKind(ProblemKind kind) const;
};

// Gives the parameters of the study the values of this step (from 1), everywhere. Failed: they
// cannot have them; the step is left out.
Status DRCHPS(Analysis& analysis, int step);

}  // namespace korvelt
