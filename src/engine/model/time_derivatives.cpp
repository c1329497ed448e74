// Continuous processes: how fast the variable of each event changes, and which variables stay as
// they are while the time goes on.
//
// With V a function of processes X and of the time t, dV/dt = sum of dV/dX X' + dV/dt: both parts
// and their sum are variables of their own. What does not change with the time belongs to an outer
// loop, in which the system is analysed for each of its points.
#include <algorithm>

#include "base/messages.h"
#include "base/refusal.h"
#include "distributions/numbers.h"
#include "engine/model/sources.h"
#include "engine/model/steps.h"

namespace korvelt {
namespace {

using TimeDerivative = ModelVariable::TimeDerivative;

class RateOfChange {
 public:
  RateOfChange(Draft& draft, int variable) : draft_(draft), variable_(variable) {
    std::vector<char> met(draft.model.variables.size(), 0);
    const auto meet = [&](int index) {
      if (met[static_cast<std::size_t>(index)]++ == 0) behind_.push_back(index);
    };
    meet(variable);
    for (std::size_t i = 0; i < behind_.size(); ++i)
      if (!isSource(behind_[i])) forEachSource(draft.model.variables, behind_[i], meet);
  }

  void add() {
    const int value = addPart(TimeDerivative::Of::Value);
    const bool hasTime = std::ranges::count(behind_, draft_.model.process.time) > 0;
    const int limitState = hasTime ? addPart(TimeDerivative::Of::LimitState) : -1;

    const int both = draft_.add(noRecord, draftProblem::system);
    ModelVariable& sum = draft_.variable(both);
    sum.dimension = draft_.variable(variable_).dimension;
    sum.kind = ModelVariable::Sum{};
    for (const int part : {value, limitState})
      for (int i = 0; part >= 0 && i < sum.dimension; ++i)
        sum.inputs.emplace_back().source = ModelCoordinate{part, i};
    sum.derivativeOf = variable_;
    draft_.variable(variable_).derivative = both;
  }

 private:
  // What lies behind the time, or behind a function whose rate of change is known, does not matter.
  bool isSource(int index) const {
    const ModelVariable& variable = draft_.variable(index);
    return std::holds_alternative<ModelVariable::Time>(variable.kind) ||
           (std::holds_alternative<ModelVariable::Computed>(variable.kind) &&
            variable.derivative >= 0);
  }

  int addPart(TimeDerivative::Of of) {
    const bool byProcesses = of == TimeDerivative::Of::Value;
    TimeDerivative derivative{of, {}, 0};
    std::vector<ModelCoordinate> inputs, terms;
    std::vector<char> changes(draft_.model.variables.size(), 0);
    for (const int each : behind_) {
      const ModelVariable& variable = draft_.variable(each);
      const bool begins =
          byProcesses ? variable.derivative >= 0 : each == draft_.model.process.time;
      if (!begins) continue;
      changes[static_cast<std::size_t>(each)] = 1;
      for (int i = 0; byProcesses && i < variable.dimension; ++i)
        addOnce(terms, {variable.derivative, i});
    }
    // The variables through which the change goes on, until there are no more.
    for (bool found = true; found;) {
      found = false;
      for (const int each : behind_) {
        if (changes[static_cast<std::size_t>(each)] != 0 || isSource(each)) continue;
        bool follows = false;
        forEachSource(draft_.model.variables, each, [&](int source) {
          follows = follows || changes[static_cast<std::size_t>(source)] != 0;
        });
        if (!follows) continue;
        changes[static_cast<std::size_t>(each)] = 1;
        derivative.sequence.push_back(each);
        found = true;
      }
    }
    for (const int each : derivative.sequence) {
      forEachInput(draft_.model.variables, each, [&](InputPlace, const ModelInput& input) {
        if (input.source) addOnce(inputs, *input.source);
      });
    }
    if (std::ranges::count(derivative.sequence, variable_) == 0)
      derivative.sequence.push_back(variable_);  // it does not change
    derivative.terms = static_cast<int>(terms.size());
    inputs.insert(inputs.end(), terms.begin(), terms.end());

    const int index = draft_.add(noRecord, draftProblem::system);
    ModelVariable& added = draft_.variable(index);
    added.dimension = draft_.variable(variable_).dimension;
    added.kind = std::move(derivative);
    for (const ModelCoordinate& each : inputs) added.inputs.emplace_back().source = each;
    return index;
  }

  static void addOnce(std::vector<ModelCoordinate>& all, ModelCoordinate one) {
    if (std::ranges::count(all, one) == 0) all.push_back(one);
  }

  Draft& draft_;
  const int variable_;
  std::vector<int> behind_;  // the variable, and all on which it depends
};

// ---- What does not change with the time

class TimeInvariant {
 public:
  explicit TimeInvariant(Draft& draft)
      : draft_(draft),
        varies_(draft.model.variables.size(), Varies::Unknown),
        onlyMoves_(draft.model.variables.size()) {
    findMovers();
  }

  Status separate() {
    for (std::size_t i = 0; i < varies_.size(); ++i) {
      const int index = static_cast<int>(i);
      if (draft_.variable(index).subproblem == draftProblem::system) varies(index);
    }
    if (status_ != Status::Ok) return status_;
    const auto isInvariant = [&](std::size_t index) { return varies_[index] == Varies::No; };
    bool anyRandom = false;
    for (std::size_t i = 0; i < varies_.size(); ++i)
      anyRandom = anyRandom || (isInvariant(i) && isRandom(draft_.model.variables[i]));
    if (!anyRandom) return Status::Ok;  // one loop is enough
    for (std::size_t i = 0; i < varies_.size(); ++i)
      if (isInvariant(i)) draft_.model.variables[i].subproblem = draftProblem::outer;
    addGlobalEvent();
    return Status::Ok;
  }

