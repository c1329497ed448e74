#include "engine/objects/value_records.h"

#include "base/messages.h"
#include "base/refusal.h"
#include "engine/objects/references.h"

namespace korvelt {
namespace {

// As valueRecord.type keeps them.
enum class StoredAs { Number = 1, WholeObject, Coordinate, Event };

StoredAs kindOf(const StoredValue& value) {
  if (value.object == noRecord) return StoredAs::Number;
  if (value.coordinate == InputValue::whole) return StoredAs::WholeObject;
  return value.coordinate > 0 ? StoredAs::Coordinate : StoredAs::Event;
}

}  // namespace

StoredValue asStored(const InputValue& value) {
  if (value.isNumber()) return {.number = value.number};
  const int variable = PDFIRE(ModelObject::Variable, value.variable);
  // The only coordinate of a variable is the variable itself.
  const bool one = value.coordinate < 1 || PIIS1D(variable);
  return {.object = variable, .coordinate = one ? InputValue::whole : value.coordinate};
}

InputValue asInput(const StoredValue& value) {
  if (value.object == noRecord) return value.number;
  return {PDGENA(value.object), value.coordinate};
}

std::string objectionTo(const InputValue& value) {
  if (value.isNumber()) return {};
  const int variable = PDFIRE(ModelObject::Variable, value.variable);
  if (variable == noRecord) return "There is no variable named: " + value.variable;
  if (value.coordinate <= PIGEDM(variable)) return {};
  return "Variable " + value.variable + " is not of dimension " + std::to_string(value.coordinate);
}

Status PDCRVA(int owner, std::string_view ownerField, const StoredValue& value, int& record) {
  int created;
  if (DERECN(valueRecord, created) != Status::Ok) {
    line("Cannot create Value record in database");
    if (value.object == noRecord)
      line("Cannot store Value:", value.number, "in database");
    else
      line("Cannot store Value:", PDGENA(value.object), "in database");
    return refuseAt(Level::SevereError, "The Value is referenced from field:", ownerField);
  }
  put(created, valueRecord.owner, owner, valueRecord.ownerField, ownerField, valueRecord.sensitive,
      0);
  PDPUVA(created, value);
  record = created;
  return Status::Ok;
}

StoredValue PDGEVA(int record) {
  StoredValue value;
  int type = 0;
  get(record, valueRecord.type, type, valueRecord.object, value.object);
  switch (StoredAs{type}) {
    case StoredAs::Number:
      value.number = get(record, valueRecord.number);
      break;
    case StoredAs::WholeObject:
      break;
    case StoredAs::Coordinate:
      value.coordinate = get(record, valueRecord.coordinate);
      break;
    case StoredAs::Event:
      value.coordinate = 0;
      break;
  }
  return value;
}

void PDPUVA(int record, const StoredValue& value) {
  put(record, valueRecord.type, static_cast<int>(kindOf(value)), valueRecord.object, value.object,
      valueRecord.coordinate, value.coordinate, valueRecord.number, value.number);
  noteReference(ReferencePlace::Value, record, value.object);
}

void deleteValue(int record) {
  if (record != noRecord) DERECD(record);
}

Status writeValues(int owner, const DynamicArray<int>& list,
                   const std::vector<StoredValue>& values) {
  const std::vector<int> before = get(owner, list);
  std::vector<int> records = before;
  records.resize(values.size(), noRecord);
  std::vector<int> created;
  bool stored = true;
  for (std::size_t i = 0; i < values.size() && stored; ++i) {
    if (records[i] != noRecord) continue;
    stored = PDCRVA(owner, list.name(), values[i], records[i]) == Status::Ok;
    if (stored) created.push_back(records[i]);
  }
  if (!stored || (records != before && put(owner, list, records) != Status::Ok)) {
    for (const int record : created) deleteValue(record);
    return Status::Failed;
  }
  for (std::size_t i = 0; i < values.size(); ++i)
    if (PDGEVA(records[i]) != values[i]) PDPUVA(records[i], values[i]);
  for (std::size_t i = values.size(); i < before.size(); ++i) deleteValue(before[i]);
  return Status::Ok;
}

bool PDGESN(int record) { return get(record, valueRecord.sensitive) == 1 && PIISNU(record); }

}  // namespace korvelt
