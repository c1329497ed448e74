#include "engine/driver/result_header.h"

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/refusal.h"
#include "engine/driver/run.h"
#include "engine/driver/stored_state.h"
#include "engine/model/inputs.h"
#include "engine/objects/values.h"

namespace korvelt {
namespace {

using Texts = std::vector<std::string>;
using Counts = std::vector<int>;

class Header {
 public:
  Header(const Analysis& analysis, ResultPart& part)
      : options_(analysis.options), model_(analysis.model), part_(part) {}

  void putRun(const RunTitle& title, double cpuSeconds) {
    part_.put(item::analysisType, std::string(runName()));
    part_.put(item::objectName, title.object);
    part_.put(item::timeAndDate, UTTIME() + "  " + UTDATE());
    Texts descriptions = title.descriptions;
    std::erase(descriptions, "");
    part_.put(item::objectDescription, descriptions);
    part_.put(item::cpuTime, static_cast<int>(std::lround(cpuSeconds)));
  }

  void putVariables() {
    Texts names, types;
    Counts dimensions, v, z, areMade;
    for (std::size_t i = 0; i < model_.variables.size(); ++i) {
      const ModelVariable& variable = model_.variables[i];
      names.push_back(variable.name);
      types.push_back(GTVKTX(model_, static_cast<int>(i)));
      dimensions.push_back(variable.dimension);
      v.push_back(variable.v + 1);
      z.push_back(variable.z + 1);
      areMade.push_back(variable.record < 0);
      putCoordinates(static_cast<int>(i));
    }
    part_.put(item::variableName, names);
    part_.put(item::variableType, types);
    part_.put(item::variableDimension, dimensions);
    part_.put(item::firstV, v);
    part_.put(item::firstZ, z);
    part_.put(item::madeByEngine, areMade);
  }

  void putGeneratedDistributions() {
    Counts tops;  // the variable whose distribution each of them is
    Counts numbers(model_.variables.size());
    for (std::size_t i = 0; i < model_.subproblems.size(); ++i) {
      const Subproblem& problem = model_.subproblems[i];
      if (problem.kind != ProblemKind::Generated) continue;
      tops.push_back(problem.events.empty() ? 0 : problem.events[0].left.variable + 1);
      const int variable = generatedWith(model_, static_cast<int>(i));
      if (variable >= 0) numbers[variable] = generatedNumber(model_, static_cast<int>(i));
    }
    if (tops.empty()) return;
    part_.put(item::generatedNumber, numbers);
    part_.put(item::generatedVariables, tops);
  }

  // The label of each importance factor: first those of coordinates that stand alone.
  void putImportance() {
    const std::vector<int>& groups = model_.importanceGroups;
    std::vector<const ModelVariable*> owners(groups.size());
    Counts groupOf;
    for (const ModelVariable& variable : model_.variables) {
      const bool counts = variable.v >= 0 && variable.subproblem == model_.top();
      groupOf.push_back(counts ? groups[variable.v] : -1);
      if (!counts || std::holds_alternative<ModelVariable::Group>(variable.kind)) continue;
      std::fill_n(owners.begin() + variable.v, variable.dimension, &variable);
    }
    Texts labels;
    for (std::size_t i = 0; i < groups.size(); ++i)
      if (groups[i] == 0) labels.push_back(owners[i]->name);
    const int last = groups.empty() ? 0 : *std::ranges::max_element(groups);
    for (int group = 1; group <= last; ++group) {
      const auto first = std::ranges::find(groups, group);
      if (first == groups.end()) continue;
      const ModelVariable& owner = *owners[first - groups.begin()];
      labels.push_back(owner.dimension == 1 ? "ImpGroup-" + std::to_string(group) : owner.name);
    }
    part_.put(item::importanceGroups, groupOf);
    part_.put(item::importanceLabels, labels);
  }

