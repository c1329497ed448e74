#include "engine/objects/correlations.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "base/messages.h"
#include "base/refusal.h"
#include "engine/objects/object_records.h"
#include "engine/objects/references.h"
#include "engine/objects/value_records.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

constexpr std::string_view basic = "BASIC", normalized = "NORMALIZED";

VariableCorrelation read(int record) {
  VariableCorrelation correlation;
  correlation.record = record;
  std::string type;
  int ofValues = noRecord, ofFractiles = noRecord;
  get(record, correlationRecord.first, correlation.first, correlationRecord.second,
      correlation.second, correlationRecord.type, type, correlationRecord.basic, ofValues,
      correlationRecord.normalized, ofFractiles);
  const bool isBasic = type == basic;
  correlation.entered = isBasic ? CorrelationOf::Values : CorrelationOf::Fractiles;
  correlation.coefficient = asInput(PDGEVA(isBasic ? ofValues : ofFractiles));
  return correlation;
}

// The correlations of a variable by its partners.
std::unordered_map<int, int> partnersOf(int variable) {
  std::unordered_map<int, int> partners;
  for (const int record : referencesTo(variable, ReferencePlace::Correlation)) {
    const int first = get(record, correlationRecord.first);
    partners.emplace(first == variable ? get(record, correlationRecord.second) : first, record);
  }
  return partners;
}

// Calls `visit` for each pair of different variables, with the record of their correlation or
// noRecord.
template <class Visit>
void forEachPair(const std::vector<int>& variables, Visit&& visit) {
  for (std::size_t i = 0; i < variables.size(); ++i) {
    const std::unordered_map<int, int> partners = partnersOf(variables[i]);
    for (std::size_t j = i + 1; j < variables.size(); ++j) {
      const auto found = partners.find(variables[j]);
      visit(variables[i], variables[j], found == partners.end() ? noRecord : found->second);
    }
  }
}

// Both forms have a value, of which the entered one counts.
void write(int record, CorrelationOf entered, const StoredValue& coefficient) {
  const bool isBasic = entered == CorrelationOf::Values;
  put(record, correlationRecord.type, isBasic ? basic : normalized);
  const int ofValues = get(record, correlationRecord.basic);
  const int ofFractiles = get(record, correlationRecord.normalized);
  PDPUVA(isBasic ? ofValues : ofFractiles, coefficient);
  PDPUVA(isBasic ? ofFractiles : ofValues, {});
}

Status create(int first, int second, int& record) {
  int created, ofValues = noRecord, ofFractiles = noRecord;
  if (DERECN(correlationRecord, created) != Status::Ok)
    return refuseNow("Could not create Correlation record");
  if (PDCRVA(created, correlationRecord.basic.name(), {}, ofValues) != Status::Ok ||
      PDCRVA(created, correlationRecord.normalized.name(), {}, ofFractiles) != Status::Ok) {
    deleteValue(ofValues);
    DERECD(created);
    return Status::Failed;
  }
  put(created, correlationRecord.first, std::min(first, second), correlationRecord.second,
      std::max(first, second), correlationRecord.basic, ofValues, correlationRecord.normalized,
      ofFractiles);
  noteReference(ReferencePlace::Correlation, created, first);
  noteReference(ReferencePlace::Correlation, created, second);
  record = created;
  return Status::Ok;
}

std::string objectionToCoefficient(const InputValue& coefficient) {
  if (coefficient.isNumber())
    return std::abs(coefficient.number) <= 1 ? "" : "A correlation must be between -1 and 1";
  const std::string objection = objectionTo(coefficient);
  if (!objection.empty()) return objection;
  const bool one = PIIS1D(PDFIRE(ModelObject::Variable, coefficient.variable));
  return one || coefficient.coordinate > 0
             ? ""
             : "Specify coordinate when correlation is defined by a multidimensional variable";
}

// What keeps a variable from being correlated in this form; empty when nothing does.
std::string objectionToVariable(const std::string& name, int variable, CorrelationOf entered) {
  if (variable == noRecord) return name + " does not exist.";
  if (!PICO1D(variable)) return name + " is not a 1-dim distribution.";
  if (PIISGV(variable) && entered == CorrelationOf::Values)
    return name + ": Correlation type BASIC is not permitted with generated distributions.";
  return {};
}