 private:
  enum class Varies { Unknown, Open, No, Yes };

  bool isProcess(int index) const {
    const ModelVariable& variable = draft_.variable(index);
    if (const auto* group = std::get_if<ModelVariable::Group>(&variable.kind))
      return std::ranges::any_of(group->members, [this](int each) { return isProcess(each); });
    return variable.derivative >= 0 || isDerivative(variable) ||
           std::holds_alternative<ModelVariable::Time>(variable.kind) ||
           (onlyMoves_[static_cast<std::size_t>(index)] != 0 && isRandom(variable));
  }

  static bool isDerivative(const ModelVariable& variable) {
    return variable.derivativeOf >= 0 || std::holds_alternative<TimeDerivative>(variable.kind);
  }

  // What acts on nothing but derivatives in time is a process like them: at each point of an outer
  // loop the others would move with one speed only.
  void findMovers() {
    std::vector<ModelVariable>& variables = draft_.model.variables;
    const int count = static_cast<int>(variables.size());
    const auto moves = [this](int index) -> char& {
      return onlyMoves_[static_cast<std::size_t>(index)];
    };
    for (int i = 0; i < count; ++i)
      forEachSource(variables, i, [&](int source) { moves(source) = 1; });
    std::vector<int> others;  // that are more than that: so is what acts on them
    for (int i = 0; i < count; ++i)
      if (moves(i) == 0 || isEvent(i) || isTimeOfProcess(i)) others.push_back(i);
    while (!others.empty()) {
      const int index = others.back();
      others.pop_back();
      moves(index) = 0;
      if (isDerivative(draft_.variable(index))) continue;
      forEachSource(variables, index, [&](int source) {
        if (moves(source) != 0) others.push_back(source);
      });
    }
  }

  // Whether a variable changes with the time, itself or through others. Random variables that are
  // no processes must not.
  bool varies(int index) {
    Varies& known = varies_[static_cast<std::size_t>(index)];
    if (known != Varies::Unknown) return known == Varies::Yes;
    known = Varies::Open;  // one that depends on itself is found when the calculation is ordered
    const ModelVariable& variable = draft_.variable(index);
    bool follows = false;
    forEachSource(draft_.model.variables, index,
                  [&](int source) { follows = varies(source) || follows; });
    const bool process = variable.group >= 0 ? isProcess(variable.group) : isProcess(index);
    if (follows && !process && isRandom(variable)) {
      say(Level::Warning, "FATAL ERROR: Variable", variable.name,
          "is a link between two variables in a",
          "stochastic process. This is not allowed for variables assigned distributions or for",
          "variables assigned generators.");
      status_ = Status::Failed;
    }
    known =
        follows || process || isEvent(index) || isTimeOfProcess(index) ? Varies::Yes : Varies::No;
    return known == Varies::Yes;
  }

  bool isEvent(int index) const {
    return std::ranges::any_of(
        draft_.problem(draftProblem::system).events,
        [index](const SingleEvent& event) { return event.left.variable == index; });
  }
  bool isTimeOfProcess(int index) const {
    const ProcessInTime& process = draft_.model.process;
    return index == process.start || index == process.duration;
  }

  // The first passage in the whole model, or its failure at one moment: a standard normal variable
  // that is below minus the reliability index of the system.
  void addGlobalEvent() {
    constexpr int outer = draftProblem::outer;
    const int reliability = draft_.add(noRecord, outer);
    ModelVariable::EventProbability probability;
    probability.subproblem = draftProblem::system;
    probability.measure = ModelVariable::EventProbability::Measure::ReliabilityIndex;
    probability.overTime = draft_.options.type == AnalysisType::ProcessProbability;
    draft_.variable(reliability).kind = std::move(probability);
    draft_.variable(reliability).name =
        draft_.options.type == AnalysisType::CrossingRate ? "PrbRelInd" : "PrbCroRelInd";

    const int standard = draft_.add(noRecord, outer);
    draft_.variable(standard).kind =
        ModelVariable::Distributed{family::normal, sequence::meanDeviation, 0};
    draft_.variable(standard).name = "PrbStdNrm";
    draft_.variable(standard).inputs.resize(2);
    draft_.variable(standard).inputs[1].value = 1;

    const int sum = draft_.add(noRecord, outer);
    draft_.variable(sum).kind = ModelVariable::Sum{};
    draft_.variable(sum).name = "PrbWenChen";
    for (const int each : {reliability, standard})
      draft_.variable(sum).inputs.emplace_back().source = ModelCoordinate{each, 0};
    draft_.problem(outer).events.emplace_back().left = {sum, 0};
    draft_.model.globalEvent = outer;
  }

  Draft& draft_;
  std::vector<Varies> varies_;
  std::vector<char> onlyMoves_;  // acts on nothing but derivatives
  Status status_ = Status::Ok;
};

}  // namespace

Status addTimeDerivatives(Draft& draft) {
  if (!draft.continuous()) return Status::Ok;
  const auto& variables = draft.model.variables;
  if (std::ranges::none_of(variables, [](const auto& each) { return each.derivative >= 0; }))
    return refuseNow("No time derivative variables assigned to this process");
  for (const SingleEvent& event : draft.problem(draftProblem::system).events)
    if (draft.variable(event.left.variable).derivative < 0)
      RateOfChange(draft, event.left.variable).add();
  return TimeInvariant(draft).separate();
}

}  // namespace korvelt
