#include "engine/objects/variables.h"

#include <array>

#include "base/messages.h"
#include "base/text.h"
#include "distributions/tables.h"
#include "engine/objects/splines.h"
#include "engine/objects/value_records.h"

namespace korvelt {
namespace {

// ---- Writing

struct Writer {
  int (*write)(std::string_view, std::string_view, const VariableDefinition&);
  std::string_view failure;
};
constexpr Writer creating{PDCRVR, "Cannot create variable"};
constexpr Writer changing{PDCHVR, "Cannot change variable"};

int refuse(const Writer& writer, std::string_view name, int status) {
  line(writer.failure, name);
  MSGUSE(2);
  return status;
}

int write(const Writer& writer, std::string_view name, std::string_view description,
          const VariableDefinition& definition) {
  const int status = writer.write(name, description, definition);
  return status < 0 ? refuse(writer, name, status) : status;
}

int writeDistribution(const Writer& writer, std::string_view name, std::string_view description,
                      std::string_view family, std::string_view sequence,
                      const InputValues& parameters, int dimension) {
  int familyNumber = 0, sequenceNumber = 0;
  if (DISNUM(NumberOf::Family, family, familyNumber) != 0) {
    line("Illegal distribution name:", family);
    return refuse(writer, name, variableStatus::noSuchFamily);
  }
  if (DISNUM(NumberOf::Sequence, sequence, sequenceNumber) != 0) {
    line("Illegal input sequence name:", sequence);
    return refuse(writer, name, variableStatus::noSuchSequence);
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

constexpr int otherType = -2;

// The record of a variable of this type; noRecord after a message, with the status.
int find(std::string_view name, bool (*isOfType)(int), std::string_view otherwise, int& status) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable != noRecord && isOfType(variable)) return variable;
  status = variable == noRecord ? -1 : otherType;
  line(name, variable == noRecord ? "is not a variable." : otherwise);
  MSGUSE(2);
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

int PICRCV(std::string_view name, std::string_view description, double number) {
  return write(creating, name, description, constant(number));
}
int PICHCV(std::string_view name, std::string_view description, double number) {
  return write(changing, name, description, constant(number));
}

int PICRDV(std::string_view name, std::string_view description, std::string_view family,
           std::string_view sequence, const InputValues& parameters, int dimension) {
  return writeDistribution(creating, name, description, family, sequence, parameters, dimension);
}
int PICHDV(std::string_view name, std::string_view description, std::string_view family,
           std::string_view sequence, const InputValues& parameters, int dimension) {
  return writeDistribution(changing, name, description, family, sequence, parameters, dimension);
}

int PICRFV(std::string_view name, std::string_view description, std::string_view function,
           int dimension, const InputValues& arguments) {
  return write(creating, name, description, functionVariable(function, dimension, arguments));
}
int PICHFV(std::string_view name, std::string_view description, std::string_view function,
           int dimension, const InputValues& arguments) {
  return write(changing, name, description, functionVariable(function, dimension, arguments));
}

int PICRGV(std::string_view name, std::string_view description, std::string_view source) {
  return write(creating, name, description, generated(source));
}
int PICHGV(std::string_view name, std::string_view description, std::string_view source) {
  return write(changing, name, description, generated(source));
}

int PICRPV(std::string_view name, std::string_view description, std::string_view event,
           ProbabilityAs as) {
  return write(creating, name, description, probability(event, as));
}
int PICHPV(std::string_view name, std::string_view description, std::string_view event,
           ProbabilityAs as) {
  return write(changing, name, description, probability(event, as));
}

int PICRTV(std::string_view name, std::string_view description) {
  return write(creating, name, description, timeVariable());
}
int PICHTV(std::string_view name, std::string_view description) {
  return write(changing, name, description, timeVariable());
}

int PICRSV(std::string_view name, std::string_view description, const SplineDistribution& spline) {
  return write(creating, name, description, splineDefinition(spline));
}
int PICHSV(std::string_view name, std::string_view description, const SplineDistribution& spline) {
  return write(changing, name, description, splineDefinition(spline));
}

// ---- Reading them back

int PIGEFV(std::string_view name, FunctionOfVariable& function) {
  int status = 0;
  const int variable = find(name, PIISFV, "is not a function variable", status);
  if (variable == noRecord) return status;
  get(variable, variableRecord.reference, function.function, variableRecord.dimension,
      function.dimension);
  function.arguments = DEDYNE(variable, variableRecord.values);
  return 0;
}

int PIGEDV(std::string_view name, DistributionOfVariable& distribution) {
  int status = 0;
  const int variable = find(name, hasFamily, "is not a distribution variable.", status);
  if (variable == noRecord) return status;
  get(variable, variableRecord.reference, distribution.family, variableRecord.dimension,
      distribution.dimension, variableRecord.inputSequence, distribution.sequence);
  return 0;
}

int PIGEGV(std::string_view name, std::string& source) {
  int status = 0;
  const int variable = find(name, PIISGV, "is not a generated distribution variable.", status);
  if (variable == noRecord) return status;
  source = objectOfFirstInput(variable);
  return 0;
}

int PIGEPV(std::string_view name, ProbabilityAs& as, std::string& event) {
  int status = 0;
  const int variable = find(name, ISVPRB, "is not a probability function variable", status);
  if (variable == noRecord) return status;
  const std::string kind = get(variable, variableRecord.reference);
  for (std::size_t i = 0; i < probabilityTexts.size(); ++i)
    if (kind == probabilityTexts[i]) as = ProbabilityAs(i);
  event = objectOfFirstInput(variable);
  return 0;
}

int PIGESV(std::string_view name, SplineDistribution& spline) {
  int status = 0;
  const int variable = find(name, PIISSP, "is not a spline distribution variable.", status);
  if (variable == noRecord) return status;
  spline = splineOf(variable);
  return 0;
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
