#include "engine/objects/variables.h"

#include <array>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "distributions/tables.h"
#include "engine/objects/splines.h"
#include "engine/objects/value_records.h"

namespace korvelt {
namespace {

// ---- Writing

struct Writer {
  Status (*write)(std::string_view, std::string_view, const VariableDefinition&);
  std::string_view failure;
};
constexpr Writer creating{PDCRVR, "Cannot create variable"};
constexpr Writer changing{PDCHVR, "Cannot change variable"};

Status write(const Writer& writer, std::string_view name, std::string_view description,
             const VariableDefinition& definition) {
  if (writer.write(name, description, definition) == Status::Ok) return Status::Ok;
  return refuseNow(writer.failure, name);
}

Status writeDistribution(const Writer& writer, std::string_view name, std::string_view description,
                         std::string_view family, std::string_view sequence,
                         const InputValues& parameters, int dimension) {
  int familyNumber = 0, sequenceNumber = 0;
  if (DISNUM(NumberOf::Family, family, familyNumber) != Status::Ok) {
    line("Illegal distribution name:", family);
    return refuseNow(writer.failure, name);
  }
  if (DISNUM(NumberOf::Sequence, sequence, sequenceNumber) != Status::Ok) {
    line("Illegal input sequence name:", sequence);
    return refuseNow(writer.failure, name);
  }
  const bool spline = familyNumber == family::spline;
  return write(writer, name, description,
               {.type = std::string(spline ? variableType::spline : variableType::distribution),
                .reference = std::string(DISNAM(familyNumber)),
                .dimension = dimension,
                .sequence = sequenceNumber,
                .inputs = parameters});
}

VariableDefinition constant(double number) {
  return {.type = std::string(variableType::constant), .inputs = {number}};
}

VariableDefinition functionVariable(std::string_view function, int dimension,
                                    const InputValues& arguments) {
  return {.type = std::string(variableType::function),
          .reference = std::string(function),
          .dimension = dimension,
          .inputs = arguments};
}

VariableDefinition generated(std::string_view source) {
  return {.type = std::string(variableType::generated), .inputs = {InputValue(source, 1)}};
}

// In the order of ProbabilityAs.
constexpr std::array<std::string_view, 3> probabilityTexts{"PROBAB", "LOGPRB", "RELIND"};

VariableDefinition probability(std::string_view event, ProbabilityAs as) {
  return {.type = std::string(variableType::probability),
          .reference = std::string(probabilityTexts[static_cast<std::size_t>(as)]),
          .inputs = {InputValue(event)}};
}

VariableDefinition timeVariable() { return {.type = std::string(variableType::time)}; }

// ---- Reading

// The record of a variable of this type; noRecord after a message.
int find(std::string_view name, bool (*isOfType)(int), std::string_view otherwise) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable != noRecord && isOfType(variable)) return variable;
  say(Level::Warning, name, variable == noRecord ? "is not a variable." : otherwise);
  return noRecord;
}

std::string objectOfFirstInput(int variable) {
  const std::vector<int> values = get(variable, variableRecord.values);
  if (values.empty() || values[0] == noRecord) return "[Undefined]";
  return PDGENA(PDGEVA(values[0]).object);
}

bool isOf(int record, std::string_view type) {
  return record != noRecord && DSRECX(record, variableRecord) &&
         get(record, variableRecord.type) == type;
}

}  // namespace

// ---- Creating and changing

Status PICRCV(std::string_view name, std::string_view description, double number) {
  return write(creating, name, description, constant(number));
}
Status PICHCV(std::string_view name, std::string_view description, double number) {
  return write(changing, name, description, constant(number));
}

Status PICRDV(std::string_view name, std::string_view description, std::string_view family,
              std::string_view sequence, const InputValues& parameters, int dimension) {
  return writeDistribution(creating, name, description, family, sequence, parameters, dimension);
}
Status PICHDV(std::string_view name, std::string_view description, std::string_view family,
              std::string_view sequence, const InputValues& parameters, int dimension) {
  return writeDistribution(changing, name, description, family, sequence, parameters, dimension);
}

