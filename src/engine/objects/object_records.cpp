#include "engine/objects/object_records.h"

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/functions/function_options.h"
#include "engine/objects/part_names.h"
#include "engine/objects/points.h"
#include "engine/objects/value_records.h"

namespace korvelt {
namespace {

void deleteIfAny(std::initializer_list<int> records) {
  for (const int record : records)
    if (record != noRecord) DERECD(record);
}

}  // namespace

Status createVariableRecord(std::string_view name, int& variable) {
  int record;
  if (DERECN(variableRecord, record) != Status::Ok)
    return refuseNow("Cannot create new Variable record in database");
  put(record, variableRecord.key, CsUpper(name), variableRecord.name, name, variableRecord.self,
      record, variableRecord.extreme, 0, variableRecord.lower, noRecord, variableRecord.upper,
      noRecord, variableRecord.start, noRecord, variableRecord.subLevel, 0,
      variableRecord.searchInterval, noRecord, variableRecord.process, 0, variableRecord.options,
      noRecord, variableRecord.timeDerivative, noRecord, variableRecord.simulationDensity,
      noRecord);
  variable = record;
  return Status::Ok;
}

Status createEventRecord(std::string_view name, int& event) {
  int record;
  if (DERECN(eventRecord, record) != Status::Ok)
    return refuseNow("Cannot create new Event record in database");
  put(record, eventRecord.key, CsUpper(name), eventRecord.name, name, eventRecord.self, record,
      eventRecord.left, noRecord, eventRecord.right, noRecord, eventRecord.start, noRecord,
      eventRecord.measured, noRecord);
  event = record;
  return Status::Ok;
}

void discardVariable(int variable) {
  unnameParts(variable);
  for (const int value : get(variable, variableRecord.values)) deleteValue(value);
  int lower = noRecord, upper = noRecord, start = noRecord, interval = noRecord;
  get(variable, variableRecord.lower, lower, variableRecord.upper, upper, variableRecord.start,
      start, variableRecord.searchInterval, interval);
  deleteIfAny({lower, upper, start, interval});
  PDDEFO(variable);
  forgetPoint(variable);
  PDDEWP(variable);
  DERECD(variable);
}

void discardEvent(int event) {
  for (const int value : get(event, eventRecord.subevents)) deleteValue(value);
  int left = noRecord, right = noRecord, measured = noRecord, start = noRecord;
  get(event, eventRecord.left, left, eventRecord.right, right, eventRecord.measured, measured,
      eventRecord.start, start);
  deleteIfAny({left, right, measured, start});
  forgetPointOfEvent(event);
  PDDEWP(event);
  DERECD(event);
}

void discardCorrelation(int correlation) {
  deleteIfAny(
      {get(correlation, correlationRecord.basic), get(correlation, correlationRecord.normalized)});
  DERECD(correlation);
}

}  // namespace korvelt
