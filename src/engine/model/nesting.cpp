// Which variables of a nested analysis belong to its outer loop. At first these are the variables
// that are met from the analysed event; those on which its system is conditioned join them, and
// those go back that the engineer wants to be integrated in the system.
#include <algorithm>

#include "base/messages.h"
#include "base/refusal.h"
#include "engine/model/sources.h"
#include "engine/model/steps.h"

namespace korvelt {
namespace {

using draftProblem::outer, draftProblem::system;

// Constants, and functions of nothing but constants, are computed in the outer loop.
void moveConstants(Draft& draft) {
  enum class Fixed { Unknown, Open, No, Yes };
  std::vector<Fixed> fixed(draft.model.variables.size(), Fixed::Unknown);
  const auto isFixed = [&](auto&& self, int index) -> bool {
    Fixed& known = fixed[static_cast<std::size_t>(index)];
    if (known != Fixed::Unknown) return known == Fixed::Yes;
    known = Fixed::Open;  // one that depends on itself is found when the calculation is ordered
    const ModelVariable& variable = draft.variable(index);
    bool all = std::holds_alternative<ModelVariable::Constant>(variable.kind) ||
               std::holds_alternative<ModelVariable::Computed>(variable.kind);
    if (all)
      forEachSource(draft.model.variables, index,
                    [&](int source) { all = self(self, source) && all; });
    fixed[static_cast<std::size_t>(index)] = all ? Fixed::Yes : Fixed::No;
    return all;
  };
  for (std::size_t i = 0; i < draft.model.variables.size(); ++i) {
    ModelVariable& variable = draft.model.variables[i];
    if (variable.subproblem == system && isFixed(isFixed, static_cast<int>(i)))
      variable.subproblem = outer;
  }
}

// The variables that are assigned to the probability as its conditioning variables.
void moveConditioning(Draft& draft) {
  const auto probability = std::ranges::find_if(draft.order, [&](int index) {
    return std::holds_alternative<ModelVariable::EventProbability>(draft.variable(index).kind);
  });
  if (probability == draft.order.end()) return;
  const int record = draft.variable(*probability).record;
  for (const int each : get(record, variableRecord.conditioning)) {
    const int index = draft.find(each, system);
    if (index >= 0) {
      draft.variable(index).subproblem = outer;
      continue;
    }
    say(Level::Usual, "WARNING: Conditioning variable", GTVRNM(each), "assigned to variable",
        GTVRNM(record), "is not a part of the model. Ignored.");
  }
}

// Variables of the outer loop that are to be integrated in the system go there, with the functions
// that depend on them.
Status moveIntegrated(Draft& draft) {
  std::vector<char> moves(draft.model.variables.size(), 0);
  const auto moving = [&](int index) -> char& { return moves[static_cast<std::size_t>(index)]; };
  for (std::size_t i = 0; i < moves.size(); ++i) {
    const ModelVariable& variable = draft.model.variables[i];
    moves[i] = variable.subproblem == outer && isRandom(variable) && variable.record != noRecord &&
               get(variable.record, variableRecord.subLevel) != 0;
  }

  // All on which the events of the system depend.
  std::vector<int> needed;
  std::vector<char> met(moves.size(), 0);
  const auto meet = [&](int index) {
    if (met[static_cast<std::size_t>(index)]++ == 0) needed.push_back(index);
  };
  for (const SingleEvent& event : draft.problem(system).events) meet(event.left.variable);
  for (std::size_t i = 0; i < needed.size(); ++i)
    forEachSource(draft.model.variables, needed[i], meet);

  for (bool changed = true; changed;) {
    changed = false;
    for (const int each : needed) {
      const ModelVariable& variable = draft.variable(each);
      if (variable.subproblem != outer || moving(each) != 0) continue;
      bool follows = false;
      forEachSource(draft.model.variables, each,
                    [&](int source) { follows = follows || moving(source) != 0; });
      if (!follows) continue;
      if (!std::holds_alternative<ModelVariable::Computed>(variable.kind)) {
        const std::string name = GTVRNM(variable.record);
        return refuseNow(
            "Error from DRCRSL - Sublevel integration: A parameter of variable", name,
            "depends on the value of an inner loop variable in a nested analysis. Another inner "
            "loop variable also depends on the value of",
            name +
                ". The variable must be defined as an inner loop variable. Hint: Use ASSIGN "
                "SUB-LEVEL-INTEGRATION for",
            name + ".");
      }
      moving(each) = 1;
      changed = true;
    }
  }
  for (std::size_t i = 0; i < moves.size(); ++i)
    if (moves[i] != 0) draft.model.variables[i].subproblem = system;
  return Status::Ok;
}

// A group belongs where its members do, and nothing in the outer loop depends on the system but the
// probability itself.
Status checkLoops(Draft& draft) {
  for (ModelVariable& variable : draft.model.variables) {
    const auto* group = std::get_if<ModelVariable::Group>(&variable.kind);
    if (group == nullptr) continue;
    variable.subproblem = draft.variable(group->members[0]).subproblem;
    const bool together = std::ranges::all_of(group->members, [&](int member) {
      return draft.variable(member).subproblem == variable.subproblem;
    });
    if (together) continue;
    line("ERROR: Variables cannot be split",
         "between levels in a nested analysis. They are correlated:");
    for (const int member : group->members) MSGTXT(1, draft.variable(member).name);
    MSGUSE(Level::Warning);
    return Status::Failed;
  }
  for (std::size_t i = 0; i < draft.model.variables.size(); ++i) {
    const ModelVariable& variable = draft.model.variables[i];
    if (variable.subproblem != outer) continue;
    int inner = -1;
    forEachSource(draft.model.variables, static_cast<int>(i), [&](int source) {
      if (draft.variable(source).subproblem == system) inner = source;
    });
    if (inner < 0) continue;
    return refuseNow(
        "Variable", variable.name, "belongs to the outer loop of a nested analysis, but depends on",
        draft.variable(inner).name + ", which does not. Assign both as conditioning variables.");
  }
  return Status::Ok;
}

}  // namespace

Status nestVariables(Draft& draft) {
  if (draft.model.nested()) {
    if (!draft.continuous()) {  // there the time decides
      moveConstants(draft);
      moveConditioning(draft);
    }
    if (const Status status = moveIntegrated(draft); status != Status::Ok) return status;
  }
  if (const Status status = checkLoops(draft); status != Status::Ok) return status;
  std::stable_sort(draft.order.begin() + static_cast<std::ptrdiff_t>(draft.ahead),
                   draft.order.end(), [&](int one, int other) {
                     return draft.variable(one).subproblem < draft.variable(other).subproblem;
                   });
  return Status::Ok;
}

}  // namespace korvelt
