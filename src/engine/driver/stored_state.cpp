#include "engine/driver/stored_state.h"

#include <algorithm>

#include "engine/basis/work_space.h"
#include "engine/driver/model_archive.h"
#include "engine/model/inputs.h"
#include "engine/model/sources.h"

namespace korvelt {
namespace {

bool isPlace(int index, std::size_t size) {
  return index >= 0 && static_cast<std::size_t>(index) < size;
}

// Whether the parts of a model fit each other. That all indices lie in their lists is known.
class ModelCheck {
 public:
  explicit ModelCheck(const AnalysisModel& model) : model_(model) {}

  bool isGood() const {
    if (!isPlace(model_.system, model_.subproblems.size())) return false;
    if (checkFunctions(model_.functions) != Status::Ok) return false;
    for (const Subproblem& problem : model_.subproblems)
      if (!isComplete(problem)) return false;
    return isGood(model_.variables) && isGood(model_.subproblems) && isGood(model_.sensitivities) &&
           isGood(model_.studies) && isGood(model_.analysed.sets) &&
           isGood(model_.conditioning.sets) && isGood(model_.compounds) &&
           isGood(model_.process.recursions) && isGood(model_.point.reported) &&
           isGood(model_.point.entries) && areOrdered(model_.compounds) && hasObject() &&
           areGroupsGood() && isGood(model_.process);
  }

 private:
  const ModelVariable& at(int variable) const { return model_.variables[variable]; }
  int indexOf(const ModelVariable& variable) const {
    return static_cast<int>(&variable - model_.variables.data());
  }
  static bool hasAll(const std::vector<int>& indices) {
    return std::ranges::all_of(indices, [](int index) { return index >= 0; });
  }

  // Something is analysed: a variable, or events.
  bool hasObject() const {
    return model_.analysedVariable >= 0 || (!model_.subproblems[model_.system].events.empty() &&
                                            !model_.subproblems[model_.top()].events.empty());
  }

  // Importance factors are labelled with the variables to which the coordinates belong.
  bool areGroupsGood() const {
    const std::vector<int>& groups = model_.importanceGroups;
    if (groups.empty()) return true;
    const int size = model_.subproblems[model_.top()].vSize;
    std::vector<char> isOwned(groups.size(), 0);
    if (groups.size() != static_cast<std::size_t>(size)) return false;
    for (const ModelVariable& variable : model_.variables) {
      if (variable.v < 0 || variable.subproblem != model_.top() ||
          std::holds_alternative<ModelVariable::Group>(variable.kind))
        continue;
      std::fill_n(isOwned.begin() + variable.v, variable.dimension, 1);
    }
    return std::ranges::count(isOwned, 0) == 0 &&
           std::ranges::all_of(groups, [&](int group) { return group >= 0 && group <= size; });
  }

  // Each compound event once, behind those that it contains: so none contains itself.
  bool areOrdered(const std::vector<CompoundEvent>& compounds) const {
    std::vector<char> isKnown(compounds.size(), 0);
    for (const int index : model_.compoundOrder) {
      if (index < 0 || isKnown[index] != 0) return false;
      for (const CompoundEvent::Member& member : compounds[index].members)
        if (member.compound && isKnown[member.index] == 0) return false;
      isKnown[index] = 1;
    }
    return std::ranges::count(isKnown, 0) == 0;
  }

  // An evaluator has the variables of its order, with the members of their groups. Whatever these
  // refer to must be among them.
  bool isComplete(const Subproblem& problem) const {
    std::vector<char> isThere(model_.variables.size(), 0);
    long long places = 0;
    for (const int variable : problem.order) {
      if (variable < 0) return false;
      isThere[variable] = 1;
      places += at(variable).dimension;
      if (const auto* group = std::get_if<ModelVariable::Group>(&at(variable).kind)) {
        if (!hasAll(group->members)) return false;
        for (const int member : group->members) isThere[member] = 1;
      }
    }
    if (problem.zSize > places || problem.vSize > places) return false;
    const auto knows = [&](int variable) { return variable >= 0 && isThere[variable] != 0; };
    for (std::size_t i = 0; i < isThere.size(); ++i) {
      if (isThere[i] == 0) continue;
      const ModelVariable& variable = model_.variables[i];
      if (!std::ranges::all_of(variable.sources, knows) ||
          !std::ranges::all_of(variable.dependants, knows))
        return false;
    }
    const bool isSystem = &problem == &model_.subproblems[model_.system];
    if (isSystem && model_.analysedVariable >= 0 && !knows(model_.analysedVariable)) return false;
    for (const CutSets* event : {&model_.analysed, &model_.conditioning}) {
      for (const CutSets::CutSet& set : event->sets)
        if (isSystem && !std::ranges::all_of(set.variables, knows)) return false;
    }
    return std::ranges::all_of(problem.events, [&](const SingleEvent& event) {
      return knows(event.left.variable) &&
             std::ranges::all_of(event.start,
                                 [&](const GivenValue& x) { return knows(x.at.variable); });
    });
  }

