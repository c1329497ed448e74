// In what order the variables of each subproblem are evaluated, and where their coordinates stand.
//
// A variable has the rank 1 when it depends on no other one of its subproblem, and else one more
// than the highest on which it depends. Variables are sorted by rank, and by number within it.
#include <algorithm>

#include "base/refusal.h"
#include "engine/model/sources.h"
#include "engine/model/steps.h"

namespace korvelt {
namespace {

class Ranking {
 public:
  explicit Ranking(AnalysisModel& model) : model_(model), ranks_(model.variables.size(), unknown) {}

  Status order() {
    for (std::size_t i = 0; i < model_.variables.size(); ++i) {
      const ModelVariable& variable = model_.variables[i];
      if (variable.group >= 0) continue;  // its group stands for it
      const Status status = rank(static_cast<int>(i));
      if (status != Status::Ok) return status;
      model_.subproblems[static_cast<std::size_t>(variable.subproblem)].order.push_back(
          static_cast<int>(i));
    }
    for (Subproblem& problem : model_.subproblems) {
      std::ranges::stable_sort(problem.order, {}, [this](int each) { return rankOf(each); });
      collectSources(problem);
    }
    return Status::Ok;
  }

 private:
  static constexpr int unknown = 0, open = -1;

  ModelVariable& at(int variable) { return model_.variables[static_cast<std::size_t>(variable)]; }
  int& rankOf(int variable) { return ranks_[static_cast<std::size_t>(variable)]; }

  // Correlated variables are known by the first of them.
  const std::string& nameOf(int variable) {
    const auto* group = std::get_if<ModelVariable::Group>(&at(variable).kind);
    return at(group == nullptr ? variable : group->members.front()).name;
  }

  // Calls `visit` for each variable of the same subproblem on which this one depends.
  template <class Visit>
  void forEachOwnSource(int variable, Visit&& visit) {
    forEachSource(model_.variables, variable, [&](int source) {
      if (at(source).subproblem == at(variable).subproblem) visit(source);
    });
  }

  Status rank(int variable) {
    if (rankOf(variable) == open) {
      return refuseNow("It is not possible to set up a calculation sequence",
                       "for the random variables. Two or more variables depend on each other:",
                       nameOf(variable));
    }
    if (rankOf(variable) != unknown) return Status::Ok;
    rankOf(variable) = open;
    int highest = 0;
    Status status = Status::Ok;
    forEachOwnSource(variable, [&](int source) {
      if (status == Status::Ok) status = rank(source);
      highest = std::max(highest, rankOf(source));
    });
    rankOf(variable) = highest + 1;
    return status;
  }

  // Who depends on whom, each list in the order of calculation.
  void collectSources(const Subproblem& problem) {
    std::vector<int> place(model_.variables.size());
    for (std::size_t i = 0; i < problem.order.size(); ++i)
      place[static_cast<std::size_t>(problem.order[i])] = static_cast<int>(i);
    for (const int variable : problem.order) {
      std::vector<int>& sources = at(variable).sources;
      forEachOwnSource(variable, [&](int source) {
        const std::vector<int>& behind = at(source).sources;
        sources.insert(sources.end(), behind.begin(), behind.end());
      });
      sortOnce(sources, place);
      sources.push_back(variable);
      if (auto* derivative = std::get_if<ModelVariable::TimeDerivative>(&at(variable).kind))
        sortOnce(derivative->sequence, place);
      for (const int source : sources)
        if (source != variable) at(source).dependants.push_back(variable);
      at(variable).dependants.push_back(variable);
    }
  }

  static void sortOnce(std::vector<int>& variables, const std::vector<int>& place) {
    std::ranges::sort(variables, {},
                      [&](int each) { return place[static_cast<std::size_t>(each)]; });
    const auto repeated = std::ranges::unique(variables);
    variables.erase(repeated.begin(), repeated.end());
  }

  AnalysisModel& model_;
  std::vector<int> ranks_;
};

// The places of all coordinates in V and Z. Correlated variables have theirs in their group.
void layOut(AnalysisModel& model) {
  for (Subproblem& problem : model.subproblems) {
    for (const int each : problem.order) {
      ModelVariable& variable = model.variables[static_cast<std::size_t>(each)];
      variable.z = problem.zSize;
      problem.zSize += variable.dimension;
      if (!isRandom(variable)) continue;
      variable.v = problem.vSize;
      problem.vSize += variable.dimension;
    }
  }
  for (ModelVariable& variable : model.variables) {
    if (variable.group < 0) continue;
    const ModelVariable& group = model.variables[static_cast<std::size_t>(variable.group)];
    variable.v = group.v + variable.position;
    variable.z = group.z + variable.position;
  }
}

}  // namespace

Status orderCalculation(Draft& draft) {
  const Status status = Ranking(draft.model).order();
  if (status == Status::Ok) layOut(draft.model);
  return status;
}

}  // namespace korvelt
