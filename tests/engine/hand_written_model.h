// Models written by hand, for tests of what works on them without records:
//
//   HandWrittenModel model;
//   const int r = model.distributed("R", family::normal, sequence::meanDeviation, {200, 20});
//   const int s = model.distributed("S", family::normal, sequence::meanDeviation, {120, 25});
//   model.event(model.computed("G", "Difference", {of(r), of(s)}), EventRelation::Less, 0);
//   const AnalysisModel analysed = model.finish();
//
// Variables are made before those that depend on them.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "distributions/numbers.h"
#include "engine/functions/function.h"
#include "engine/model/analysis_model.h"

namespace korvelt {

// An input of a variable: a number, or a coordinate of another variable.
struct WrittenInput : ModelInput {
  WrittenInput(double number) { value = number; }
  WrittenInput(ModelCoordinate coordinate) { source = coordinate; }
};
inline WrittenInput of(int variable, int coordinate = 0) {
  return ModelCoordinate{variable, coordinate};
}

class HandWrittenModel {
 public:
  HandWrittenModel() { model.subproblems.emplace_back(); }

  template <class Kind>
  int variable(const std::string& name, Kind kind, const std::vector<WrittenInput>& inputs,
               int dimension = 1) {
    ModelVariable& made = model.variables.emplace_back();
    made.name = name;
    made.dimension = dimension;
    made.subproblem = subproblem;
    made.inputs.assign(inputs.begin(), inputs.end());
    made.kind = std::move(kind);
    return static_cast<int>(model.variables.size()) - 1;
  }

  int constant(const std::string& name, double value) {
    return variable(name, ModelVariable::Constant{}, {value});
  }

  int distributed(const std::string& name, int family, int sequence,
                  const std::vector<WrittenInput>& inputs, int dimension = 1) {
    ModelVariable::Distributed rule;
    rule.family = family;
    rule.sequence = sequence;
    return variable(name, std::move(rule), inputs, dimension);
  }

  // A function of the library, by its name.
  int computed(const std::string& name, const std::string& function,
               const std::vector<WrittenInput>& arguments, int dimension = 1) {
    for (int library = 1; library <= functionLibraries(); ++library) {
      const auto& functions = functionLibrary(library)->functions;
      const auto found = std::ranges::find(functions, function, &LibraryFunction::name);
      if (found == functions.end()) continue;
      const int number = static_cast<int>(found - functions.begin()) + 1;
      model.functions.push_back({function, -1, static_cast<int>(arguments.size()), dimension,
                                 LibraryCall{library, number, {}}});
      return variable(name, ModelVariable::Computed{static_cast<int>(model.functions.size()) - 1},
                      arguments, dimension);
    }
    ADD_FAILURE() << "There is no function " << function;
    return -1;
  }

  // The coefficients are those of the pairs (0, 1), (0, 2), ..., (1, 2), ...
  int group(const std::vector<int>& members, const std::vector<WrittenInput>& coefficients,
            bool ofFractiles) {
    ModelVariable::Group rule{members, std::vector<char>(coefficients.size(), ofFractiles)};
    const int made = variable("", std::move(rule), coefficients, static_cast<int>(members.size()));
    for (std::size_t i = 0; i < members.size(); ++i) {
      at(members[i]).group = made;
      at(members[i]).position = static_cast<int>(i);
    }
    return made;
  }

  int event(int variable, EventRelation relation, double threshold) {
    std::vector<SingleEvent>& events = model.subproblems[place(subproblem)].events;
    SingleEvent& made = events.emplace_back();
    made.name = "E" + std::to_string(events.size());
    made.left = {variable, 0};
    made.relation = relation;
    made.threshold = threshold;
    return static_cast<int>(events.size()) - 1;
  }

  // Orders the variables as they were made, lays out V and Z, and finds who depends on whom.
  // Without a compound event the first single one is analysed.
  AnalysisModel finish() {
    for (ModelVariable& each : model.variables) {
      for (ModelInput& input : each.inputs)
        if (input.source) refer(*input.source);
    }
    for (Subproblem& problem : model.subproblems)
      for (SingleEvent& event : problem.events) refer(event.left);
    for (std::size_t i = 0; i < model.variables.size(); ++i) order(static_cast<int>(i));
    for (ModelVariable& each : model.variables) {
      if (each.group < 0) continue;
      each.v = at(each.group).v + each.position;
      each.z = at(each.group).z + each.position;
    }
    if (model.compounds.empty() && !model.subproblems[place(model.system)].events.empty()) {
      CompoundEvent& analysed = model.compounds.emplace_back();
      analysed.members.push_back({false, 0});
      model.compoundOrder = {0};
      CutSets::CutSet set;
      set.members.push_back({0, CutSets::Role::Inequality});
      set.variables = at(model.subproblems[place(model.system)].events[0].left.variable).sources;
      model.analysed.sets.push_back(set);
    }
    return model;
  }

  AnalysisModel model;
  int subproblem = 0;  // to which new variables and events belong

 private:
  static std::size_t place(int index) { return static_cast<std::size_t>(index); }
  ModelVariable& at(int index) { return model.variables[place(index)]; }

  void refer(ModelCoordinate& coordinate) {
    const ModelVariable& variable = at(coordinate.variable);
    if (variable.group >= 0) coordinate = {variable.group, variable.position};
  }

  void order(int index) {
    ModelVariable& variable = at(index);
    if (variable.group >= 0) return;
    Subproblem& problem = model.subproblems[place(variable.subproblem)];
    problem.order.push_back(index);
    variable.z = problem.zSize;
    problem.zSize += variable.dimension;
    const auto* group = std::get_if<ModelVariable::Group>(&variable.kind);
    if (group || std::holds_alternative<ModelVariable::Distributed>(variable.kind) ||
        std::holds_alternative<ModelVariable::Generated>(variable.kind)) {
      variable.v = problem.vSize;
      problem.vSize += variable.dimension;
    }
    std::vector<int>& sources = variable.sources;
    const auto collect = [&](int source) {
      if (at(source).subproblem != variable.subproblem) return;
      sources.insert(sources.end(), at(source).sources.begin(), at(source).sources.end());
    };
    const auto collectInputs = [&](const ModelVariable& from) {
      for (const ModelInput& input : from.inputs) {
        if (input.source) collect(input.source->variable);
      }
    };
    collectInputs(variable);
    if (group)
      for (const int member : group->members) collectInputs(at(member));
    if (const auto* derivative = std::get_if<ModelVariable::TimeDerivative>(&variable.kind))
      for (const int each : derivative->sequence) collect(each);
    std::ranges::sort(sources);  // the order of making is that of calculation
    sources.erase(std::ranges::unique(sources).begin(), sources.end());
    sources.push_back(index);
    for (const int source : sources) at(source).dependants.push_back(index);
  }
};

}  // namespace korvelt