  bool isGood(const ModelCoordinate& x) const {
    return x.variable >= 0 && x.index >= 0 && x.index < at(x.variable).dimension;
  }
  bool isGood(const InputPlace& x) const {
    return x.variable >= 0 && isPlace(x.input, at(x.variable).inputs.size());
  }
  bool isGood(const GivenValue& x) const { return isGood(x.at); }
  bool isGood(const ModelInput& x) const { return !x.source || isGood(*x.source); }

  bool isGood(const ModelVariable& x) const {
    if (x.subproblem < 0 || x.dimension < 1) return false;
    const Subproblem& problem = model_.subproblems[x.subproblem];
    if (x.z < 0 || x.z > problem.zSize - x.dimension) return false;
    if (isRandom(x) ? x.v < 0 || x.v > problem.vSize - x.dimension : x.v != -1) return false;
    if (x.group >= 0) {
      const auto* group = std::get_if<ModelVariable::Group>(&at(x.group).kind);
      if (group == nullptr || !isPlace(x.position, group->members.size()) ||
          group->members[x.position] != indexOf(x))
        return false;
    }
    return isGood(x.inputs) && isGood(x.start) && hasAll(x.sources) && hasAll(x.dependants) &&
           std::visit([&](const auto& kind) { return isGood(kind, x); }, x.kind);
  }
  bool isGood(const ModelVariable::Constant&, const ModelVariable& x) const {
    return x.inputs.size() == 1;
  }
  bool isGood(const ModelVariable::Group& group, const ModelVariable& x) const {
    const std::size_t pairs = group.members.size() * (group.members.size() - 1) / 2;
    const int self = indexOf(x);
    const bool areItsOwn = std::ranges::all_of(group.members, [&](int member) {
      return member >= 0 && at(member).group == self && at(member).dimension == 1 &&
             !std::holds_alternative<ModelVariable::Group>(at(member).kind);
    });
    return areItsOwn && group.members.size() == static_cast<std::size_t>(x.dimension) &&
           group.ofFractiles.size() == pairs && x.inputs.size() == pairs;
  }
  bool isGood(const ModelVariable::Computed& computed, const ModelVariable& x) const {
    if (computed.function < 0) return false;
    const auto& function = model_.functions[computed.function];
    return x.inputs.size() == static_cast<std::size_t>(function.arguments) &&
           x.dimension == function.coordinates;
  }
  bool isGood(const ModelVariable::TimeDerivative& derivative, const ModelVariable& x) const {
    if (derivative.sequence.empty() || !hasAll(derivative.sequence) || derivative.terms < 0 ||
        static_cast<std::size_t>(derivative.terms) > x.inputs.size())
      return false;
    // Each term is the derivative of a variable that it names.
    return std::all_of(x.inputs.end() - derivative.terms, x.inputs.end(), [&](const auto& input) {
      if (!input.source || !isGood(*input.source)) return false;
      const auto [rate, coordinate] = *input.source;
      const auto* group = std::get_if<ModelVariable::Group>(&at(rate).kind);
      if (group && (!isPlace(coordinate, group->members.size()) || !hasAll(group->members)))
        return false;
      const int of = at(group ? group->members[coordinate] : rate).derivativeOf;
      return of >= 0 && (group ? 0 : coordinate) < at(of).dimension;
    });
  }
  template <class Other>
  bool isGood(const Other& kind, const ModelVariable& x) const {
    if constexpr (std::is_base_of_v<ModelVariable::Inner, Other>)
      return kind.subproblem >= 0 && kind.users.size() == x.inputs.size() && isGood(kind.users);
    return true;
  }

