// Creating and changing variables of any type. Everything is checked before anything is written.
#include <algorithm>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "distributions/tables.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"
#include "engine/objects/assignments.h"
#include "engine/objects/dependencies.h"
#include "engine/objects/life.h"
#include "engine/objects/object_records.h"
#include "engine/objects/part_names.h"
#include "engine/objects/splines.h"
#include "engine/objects/value_records.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

constexpr std::size_t processTimes = 5;  // inputs of a variable that is the time

bool isFromLibrary(std::string_view type) {
  return type == variableType::distribution || type == variableType::spline ||
         type == variableType::fitted;
}

int countOf(const auto& list) { return static_cast<int>(list.size()); }

// ---- Checks. `variable` is the one that will be changed, or noRecord.

Status checkReferences(const VariableDefinition& definition) {
  if (definition.type == variableType::probability) {
    const std::string event = definition.inputs.empty() ? "" : definition.inputs[0].variable;
    if (PDFIRE(ModelObject::Event, event) != noRecord) return Status::Ok;
    return refuseNow("Illegal specification of argument. There is no event named:", event);
  }
  Status status = Status::Ok;
  for (const InputValue& input : definition.inputs) {
    const std::string objection = objectionTo(input);
    if (objection.empty()) continue;
    status = refuseNow("Illegal specification of parameter or argument.", objection);
  }
  return status;
}

Status wrongCount(const std::string& what, int given, std::string_view of, std::string_view name,
                  int required) {
  return refuseNow("Illegal number of " + what + ":", given, "for", of,
                   std::string(name) + ". Number of", what, "must be", required);
}

bool staysOn(int variable, const VariableDefinition& definition) {
  return PIISFV(variable) &&
         CsEqualNc(get(variable, variableRecord.reference), definition.reference);
}

Status describe(const VariableDefinition& definition, int variable, FunctionShape& shape) {
  const int function = PDFIRE(ModelObject::Function, definition.reference);
  if (function == noRecord) return refuseNow("There is no function named:", definition.reference);
  if (definition.functionOptions)
    return describeFunction(function, *definition.functionOptions, shape);
  return staysOn(variable, definition) ? describeFunctionOfVariable(variable, shape)
                                       : describeFunction(function, shape);
}

Status checkFunction(const VariableDefinition& definition, int variable) {
  FunctionShape shape;
  if (describe(definition, variable, shape) != Status::Ok) return Status::Failed;
  const int arguments = countOf(definition.inputs);
  if (shape.arguments != 0 && shape.arguments != arguments)
    return wrongCount("arguments", arguments, "function:", definition.reference, shape.arguments);
  const int wanted = shape.coordinates == 0 ? std::max(definition.dimension, 1) : shape.coordinates;
  if (definition.dimension == wanted) return Status::Ok;
  return wrongCount("coordinates", definition.dimension, "function:", definition.reference, wanted);
}

Status checkDistribution(const VariableDefinition& definition) {
  int family = 0, dimension = 0, parameters = 0;
  if (DISNUM(NumberOf::Family, definition.reference, family) != Status::Ok)
    return refuseNow("Illegal distribution name:", definition.reference);
  std::span<const int> sequences;
  if (DISIQ(family, sequences) != Status::Ok ||
      std::ranges::count(sequences, definition.sequence) == 0) {
    return refuseNow("Illegal input sequence:", DISNAM(definition.sequence),
                     "for distribution:", definition.reference);
  }
  if (DISDIM(family, dimension) != Status::Ok) return Status::Failed;
  if (dimension == 0) dimension = std::max(definition.dimension, 1);
  if (definition.dimension != dimension) {
    return wrongCount("coordinates", definition.dimension, "distribution:", definition.reference,
                      dimension);
  }
  if (DISNPM(definition.sequence, dimension, parameters) != Status::Ok) return Status::Failed;
  if (countOf(definition.inputs) != parameters) {
    return wrongCount("parameters", countOf(definition.inputs),
                      "input sequence:", DISNAM(definition.sequence), parameters);
  }

  // What other variables give is only known in an analysis.
  if (!std::ranges::all_of(definition.inputs, &InputValue::isNumber)) return Status::Ok;
  std::vector<double> numbers;
  for (const InputValue& input : definition.inputs) numbers.push_back(input.number);
  if (definition.type == variableType::spline) {
    const std::vector<double> specification = splineSpecification(
        definition.fractiles, definition.probabilities, definition.weights, definition.options);
    numbers.insert(numbers.end(), specification.begin(), specification.end());
  }
  Distribution distribution;
  return DISPAR(family, definition.sequence, numbers, distribution);
}

std::vector<StoredValue> inputsToStore(const VariableDefinition& definition) {
  std::vector<StoredValue> inputs;
  for (const InputValue& input : definition.inputs) {
    inputs.push_back(definition.type == variableType::probability
                         ? StoredValue::ofEvent(PDFIRE(ModelObject::Event, input.variable))
                         : asStored(input));
  }
  return inputs;
}

Status checkNames(std::string_view name, const VariableDefinition& definition, int variable) {
  std::vector<std::string> labels;
  FunctionShape shape;
  if (definition.type == variableType::function && definition.dimension > 1 &&
      describe(definition, variable, shape) == Status::Ok && shape.coordinate)
    for (int i = 1; i <= definition.dimension; ++i) labels.push_back(shape.coordinate(i).name);
  return checkCoordinateNames(coordinateNames(name, definition.dimension, labels), variable);
}