Status PICRFV(std::string_view name, std::string_view description, std::string_view function,
              int dimension, const InputValues& arguments) {
  return write(creating, name, description, functionVariable(function, dimension, arguments));
}
Status PICHFV(std::string_view name, std::string_view description, std::string_view function,
              int dimension, const InputValues& arguments) {
  return write(changing, name, description, functionVariable(function, dimension, arguments));
}

Status PICRGV(std::string_view name, std::string_view description, std::string_view source) {
  return write(creating, name, description, generated(source));
}
Status PICHGV(std::string_view name, std::string_view description, std::string_view source) {
  return write(changing, name, description, generated(source));
}

Status PICRPV(std::string_view name, std::string_view description, std::string_view event,
              ProbabilityAs as) {
  return write(creating, name, description, probability(event, as));
}
Status PICHPV(std::string_view name, std::string_view description, std::string_view event,
              ProbabilityAs as) {
  return write(changing, name, description, probability(event, as));
}

Status PICRTV(std::string_view name, std::string_view description) {
  return write(creating, name, description, timeVariable());
}
Status PICHTV(std::string_view name, std::string_view description) {
  return write(changing, name, description, timeVariable());
}

Status PICRSV(std::string_view name, std::string_view description,
              const SplineDistribution& spline) {
  return write(creating, name, description, splineDefinition(spline));
}
Status PICHSV(std::string_view name, std::string_view description,
              const SplineDistribution& spline) {
  return write(changing, name, description, splineDefinition(spline));
}

// ---- Reading them back

Status PIGEFV(std::string_view name, FunctionOfVariable& function) {
  const int variable = find(name, PIISFV, "is not a function variable");
  if (variable == noRecord) return Status::Failed;
  get(variable, variableRecord.reference, function.function, variableRecord.dimension,
      function.dimension);
  function.arguments = DEDYNE(variable, variableRecord.values);
  return Status::Ok;
}

Status PIGEDV(std::string_view name, DistributionOfVariable& distribution) {
  const int variable = find(name, hasFamily, "is not a distribution variable.");
  if (variable == noRecord) return Status::Failed;
  get(variable, variableRecord.reference, distribution.family, variableRecord.dimension,
      distribution.dimension, variableRecord.inputSequence, distribution.sequence);
  return Status::Ok;
}

Status PIGEGV(std::string_view name, std::string& source) {
  const int variable = find(name, PIISGV, "is not a generated distribution variable.");
  if (variable == noRecord) return Status::Failed;
  source = objectOfFirstInput(variable);
  return Status::Ok;
}

Status PIGEPV(std::string_view name, ProbabilityAs& as, std::string& event) {
  const int variable = find(name, ISVPRB, "is not a probability function variable");
  if (variable == noRecord) return Status::Failed;
  const std::string kind = get(variable, variableRecord.reference);
  for (std::size_t i = 0; i < probabilityTexts.size(); ++i)
    if (kind == probabilityTexts[i]) as = ProbabilityAs(i);
  event = objectOfFirstInput(variable);
  return Status::Ok;
}

Status PIGESV(std::string_view name, SplineDistribution& spline) {
  const int variable = find(name, PIISSP, "is not a spline distribution variable.");
  if (variable == noRecord) return Status::Failed;
  spline = splineOf(variable);
  return Status::Ok;
}

// ---- Tests

bool PIISCV(int record) { return isOf(record, variableType::constant); }
bool PIISFV(int record) { return isOf(record, variableType::function); }
bool PIISGV(int record) { return isOf(record, variableType::generated); }
bool PIISEV(int record) { return PIISGV(record) || ISVPRB(record); }
bool ISVTIM(int record) { return isOf(record, variableType::time); }
bool ISVPRB(int record) { return isOf(record, variableType::probability); }
bool hasFamily(int record) { return PIISDI(record) || PIISSP(record) || PIISDF(record); }
bool PIISRV(int record) { return hasFamily(record) || PIISGV(record); }
bool ISVFOP(int record) {
  return record != noRecord && DSRECX(record, variableRecord) &&
         get(record, variableRecord.options) != noRecord;
}

}  // namespace korvelt
