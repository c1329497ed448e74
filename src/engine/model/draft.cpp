#include "engine/model/draft.h"

#include <algorithm>

namespace korvelt {
namespace {

// Where a record is looked up: together in the outer loop and the system.
long long keyOf(int record, int subproblem) {
  return (static_cast<long long>(std::max(subproblem, draftProblem::system)) << 32) + record;
}

}  // namespace

Draft::Draft(int analysedObject, const AnalysisOptions& analysisOptions)
    : object(analysedObject), options(analysisOptions) {
  model.subproblems.resize(2);
  problem(draftProblem::outer).kind = ProblemKind::GlobalEvent;
  problem(draftProblem::system).kind = ProblemKind::System;
}

bool Draft::searchesDesignPoints() const {
  const bool probability = continuous() || options.type == AnalysisType::Probability;
  switch (options.method) {
    case AnalysisMethod::Form:
    case AnalysisMethod::Sorm:
    case AnalysisMethod::AxisOrthogonalSimulation:
    case AnalysisMethod::DesignPointSimulation:
      return probability;
    default:
      return false;
  }
}

int Draft::find(int record, int subproblem) const {
  const auto found = found_.find(keyOf(record, subproblem));
  return found == found_.end() ? -1 : found->second;
}

int Draft::add(int record, int subproblem) {
  const int index = static_cast<int>(model.variables.size());
  ModelVariable& added = model.variables.emplace_back();
  added.record = record;
  added.subproblem = subproblem;
  order.push_back(index);
  if (record == noRecord) return index;
  const StoredVariable& read = stored[record];
  added.name = read.name.empty() ? "?name?" : read.name;
  added.dimension = read.dimension;
  found_.emplace(keyOf(record, subproblem), index);
  return index;
}

}  // namespace korvelt
