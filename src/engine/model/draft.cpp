#include "engine/model/draft.h"

#include <algorithm>

namespace korvelt {
namespace {

// Where a record is looked up: together in the outer loop and the system.
long long keyOf(int record, int subproblem) {
  return (static_cast<long long>(std::max(subproblem, draftProblem::system)) << 32) + record;
}

}  // namespace

Draft::Draft(const SetUpRequest& analysis)
    : request(analysis), object(analysis.object), options(analysis.options) {
  model.subproblems.resize(2);
  model.system = draftProblem::system;
  problem(draftProblem::outer).kind = ProblemKind::GlobalEvent;
  problem(draftProblem::system).kind = ProblemKind::System;
}

bool Draft::searchesDesignPoints() const {
  switch (options.method) {
    case AnalysisMethod::Form:
    case AnalysisMethod::Sorm:
    case AnalysisMethod::AxisOrthogonalSimulation:
    case AnalysisMethod::DesignPointSimulation:
      return findsProbability();
    default:
      return false;
  }
}

int Draft::find(int record, int subproblem) const {
  const auto found = found_.find(keyOf(record, subproblem));
  if (found != found_.end()) return found->second;
  return subproblem < draftProblem::firstGenerated ? -1 : find(record, draftProblem::system);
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

std::vector<int> Draft::sort() {
  std::vector<int> numbers(order.size());
  std::vector<ModelVariable> sorted;
  sorted.reserve(order.size());
  for (int& index : order) {
    const int number = static_cast<int>(sorted.size());
    numbers[static_cast<std::size_t>(index)] = number;
    sorted.push_back(std::move(variable(index)));
    index = number;
  }
  model.variables = std::move(sorted);
  for (auto& [key, index] : found_) index = numbers[static_cast<std::size_t>(index)];
  return numbers;
}

}  // namespace korvelt
