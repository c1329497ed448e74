#include "engine/driver/preparation.h"

#include "base/refusal.h"
#include "engine/driver/run.h"
#include "engine/driver/stored_state.h"
#include "engine/form/generated_distribution.h"
#include "engine/system/event_probability.h"

namespace korvelt {
namespace {

void attachInnerAnalyses(Analysis& analysis) {
  const std::vector<ModelVariable>& variables = analysis.model.variables;
  for (int i = 0; i < static_cast<int>(variables.size()); ++i) {
    Evaluator& owner = analysis.evaluators[variables[i].subproblem];
    if (std::holds_alternative<ModelVariable::Generated>(variables[i].kind))
      owner.attach(i, generatedDistribution(analysis, i));
    else if (std::holds_alternative<ModelVariable::EventProbability>(variables[i].kind))
      owner.attach(i, eventProbability(analysis, i));
  }
}

Status prepare(AnalysisModel model, const AnalysisOptions& options,
               std::unique_ptr<Analysis>& analysis) {
  auto prepared = std::make_unique<Analysis>(std::move(model), options);
  prepared->history = {};  // that of the last run stays until another one begins
  attachInnerAnalyses(*prepared);
  for (Evaluator& evaluator : prepared->evaluators)
    if (const Status status = evaluator.initialise(); status != Status::Ok) return status;
  analysis = std::move(prepared);
  return Status::Ok;
}

// Whether a stored model was made for this type of analysis, which is stored apart from it. Only
// where a probability is sought do the coordinates have importance groups.
bool isMadeFor(AnalysisType type, const AnalysisModel& model) {
  const bool isContinuous =
      type == AnalysisType::CrossingRate || type == AnalysisType::ProcessProbability;
  const bool isDiscrete = type == AnalysisType::ProcessDistribution;
  const bool findsProbability = isContinuous || type == AnalysisType::Probability;
  const int grouped = findsProbability ? model.subproblems[model.top()].vSize : 0;
  return model.process.continuous == isContinuous && model.process.discrete == isDiscrete &&
         std::ssize(model.importanceGroups) == grouped;
}

}  // namespace

Status DRPREP(const SetUpRequest& request, std::unique_ptr<Analysis>& analysis) {
  AnalysisModel model;
  if (const Status status = readAnalysisModel(request, model); status != Status::Ok) return status;
  return prepare(std::move(model), request.options, analysis);
}

Status restoreAnalysis(std::unique_ptr<Analysis>& analysis) {
  const StoredResult result = currentResult();
  AnalysisOptions options = standardOptions();
  if (!readNamedOptions(result.values(), options)) return Status::Failed;
  continueOptions(options);
  AnalysisModel model;
  if (!readState(result.state(), model) || !isMadeFor(options.type, model))
    return refuseNow("Cannot restart analysis. The state of the result cannot be read.");
  return prepare(std::move(model), options, analysis);
}

}  // namespace korvelt
