// What an evaluator owns; shared by the files behind evaluator.h.
#pragma once

#include "engine/evaluation/evaluated_variable.h"
#include "engine/evaluation/evaluator.h"
#include "engine/model/sources.h"

namespace korvelt {

struct Evaluator::State {
  State(const AnalysisModel& model, int subproblem, const AnalysisOptions& options);

  EvaluatedVariable& variable(int index) const {
    return *space.variables[static_cast<std::size_t>(index)];
  }

  // Evaluates these variables at the present V.
  Status walk(std::span<const int> variables);
  // The same for a point that is given otherwise; the anchors stand in their places of Z.
  Status place(std::span<const int> variables);
  void anchor(const AnchoredCoordinate& given);
  Status showFailure(Status status, int variable, std::span<const int> variables);
  void forgetDerivatives();
  void printPoint(std::span<const int> variables);

  NumberedInput numbered(InputPlace place) const;

  // Calls `use` for the places at which this subproblem takes an input: its own one, or those
  // through which it goes on to an inner analysis.
  template <class Use>
  void forEachUse(InputPlace place, Use&& use) const;

  EvaluationSpace space;
  const AnalysisOptions& options;
  RunHistory* history = nullptr;

  struct LimitState {
    int z;
    double sign, threshold;
  };
  std::vector<LimitState> limitStates;
  bool analysesOne = false;  // the analysed event is a single one

  int shownFailure = -1;  // the variable without value whose point was shown last: once is enough

  std::vector<int> owners;      // of the coordinates of V
  std::vector<Anchor> anchors;  // by place in Z
  bool isWhole = false;         // all variables have their values at the present V
  std::vector<double> adjoint;  // derivatives of a limit state by Z
  std::vector<double> byInput;  // those of Z by an input
  DerivativeOrigin origin;
};

// ---- Inputs that go on to inner analyses

// Whether somebody who uses an input is, or passes it on to, this place.
bool leadsTo(const AnalysisModel& model, std::span<const InputPlace> users, InputPlace place);

template <class Use>
void Evaluator::State::forEachUse(InputPlace place, Use&& use) const {
  if (space.variables[static_cast<std::size_t>(place.variable)]) return use(numbered(place));
  for (std::size_t i = 0; i < space.variables.size(); ++i) {
    if (!space.variables[i]) continue;
    const ModelVariable::Inner* inner = innerRule(space.model.variables[i]);
    if (inner == nullptr) continue;
    for (std::size_t input = 0; input < inner->users.size(); ++input) {
      if (!leadsTo(space.model, inner->users[input], place)) continue;
      use(numbered({static_cast<int>(i), static_cast<int>(input)}));
    }
  }
}

// ---- Printing (point_print.cpp)

// Shows the values of these variables in a message, and names the one that has none.
void RPPNTV(const EvaluationSpace& space, std::span<const int> variables, int failing);
// Writes them into the run history.
void RPPNTV(const EvaluationSpace& space, std::span<const int> variables, RunHistory& history);
// Writes a limit state with its gradient there.
void DBGGRA(const EvaluationSpace& space, int event, double value, Numbers byV,
            RunHistory& history);

}  // namespace korvelt
