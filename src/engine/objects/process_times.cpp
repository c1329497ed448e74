// Processes: their times, and what changes from one step of a discrete process to the next.
#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/number_texts.h"
#include "engine/objects/assignments.h"
#include "engine/objects/references.h"
#include "engine/objects/value_records.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

int find(std::string_view name) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) say(Level::Warning, "Variable:", name, "does not exist.");
  return variable;
}

// ---- The five times of a process: of a variable that is the time, or for all models without one

std::vector<int> timesOf(int timeVariable) {
  return timeVariable == noRecord ? get(globalTimes) : get(timeVariable, variableRecord.values);
}

Status storeTimes(int timeVariable, const std::vector<int>& times) {
  return timeVariable == noRecord ? set(globalTimes, times)
                                  : put(timeVariable, variableRecord.values, times);
}

// noRecord for the global times.
Status findTime(std::string_view name, int& timeVariable) {
  timeVariable = noRecord;
  if (CsIsBlank(name)) return Status::Ok;
  timeVariable = find(name);
  if (timeVariable == noRecord) return Status::Failed;
  if (ISVTIM(timeVariable)) return Status::Ok;
  return refuseNow("Variable", name, "is not the time of a process.");
}

std::string_view textOf(ProcessTime which) {
  switch (which) {
    case ProcessTime::ContinuousStart:
    case ProcessTime::DiscreteStart:
      return "starting time";
    case ProcessTime::DiscreteStep:
      return "time step";
    default:
      return "duration";
  }
}

}  // namespace

Status PIASTV(std::string_view name, ProcessTime which, const std::optional<InputValue>& value) {
  int timeVariable;
  if (findTime(name, timeVariable) != Status::Ok) return Status::Failed;
  if (value) {
    if (const std::string objection = objectionTo(*value); !objection.empty())
      return refuseNow(objection);
  }
  std::vector<int> times = timesOf(timeVariable);
  times.resize(5, noRecord);
  int& time = times[static_cast<std::size_t>(which) - 1];
  const bool wasAssigned = time != noRecord;
  if (!value) {
    deleteValue(time);
    time = noRecord;
  } else if (wasAssigned) {
    PDPUVA(time, asStored(*value));
  } else if (PDCRVA(timeVariable,
                    timeVariable == noRecord ? globalTimes.key : variableRecord.values.name(),
                    asStored(*value), time) != Status::Ok) {
    return Status::Failed;
  }
  if (wasAssigned != value.has_value() && storeTimes(timeVariable, times) != Status::Ok) {
    if (!wasAssigned) deleteValue(time);
    return Status::Failed;
  }

  std::string text = wasAssigned ? "Deleted" : "No assignment of";
  if (value) {
    const std::string_view kind = value->isNumber()       ? "Assigned "
                                  : value->coordinate < 1 ? "Assigned variable "
                                                          : "Assigned variable-coordinate ";
    text = std::string(kind) + PIGEVC(*value) + " as";
  }
  const bool global = timeVariable == noRecord;
  text += (global ? " global " : " ") + std::string(textOf(which));
  say(Level::Information, text + (global ? "" : " for variable " + std::string(name)) + ".");
  return Status::Ok;
}

Status PIGETV(std::string_view name, ProcessTime which, std::optional<InputValue>& value) {
  int timeVariable;
  if (findTime(name, timeVariable) != Status::Ok) return Status::Failed;
  const std::size_t place = static_cast<std::size_t>(which) - 1;
  const auto timeOf = [place](int variable) {
    const std::vector<int> times = timesOf(variable);
    return place < times.size() ? times[place] : noRecord;
  };
  int time = timeOf(timeVariable);
  if (time == noRecord) time = timeOf(noRecord);  // what holds for all
  value.reset();
  if (time != noRecord) value = asInput(PDGEVA(time));
  return Status::Ok;
}

// ---- From step to step

namespace {

// The record by which this coordinate takes over the value of another one, or noRecord.
int updateOf(int variable, int coordinate) {
  for (const int update : referencesTo(variable, ReferencePlace::StepUpdate)) {
    const std::vector<int> coordinates = get(update, stepUpdateRecord.coordinates);
    if (coordinates[0] == variable && coordinates[1] == coordinate) return update;
  }
  return noRecord;
}

int onlyOrThis(int variable, int coordinate) {
  return coordinate < 1 || PIIS1D(variable) ? InputValue::whole : coordinate;
}

std::string shown(std::string_view name, int coordinate) {
  return (coordinate > 0 ? "variable-coordinate " : "variable ") +
         PIGEVC(InputValue(name, coordinate));
}

}  // namespace

Status PIASSU(std::string_view name, int coordinate, const std::optional<InputValue>& from) {
  const int variable = find(name);
  if (variable == noRecord) return Status::Failed;
  if (from && (from->isNumber() || !objectionTo(*from).empty()))
    return refuseNow(from->isNumber() ? "A step update needs a variable" : objectionTo(*from));
  if (coordinate > PIGEDM(variable))
    return refuseNow("Variable", name, "is not of dimension", coordinate);
  coordinate = onlyOrThis(variable, coordinate);
  int update = updateOf(variable, coordinate);
  if (!from) {
    if (update != noRecord) DERECD(update);
    say(Level::Information, (update == noRecord ? "Step correlation not assigned to "
                                                : "Deleted step correlation for ") +
                                shown(name, coordinate) + ".");
    return Status::Ok;
  }
  if (update == noRecord && DERECN(stepUpdateRecord, update) != Status::Ok)
    return refuseNow("Cannot create new step update record in database.");
  const StoredValue source = asStored(*from);
  put(update, stepUpdateRecord.coordinates,
      std::array{variable, coordinate, source.object, source.coordinate});
  noteReference(ReferencePlace::StepUpdate, update, variable);
  noteReference(ReferencePlace::StepUpdate, update, source.object);
  say(Level::Information, "Assigned " + shown(from->variable, source.coordinate) +
                              " as step update of " + shown(name, coordinate) + ".");
  return Status::Ok;
}

std::optional<InputValue> PIGESU(int variable, int coordinate) {
  const int update = updateOf(variable, onlyOrThis(variable, coordinate));
  if (update == noRecord) return {};
  const std::vector<int> coordinates = get(update, stepUpdateRecord.coordinates);
  return InputValue(PDGENA(coordinates[2]), coordinates[3]);
}

Status PIASPR(std::string_view name, bool on) {
  const int variable = find(name);
  if (variable == noRecord) return Status::Failed;
  put(variable, variableRecord.process, on ? 1 : 0);
  say(Level::Information, "Assigned resampling status " + std::string(on ? "On" : "Off") +
                              " to variable " + std::string(name) + ".");
  return Status::Ok;
}

bool PIGEPR(int variable) { return get(variable, variableRecord.process) == 1; }

}  // namespace korvelt
