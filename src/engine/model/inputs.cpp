#include "engine/model/inputs.h"

#include <algorithm>

#include "distributions/tables.h"
#include "engine/model/sources.h"

namespace korvelt {
namespace {

using EventProbability = ModelVariable::EventProbability;
using TimeDerivative = ModelVariable::TimeDerivative;

const ModelVariable& at(const AnalysisModel& model, int variable) {
  return model.variables[static_cast<std::size_t>(variable)];
}

struct KindText {
  const AnalysisModel& model;
  const ModelVariable& variable;
  int coordinate;

  std::string operator()(const ModelVariable::Constant&) const { return "Constant"; }
  std::string operator()(const ModelVariable::Time&) const { return "Time"; }
  std::string operator()(const ModelVariable::Distributed& distributed) const {
    if (variable.record < 0) return "Auxil-UVarTm";
    return std::string(DISNAM(distributed.family));
  }
  std::string operator()(const ModelVariable::Group&) const { return {}; }
  std::string operator()(const ModelVariable::Computed& computed) const {
    if (coordinate > 0) {
      const FunctionShape shape = shapeOf(model.functions, computed.function);
      if (shape.coordinate) return shape.coordinate(coordinate).name;
    }
    return model.functions[static_cast<std::size_t>(computed.function)].name;
  }
  std::string operator()(const ModelVariable::Generated&) const { return "GeneratedDis"; }
  std::string operator()(const EventProbability& probability) const {
    switch (probability.measure) {
      case EventProbability::Measure::Probability:
        return "Probability";
      case EventProbability::Measure::LogProbability:
        return "Log-Probab";
      case EventProbability::Measure::ReliabilityIndex:
        break;
    }
    return "Rel-Index";
  }
  std::string operator()(const TimeDerivative& derivative) const {
    switch (derivative.of) {
      case TimeDerivative::Of::Value:
        return "Z-dot";
      case TimeDerivative::Of::LimitState:
        return "G-dot";
      case TimeDerivative::Of::Both:
        break;
    }
    return "G-dot+Z-dot";
  }
  std::string operator()(const ModelVariable::Sum&) const {
    if (variable.derivativeOf >= 0) return "G-dot+Z-dot";
    const bool generated = model.subproblems[static_cast<std::size_t>(variable.subproblem)].kind ==
                           ProblemKind::Generated;
    return generated ? "Auxil-FVarGD" : "Auxil-FVarTm";
  }
};

}  // namespace

int findVariable(const AnalysisModel& model, int record) {
  const auto found = std::ranges::find(model.variables, record, &ModelVariable::record);
  return found == model.variables.end() ? -1 : static_cast<int>(found - model.variables.begin());
}

int generatedWith(const AnalysisModel& model, int subproblem) {
  const auto found = std::ranges::find_if(model.variables, [&](const ModelVariable& each) {
    const auto* generated = std::get_if<ModelVariable::Generated>(&each.kind);
    return generated != nullptr && generated->subproblem == subproblem;
  });
  return found == model.variables.end() ? -1 : static_cast<int>(found - model.variables.begin());
}

int generatedNumber(const AnalysisModel& model, int subproblem) {
  return static_cast<int>(
      std::count_if(model.subproblems.begin(), model.subproblems.begin() + subproblem + 1,
                    [](const Subproblem& each) { return each.kind == ProblemKind::Generated; }));
}

std::vector<int> numbersInResults(const AnalysisModel& model, std::span<const int> variables) {
  std::vector<int> numbers;
  for (const int variable : variables) {
    if (const auto* group = std::get_if<ModelVariable::Group>(&at(model, variable).kind))
      for (const int member : group->members) numbers.push_back(member + 1);
    else
      numbers.push_back(variable + 1);
  }
  return numbers;
}

InputPlace definedAt(const AnalysisModel& model, InputPlace place) {
  while (const ModelVariable::Inner* inner = innerRule(at(model, place.variable))) {
    if (at(model, place.variable).inputs[static_cast<std::size_t>(place.input)].source) break;
    place = inner->users[static_cast<std::size_t>(place.input)][0];
  }
  return place;
}

ModelCoordinate derivativeOf(const AnalysisModel& model, ModelCoordinate of) {
  const ModelVariable& left = at(model, of.variable);
  const auto* group = std::get_if<ModelVariable::Group>(&left.kind);
  const ModelVariable& differentiated =
      group ? at(model, group->members[static_cast<std::size_t>(of.index)]) : left;
  const ModelVariable& derivative = at(model, differentiated.derivative);
  if (derivative.group >= 0) return {derivative.group, derivative.position};
  return {differentiated.derivative, group ? 0 : of.index};
}

std::string GTVKTX(const AnalysisModel& model, int variable, int coordinate) {
  const ModelVariable& each = at(model, variable);
  return std::visit(KindText{model, each, coordinate}, each.kind);
}

}  // namespace korvelt
