#include "engine/model/process_times.h"

#include <algorithm>
#include <cmath>

#include "base/refusal.h"
#include "engine/basis/work_space.h"
#include "engine/model/steps.h"
#include "engine/objects/assignments.h"

namespace korvelt {
namespace {

// Blank when the model has no time: then the times that hold for all are asked for.
std::string timeVariable(Draft& draft) {
  const int time = draft.model.process.time;
  return time < 0 ? "" : draft.variable(time).name;
}

std::optional<StoredValue> assigned(const std::string& variable, ProcessTime which) {
  std::optional<InputValue> value;
  if (PIGETV(variable, which, value) != Status::Ok || !value) return {};
  return asStored(*value);
}

Status refuseWithout(Draft& draft, const std::string& what, std::string_view processes) {
  const std::string time = timeVariable(draft);
  if (!time.empty()) return refuseNow(what, "is required for variable", time + ".");
  return refuseNow(what, "is required for", processes, "processes.");
}

int addTime(Draft& draft, std::string_view name, const StoredValue& value) {
  const int index = draft.add(noRecord, draftProblem::system);
  ModelVariable& variable = draft.variable(index);
  variable.name = name;
  variable.inputs = {timeInput(draft, value)};
  return index;
}

}  // namespace

ProcessTimes processTimes(Draft& draft) {
  const std::string time = timeVariable(draft);
  ProcessTimes times;
  if (draft.discrete()) {
    times = {assigned(time, ProcessTime::DiscreteStart),
             assigned(time, ProcessTime::DiscreteDuration),
             assigned(time, ProcessTime::DiscreteStep)};
  } else if (draft.continuous()) {
    const bool stationary = time.empty();
    if (!stationary) times.start = assigned(time, ProcessTime::ContinuousStart);
    if (!stationary || draft.options.type != AnalysisType::CrossingRate)
      times.duration = assigned(time, ProcessTime::ContinuousDuration);
  }
  return times;
}

std::optional<StoredValue> startWithoutProcess(int variable) {
  const std::string name = PDGENA(variable);
  const std::optional<StoredValue> start = assigned(name, ProcessTime::ContinuousStart);
  return start ? start : assigned(name, ProcessTime::DiscreteStart);
}

Status countPoints(double duration, double step, int& points) {
  const double steps = step > 0 ? std::trunc(duration / step + 1e-6) : 0;
  if (!(steps >= 1 && steps <= mostValues))
    return refuseNow("A process that lasts", duration, "cannot have time steps of", step);
  points = static_cast<int>(steps);
  return Status::Ok;
}

ModelInput timeInput(const Draft& draft, const StoredValue& time) {
  ModelInput input;
  input.value = time.number;
  if (time.object != noRecord) {
    input.source = {draft.find(time.object, draftProblem::system),
                    std::max(time.coordinate, 1) - 1};
  }
  return input;
}

Status addProcessTimes(Draft& draft) {
  ProcessInTime& process = draft.model.process;
  process.continuous = draft.continuous();
  process.discrete = draft.discrete();
  process.stationary = process.time < 0;
  if (!process.continuous && !process.discrete) return Status::Ok;

  const ProcessTimes times = processTimes(draft);
  const bool rate = draft.options.type == AnalysisType::CrossingRate;
  const std::string_view kind = process.discrete ? "discrete" : "stationary";
  if (process.discrete || !process.stationary) {
    if (!times.start) return refuseWithout(draft, "Starting time", kind);
    process.start = addTime(draft, "PrbStartTime", *times.start);
  }
  if (times.duration && times.duration->object == noRecord && times.duration->number < 0)
    return refuseNow("The duration of a process cannot be", times.duration->number);
  if (times.duration)
    process.duration = addTime(draft, "PrbDuration", *times.duration);
  else if (!rate)
    return refuseWithout(draft, "Duration", kind);
  if (process.discrete) {
    if (!times.step) return refuseWithout(draft, "Time step", kind);
    process.step = addTime(draft, "PrbTimeStep", *times.step);
  }
  return Status::Ok;
}

}  // namespace korvelt