  void putSensitivities() {
    Texts names, types, parameters;
    std::vector<double> values;
    for (const SensitivityParameter& each : model_.sensitivities) {
      const InputPlace place = definedAt(model_, each.place);
      const ModelVariable& variable = at(place.variable);
      names.push_back(variable.name);
      types.push_back(GTVKTX(model_, place.variable));
      parameters.push_back(variable.record < 0 ? "" : PIGEPN(variable.record, place.input + 1));
      values.push_back(variable.inputs[place.input].value);
    }
    part_.put(item::hasSensitivities, 1);
    part_.put(item::sensitivityVariable, names);
    part_.put(item::sensitivityVariableType, types);
    part_.put(item::sensitivityParameter, parameters);
    part_.put(item::sensitivityParameterValue, values);
  }

  void putEvents() {
    const std::vector<SingleEvent>& events = system().events;
    Texts names, variables;
    Counts relations;
    std::vector<double> thresholds;
    for (const SingleEvent& event : events) {
      names.push_back(event.name);
      variables.push_back(labelOf(event.left));
      relations.push_back(static_cast<int>(event.relation));
      thresholds.push_back(event.threshold);
    }
    part_.put(item::singleEventName, names);
    part_.put(item::singleEventVariable, variables);
    part_.put(item::singleEventRelation, relations);
    part_.put(item::singleEventThreshold, thresholds);
    if (model_.nested() && !events.empty()) {
      part_.put(item::probabilityEventName,
                hasCompounds() ? model_.compounds[0].name : events[0].name);
    }
    if (options_.type != AnalysisType::Deterministic && !events.empty())
      part_.put(item::isUnion, model_.analysed.sets.size() > 1);
  }

  void putDeterministic() {
    const std::size_t events = system().events.size();
    part_.put(item::eventOrVariable, events == 0 ? "VARIABLE" : "EVENT");
    if (events > 0) {
      part_.put(item::singleEvents, static_cast<int>(events));
      part_.put(item::compoundEvents,
                hasCompounds() ? static_cast<int>(model_.compounds.size()) : 0);
    }
    Texts names, types;
    for (const CompoundEvent& event : model_.compounds) {
      names.push_back(event.name);
      types.push_back(std::string(nameOf(event.type)));
    }
    part_.put(item::compoundEventName, names);
    part_.put(item::compoundEventType, types);
    Counts variables, coordinates, places;
    for (const ModelCoordinate& each : model_.point.reported) {
      variables.push_back(each.variable + 1);
      coordinates.push_back(each.index + 1);
      places.push_back(at(each.variable).z + each.index + 1);
    }
    part_.put(item::reportedVariables, variables);
    part_.put(item::reportedCoordinates, coordinates);
    part_.put(item::reportedZ, places);
  }

  void putStudies() {
    const std::vector<ParameterStudy>& studies = model_.studies;
    if (studies.empty()) return;
    Texts names;
    std::size_t steps = 1;
    for (const ParameterStudy& study : studies) {
      names.push_back(study.description);
      steps *= study.values.size();
    }
    const auto sensitivity =
        std::ranges::find(model_.sensitivities, studies[0].place, &SensitivityParameter::place);
    part_.put(item::studyName, names);
    part_.put(item::studyType, static_cast<int>(studies.size()));
    part_.put(item::studySteps, static_cast<int>(steps));
    part_.put(item::studyValues, studies[0].values);
    part_.put(item::studySensitivity,
              sensitivity == model_.sensitivities.end()
                  ? 0
                  : static_cast<int>(sensitivity - model_.sensitivities.begin()) + 1);
    if (studies.size() > 1) {
      part_.put(item::secondStudyName, studies[1].description);
      part_.put(item::secondStudyValues, studies[1].values);
    }
  }

 private:
  const ModelVariable& at(int variable) const { return model_.variables[variable]; }
  const Subproblem& system() const { return model_.subproblems[model_.system]; }
  bool hasCompounds() const {
    return !model_.compounds.empty() && model_.compounds[0].type != CompoundEvent::Type::Single;
  }