void add(std::vector<int>& variables, int variable) {
  if (std::ranges::count(variables, variable) == 0) variables.push_back(variable);
}

}  // namespace

bool PICO1D(int variable) { return PIISRV(variable) && PIIS1D(variable); }

Status PIASCO(const std::vector<std::string>& names, CorrelationOf entered,
              const InputValue& coefficient) {
  if (const std::string objection = objectionToCoefficient(coefficient); !objection.empty())
    return refuseNow(objection);
  const std::string label = PIGEVC(coefficient);
  Status status = Status::Ok;
  std::vector<int> variables;
  for (const std::string& name : names) {
    const int variable = PDFIRE(ModelObject::Variable, name);
    const std::string objection = objectionToVariable(name, variable, entered);
    if (objection.empty()) {
      add(variables, variable);
      continue;
    }
    line(objection);
    line(name, "has not been assigned the correlation:", label);
    MSGUSE(Level::Note);
    status = Status::Failed;
  }
  if (variables.size() == 1) return refuseAt(Level::Note, "Cannot correlate only one variable.");

  const std::string type = entered == CorrelationOf::Values ? "basic" : "normalized";
  const StoredValue stored = asStored(coefficient);
  forEachPair(variables, [&](int first, int second, int record) {
    const bool isNew = record == noRecord;
    if (isNew && create(first, second, record) != Status::Ok) {
      status = Status::Failed;
      return;
    }
    write(record, entered, stored);
    if (isNew)
      line("Created", type, "correlation between", PDGENA(first), "and", PDGENA(second),
           "with value", label);
    else
      line("Changed correlation between", PDGENA(first), "and", PDGENA(second), "to", type,
           "correlation value", label);
    MSGUSE(Level::Information);
  });
  return status;
}

Status removeCorrelations(const std::vector<std::string>& names) {
  Status status = Status::Ok;
  std::vector<int> variables;
  for (const std::string& name : names) {
    const int variable = PDFIRE(ModelObject::Variable, name);
    if (variable != noRecord) {
      add(variables, variable);
      continue;
    }
    say(Level::Note, name, "does not exist.");
    status = Status::Failed;
  }
  const auto remove = [](int first, int second, int record) {
    if (record == noRecord) return;
    discardCorrelation(record);
    say(Level::Information, "Removed correlation between", PDGENA(first), "and", PDGENA(second));
  };
  if (names.size() > 1) {
    forEachPair(variables, remove);
    return status;
  }
  for (const int variable : variables)
    for (const VariableCorrelation& each : correlationsOf(variable))
      remove(variable, each.first == variable ? each.second : each.first, each.record);
  return status;
}

std::vector<VariableCorrelation> correlationsOf(int variable) {
  std::vector<VariableCorrelation> correlations;
  for (const int record : referencesTo(variable, ReferencePlace::Correlation))
    correlations.push_back(read(record));
  return correlations;
}

bool PIGECR(std::string_view first, std::string_view second, CorrelationForms& correlation) {
  for (const std::string_view name : {first, second}) {
    if (PDFIRE(ModelObject::Variable, name) != noRecord) continue;
    say(Level::Note, name, "is not a variable");
    return false;
  }
  const auto partners = partnersOf(PDFIRE(ModelObject::Variable, first));
  const auto found = partners.find(PDFIRE(ModelObject::Variable, second));
  if (found == partners.end()) return false;

  correlation = {read(found->second), {}, {}};
  if (!correlation.coefficient.isNumber()) return true;
  const bool fromValues = correlation.entered == CorrelationOf::Values;
  const double given = correlation.coefficient.number;
  (fromValues ? correlation.ofValues : correlation.ofFractiles) = given;
  Distribution one, other;
  double follows = 0;
  if (PICO1D(correlation.first) && PICO1D(correlation.second) && !PIISGV(correlation.first) &&
      !PIISGV(correlation.second) && PIGECP(correlation.first, one) == Status::Ok &&
      PIGECP(correlation.second, other) == Status::Ok &&
      DISCOR(fromValues ? CorrelationOf::Fractiles : CorrelationOf::Values, one, other, given,
             follows) == Status::Ok)
    (fromValues ? correlation.ofFractiles : correlation.ofValues) = follows;
  return true;
}

}  // namespace korvelt
