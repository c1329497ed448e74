// Correlated variables. All that are correlated with each other, directly or through others, form a
// group: a variable of its own, to whose coordinates everybody refers from then on.
#include <algorithm>

#include "base/messages.h"
#include "base/refusal.h"
#include "engine/model/steps.h"
#include "engine/objects/assignments.h"

namespace korvelt {
namespace {

class Grouping {
 public:
  explicit Grouping(Draft& draft) : draft_(draft), groups_(draft.model.variables.size(), none) {}

  Status find(std::vector<std::vector<int>>& members) {
    int count = 0;
    for (std::size_t i = 0; i < groups_.size(); ++i) {
      std::vector<int> partners;
      const Status status = partnersOf(static_cast<int>(i), partners);
      if (status != Status::Ok) return status;
      if (partners.empty() || groups_[i] != none) continue;
      if (const Status reached = spread(static_cast<int>(i), count); reached != Status::Ok)
        return reached;
      ++count;
    }
    members.resize(static_cast<std::size_t>(count));
    moveToFront(members);
    for (std::vector<int>& each : members)
      std::ranges::stable_partition(each, [this](int member) { return isLimited(member); });
    return Status::Ok;
  }

 private:
  static constexpr int none = -1;

  // Only the first member of a group has a coordinate that tells its value whatever the others are.
  // So a search keeps the limits of that one everywhere, its own and those of a copy.
  bool isLimited(int member) const {
    return std::ranges::any_of(draft_.model.variables, [&](const ModelVariable& each) {
      const bool isCopy = each.inputs.size() == 1 && each.inputs[0].source &&
                          each.inputs[0].source->variable == member;
      if (each.record == noRecord || (!isCopy && &each != &draft_.variable(member))) return false;
      const SearchBounds bounds = PIGEOB(each.record);
      return bounds.lower || bounds.upper;
    });
  }

  Status partnersOf(int variable, std::vector<int>& partners) {
    const ModelVariable& each = draft_.variable(variable);
    if (each.record == noRecord) return Status::Ok;
    const std::vector<StoredCorrelation>& all = draft_.stored.correlations(each.record);
    if (all.size() > StoredVariables::mostCorrelations) {
      line("Too many correlations defined for", GTVRNM(each.record));
      return refuseNow("Max", StoredVariables::mostCorrelations,
                       "correlations are allowed for one variable");
    }
    for (const StoredCorrelation& correlation : all) {
      const int partner = draft_.find(correlation.partner, each.subproblem);
      if (partner >= 0 && sameModel(draft_.variable(partner), each)) partners.push_back(partner);
    }
    return Status::Ok;
  }

  // A variable of a generated distribution is correlated only within it.
  static bool sameModel(const ModelVariable& one, const ModelVariable& other) {
    return one.subproblem == other.subproblem ||
           std::max(one.subproblem, other.subproblem) < draftProblem::firstGenerated;
  }

  Status spread(int first, int group) {
    std::vector<int> open{first};
    groups_[static_cast<std::size_t>(first)] = group;
    while (!open.empty()) {
      std::vector<int> partners;
      const int next = open.back();
      open.pop_back();
      if (const Status status = partnersOf(next, partners); status != Status::Ok) return status;
      for (const int partner : partners) {
        int& of = groups_[static_cast<std::size_t>(partner)];
        if (of != none) continue;
        of = group;
        open.push_back(partner);
      }
    }
    return Status::Ok;
  }

  // The members of all groups stand before the other variables. Each changes places with the one
  // that stands there, so that the others may change their order too.
  void moveToFront(std::vector<std::vector<int>>& members) {
    std::vector<int>& order = draft_.order;
    std::size_t next = 0;
    for (std::size_t group = 0; group < members.size(); ++group) {
      for (std::size_t i = next; i < order.size(); ++i) {
        if (groups_[static_cast<std::size_t>(order[i])] != static_cast<int>(group)) continue;
        members[group].push_back(order[i]);
        std::swap(order[i], order[next++]);
      }
    }
  }

  Draft& draft_;
  std::vector<int> groups_;  // by variable
};

// The variable that stands for correlated ones, with the coefficients of all pairs.
void NTFVAR(Draft& draft, const std::vector<int>& members) {
  const int index = draft.add(noRecord, draft.variable(members[0]).subproblem);
  ModelVariable::Group group{members, {}};
  std::vector<ModelInput> coefficients;
  for (std::size_t i = 0; i < members.size(); ++i) {
    ModelVariable& member = draft.variable(members[i]);
    member.group = index;
    member.position = static_cast<int>(i);
    const std::vector<StoredCorrelation>& correlations = draft.stored.correlations(member.record);
    for (std::size_t j = i + 1; j < members.size(); ++j) {
      ModelInput& input = coefficients.emplace_back();
      const auto found = std::ranges::find(correlations, draft.variable(members[j]).record,
                                           &StoredCorrelation::partner);
      group.ofFractiles.push_back(found == correlations.end() || found->ofFractiles ? 1 : 0);
      if (found == correlations.end()) continue;
      const StoredValue& value = found->coefficient;
      input.value = value.number;
      if (value.object == noRecord) continue;
      input.source = {draft.find(value.object, member.subproblem),
                      std::max(value.coordinate, 1) - 1};
    }
  }
  ModelVariable& variable = draft.variable(index);
  variable.dimension = static_cast<int>(members.size());
  variable.inputs = std::move(coefficients);
  variable.kind = std::move(group);
}

bool holdsGenerated(Draft& draft, const std::vector<int>& members) {
  return std::ranges::any_of(members, [&](int member) {
    return std::holds_alternative<ModelVariable::Generated>(draft.variable(member).kind);
  });
}

// The variables of each generated distribution follow each other, led by the sum that it begins
// with; behind them stand the others.
void gatherDefinitions(Draft& draft) {
  std::size_t& next = draft.ahead;
  std::vector<int>& order = draft.order;
  const int problems = static_cast<int>(draft.model.subproblems.size());
  for (int problem = draftProblem::firstGenerated; problem < problems; ++problem) {
    const std::size_t first = next;
    std::size_t sum = next;
    for (std::size_t i = next; i < order.size(); ++i) {
      const ModelVariable& variable = draft.variable(order[i]);
      if (variable.subproblem != problem) continue;
      if (std::holds_alternative<ModelVariable::Sum>(variable.kind)) sum = next;
      std::swap(order[i], order[next++]);
    }
    std::swap(order[first], order[sum]);
  }
}

}  // namespace

Status groupVariables(Draft& draft) {
  std::vector<std::vector<int>> groups;
  if (const Status status = Grouping(draft).find(groups); status != Status::Ok) return status;
  for (const std::vector<int>& members : groups) {
    draft.ahead += members.size();
    if (!holdsGenerated(draft, members)) NTFVAR(draft, members);
  }
  gatherDefinitions(draft);
  for (const std::vector<int>& members : groups)
    if (holdsGenerated(draft, members)) NTFVAR(draft, members);
  return Status::Ok;
}

}  // namespace korvelt