Status check(std::string_view name, const VariableDefinition& definition, int variable) {
  const int points = countOf(definition.fractiles);
  const int mostPoints = mostSplinePoints(countOf(definition.options));
  if (definition.type == variableType::spline && points > mostPoints) {
    return refuseNow("Too many spline points:", std::to_string(points) + ".  Only", mostPoints,
                     "is allowed.");
  }
  if (checkReferences(definition) != Status::Ok) return Status::Failed;
  if (variable != noRecord) {
    std::vector<int> objects;
    for (const StoredValue& input : inputsToStore(definition)) objects.push_back(input.object);
    if (makesCircle(variable, objects)) return Status::Failed;
  }
  Status status = Status::Ok;
  if (definition.type == variableType::function) status = checkFunction(definition, variable);
  if (isFromLibrary(definition.type)) status = checkDistribution(definition);
  return status == Status::Ok ? checkNames(name, definition, variable) : status;
}

// ---- Writing

// Sensitivities by an input stay switched on as long as it means the same.
bool keepsMeaning(int variable, const VariableDefinition& definition, int input) {
  int dimension = 1, sequence = 0;
  std::string reference;
  get(variable, variableRecord.reference, reference, variableRecord.dimension, dimension,
      variableRecord.inputSequence, sequence);
  if (!CsEqualNc(reference, definition.reference)) return false;
  // A matrix names its elements by its size.
  return !isFromLibrary(definition.type) ||
         DISPNM(sequence, dimension, input) ==
             DISPNM(definition.sequence, definition.dimension, input);
}

Status writeInputs(int variable, const VariableDefinition& definition) {
  const std::vector<int> before = get(variable, variableRecord.values);
  for (std::size_t i = 0; i < std::min(before.size(), definition.inputs.size()); ++i)
    if (before[i] != noRecord && !keepsMeaning(variable, definition, static_cast<int>(i) + 1))
      put(before[i], valueRecord.sensitive, 0);
  if (writeValues(variable, variableRecord.values, inputsToStore(definition)) != Status::Ok)
    return Status::Failed;
  if (definition.type != variableType::function) {
    PDDEFO(variable);
  } else if (definition.functionOptions) {
    return setPIGEFO(variable, PDFIRE(ModelObject::Function, definition.reference),
                     *definition.functionOptions);
  } else if (!staysOn(variable, definition)) {
    return PDCRFO(variable, PDFIRE(ModelObject::Function, definition.reference));
  }
  if (definition.type != variableType::time) return Status::Ok;
  const std::vector<int> none(processTimes, noRecord);  // its times are assigned later
  return put(variable, variableRecord.values, none);
}

Status writeArrays(int variable, const VariableDefinition& definition) {
  const bool stored =
      put(variable, variableRecord.fitted, definition.fitted) == Status::Ok &&
      put(variable, variableRecord.fractiles, definition.fractiles) == Status::Ok &&
      put(variable, variableRecord.probabilities, definition.probabilities) == Status::Ok &&
      put(variable, variableRecord.weights, definition.weights) == Status::Ok &&
      put(variable, variableRecord.splineOptions, definition.options) == Status::Ok;
  return stored ? Status::Ok : Status::Failed;
}

Status write(int variable, std::string_view description, const VariableDefinition& definition) {
  if (writeInputs(variable, definition) != Status::Ok) return Status::Failed;
  put(variable, variableRecord.description, description, variableRecord.type, definition.type,
      variableRecord.reference, definition.reference, variableRecord.dimension,
      definition.dimension, variableRecord.inputSequence, definition.sequence);
  return writeArrays(variable, definition);
}

}  // namespace

Status PDCRVR(std::string_view name, std::string_view description,
              const VariableDefinition& definition) {
  if (CsIsBlank(name)) return refuseNow("The variable has no name");
  if (PDFIRE(ModelObject::Variable, name) != noRecord)
    return refuseNow("Variable", name, "already exists.");
  if (check(name, definition, noRecord) != Status::Ok) return Status::Failed;

  int variable;
  if (createVariableRecord(name, variable) != Status::Ok) return Status::Failed;
  if (write(variable, description, definition) != Status::Ok) {
    discardVariable(variable);
    return Status::Failed;
  }
  nameParts(variable);
  objectHooks().variableChanged(variable);
  return Status::Ok;
}

Status PDCHVR(std::string_view name, std::string_view description,
              const VariableDefinition& definition) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord)
    return refuseNow("Cannot change", std::string(name) + ". It does not exist.");
  if (check(name, definition, variable) != Status::Ok) return Status::Failed;
  objectHooks().variableChanged(variable);
  if (definition.type == variableType::time && ISVTIM(variable)) {  // its times are assigned
    put(variable, variableRecord.description, description);
    return Status::Ok;
  }

  const int dimension = PIGEDM(variable);
  const std::vector<PartName> names = storedNamesOf(variable);
  const Status status = write(variable, description, definition);
  nameParts(variable, names);
  if (status != Status::Ok) return status;
  if (definition.dimension < dimension) dropCoordinates(variable);
  endMeaninglessStudies(variable);
  objectHooks().variableChanged(variable);
  return Status::Ok;
}

}  // namespace korvelt