  std::string_view runName() const {
    switch (options_.type) {
      case AnalysisType::Probability:
        return "PROB";
      case AnalysisType::CrossingRate:
        return "CPCRORAT";
      case AnalysisType::ProcessProbability:
        return "CPPROB";
      case AnalysisType::Distribution:
        return "DIST";
      case AnalysisType::ProcessDistribution:
        return "DPDIST";
      case AnalysisType::DeterministicRun:
      case AnalysisType::Deterministic:
        break;
    }
    return "DETERM";
  }

  static std::string_view nameOf(CompoundEvent::Type type) {
    switch (type) {
      case CompoundEvent::Type::Single:
        return "Single";
      case CompoundEvent::Type::Union:
        return "Union";
      case CompoundEvent::Type::Intersection:
        return "Intersection";
      case CompoundEvent::Type::Conditioned:
        return "Conditioned";
      case CompoundEvent::Type::Vector:
        break;
    }
    return "Vector";
  }

  void putCoordinates(int index) {
    const ModelVariable& variable = at(index);
    if (variable.dimension == 1 || !std::holds_alternative<ModelVariable::Computed>(variable.kind))
      return;
    Texts names;
    for (int i = 1; i <= variable.dimension; ++i) names.push_back(GTVKTX(model_, index, i));
    const std::string item = std::string(item::coordinatesOf) + variable.name;
    part_.put(ResultItem<std::string>{item}, names);
  }

  // How people write a coordinate: X, or X-2.
  std::string labelOf(const ModelCoordinate& coordinate) const {
    const ModelVariable& variable = at(coordinate.variable);
    if (const auto* group = std::get_if<ModelVariable::Group>(&variable.kind))
      return at(group->members[coordinate.index]).name;
    if (variable.dimension == 1) return variable.name;
    return PIGEVC(InputValue(std::string_view(variable.name), coordinate.index + 1));
  }

  const AnalysisOptions& options_;
  const AnalysisModel& model_;
  ResultPart& part_;
};

// The options, and what reports ask for beside them.
NamedOptions valuesOf(const Analysis& analysis) {
  const AnalysisModel& model = analysis.model;
  const auto generated =
      std::ranges::count(model.subproblems, ProblemKind::Generated, &Subproblem::kind);
  NamedOptions values = namedOptions(analysis.options);
  const auto add = [&](std::string_view name, auto value) {
    values.integers.emplace_back(name, static_cast<int>(value));
  };
  add(resultValue::sensitivities, model.sensitivities.size());
  add(resultValue::conditioned, model.conditioned());
  add(resultValue::globalEvent, model.nested());
  add(resultValue::generatedDistributions, generated);
  add(resultValue::complement, model.analysed.complement);
  add(resultValue::studyVariable, model.studies.empty() ? 0 : model.studies[0].place.variable + 1);
  add(resultValue::studyValues, model.studies.empty() ? 0 : model.studies[0].values.size());
  return values;
}

Status putHeader(Analysis& analysis, const RunTitle& title, const MethodRun& run,
                 double cpuSeconds) {
  ResultPart part = analysis.result.part({});
  Header header(analysis, part);
  header.putRun(title, cpuSeconds);
  header.putVariables();
  header.putGeneratedDistributions();
  if (run.hasImportance) header.putImportance();
  if (run.hasSensitivities) header.putSensitivities();
  header.putEvents();
  if (analysis.options.type == AnalysisType::Deterministic) header.putDeterministic();
  header.putStudies();
  return part.finish();
}

}  // namespace

Status storeResult(Analysis& analysis, const RunTitle& title, const MethodRun& run,
                   double cpuSeconds) {
  if (!analysis.result.on()) return Status::Ok;
  if (putHeader(analysis, title, run, cpuSeconds) != Status::Ok ||
      analysis.result.finish(valuesOf(analysis), stateOf(analysis.model)) != Status::Ok) {
    analysis.result.discard();
    return refuseNow("Cannot store results from calculation in database");
  }
  return PISECR(currentResult().name());
}

}  // namespace korvelt