  bool isGood(const SingleEvent& x) const {
    return isGood(x.left) && isGood(x.start) && (!x.measured || isGood(*x.measured));
  }
  bool isGood(const Subproblem& x) const {
    return x.vSize >= 0 && x.zSize >= 0 && hasAll(x.order) && isGood(x.events);
  }
  bool isGood(const CompoundEvent& x) const {
    const bool isVector = x.type == CompoundEvent::Type::Vector;  // of single events
    return !x.members.empty() && std::ranges::all_of(x.members, [&](const auto& member) {
      return member.index >= 0 && !(isVector && member.compound);
    });
  }
  bool isGood(const CutSets::CutSet& x) const {
    return hasAll(x.variables) &&
           std::ranges::all_of(x.members, [](const auto& member) { return member.event >= 0; });
  }
  bool isGood(const SensitivityParameter& x) const { return isGood(x.place); }
  bool isGood(const ParameterStudy& x) const { return isGood(x.place) && !x.values.empty(); }
  // Its times are variables of the system, and so is what changes with them.
  bool isGood(const ProcessInTime& x) const {
    if (!x.continuous && !x.discrete) return true;
    const auto isInSystem = [&](int variable) {
      return variable >= 0 && at(variable).subproblem == model_.system &&
             std::ranges::count(model_.subproblems[model_.system].order, variable) > 0;
    };
    for (const int each : {x.time, x.start, x.duration, x.step})
      if (each >= 0 && (!isInSystem(each) || at(each).inputs.empty())) return false;
    if (x.stationary != (x.time < 0)) return false;
    if (x.discrete) {
      return isInSystem(model_.analysedVariable) && std::min({x.start, x.duration, x.step}) >= 0 &&
             x.steps >= 1 && x.steps <= mostValues &&
             std::ranges::all_of(
                 x.resampled,
                 [&](int variable) { return isInSystem(variable) && at(variable).v >= 0; }) &&
             std::ranges::all_of(x.recursions, [&](const ProcessInTime::Recursion& each) {
               return isInSystem(each.to.variable) && isInSystem(each.from.variable);
             });
    }
    const bool hasInner = std::ranges::any_of(model_.variables, [&](const ModelVariable& each) {
      return each.subproblem == model_.top() && !each.sources.empty() &&
             std::holds_alternative<ModelVariable::EventProbability>(each.kind);
    });
    if (model_.nested() && !hasInner) return false;
    return std::ranges::all_of(
        model_.subproblems[model_.system].events, [&](const SingleEvent& event) {
          const auto* group = std::get_if<ModelVariable::Group>(&at(event.left.variable).kind);
          const int variable = group ? group->members[event.left.index] : event.left.variable;
          if (at(variable).derivative < 0) return false;
          const ModelCoordinate derivative = derivativeOf(model_, event.left);
          return isInSystem(derivative.variable) && isGood(derivative);
        });
  }
  bool isGood(const ProcessInTime::Recursion& x) const { return isGood(x.to) && isGood(x.from); }
  bool isGood(const DeterministicPoint::Entry& x) const { return x.variable >= 0; }

  template <class T>
  bool isGood(const std::vector<T>& list) const {
    return std::ranges::all_of(list, [this](const T& each) { return isGood(each); });
  }

  const AnalysisModel& model_;
};

}  // namespace

StoredState stateOf(const AnalysisModel& model) {
  StateWriter writer;
  writer.integer(modelStateVersion);
  AnalysisModel copy = model;  // the description of the data takes what it could change
  ModelArchive(writer).exchange(copy);
  return std::move(writer.state);
}

bool readState(const StoredState& state, AnalysisModel& model) {
  StateReader reader(state);
  int version;
  reader.integer(version);
  if (version != modelStateVersion) return false;
  AnalysisModel read;
  ModelArchive(reader).exchange(read);
  if (!reader.isComplete() || !isPlace(read.system, read.subproblems.size())) return false;

  const std::size_t events = read.subproblems[read.system].events.size();
  const std::array sizes{read.variables.size(), read.functions.size(), read.subproblems.size(),
                         read.compounds.size(), events};
  for (std::size_t list = 0; list < modelLists; ++list)
    if (reader.highest(static_cast<ModelList>(list)) >= static_cast<int>(sizes[list])) return false;
  if (!ModelCheck(read).isGood()) return false;
  model = std::move(read);
  return true;
}

}  // namespace korvelt
