// A copy is a new object with the same definition. What was assigned to the original beyond that
// stays there.
#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/objects/life.h"
#include "engine/objects/object_records.h"
#include "engine/objects/part_names.h"
#include "engine/objects/value_records.h"

namespace korvelt {
namespace {

// The object to be copied; it doesn't exist, or the new name does.
Status findOriginal(ModelObject kind, std::string_view called, std::string_view oldName,
                    std::string_view newName, int& original) {
  if (CsIsBlank(newName) || PDFIRE(kind, newName) != noRecord)
    return refuseNow(CsIsBlank(newName) ? "A name without letters" : newName, "already exists.");
  original = PDFIRE(kind, oldName);
  if (original != noRecord) return Status::Ok;
  return refuseNow("There is no", called, "named", oldName);
}

template <class Array>
bool copyArray(int from, int to, const Array& array) {
  return put(to, array, get(from, array)) == Status::Ok;
}

// Inputs that are undefined stay so.
bool copyValues(int from, int to, const DynamicArray<int>& list) {
  std::vector<int> values = get(from, list);
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (values[i] == noRecord ||
        PDCRVA(to, list.name(), PDGEVA(values[i]), values[i]) == Status::Ok)
      continue;
    values.resize(i);
    for (const int value : values) deleteValue(value);
    return false;
  }
  return put(to, list, values) == Status::Ok;
}

bool copyValue(int from, int to, const Field<int>& field) {
  int value = noRecord;
  if (PDCRVA(to, field.name(), PDGEVA(get(from, field)), value) != Status::Ok) return false;
  put(to, field, value);
  return true;
}

bool copyOptions(int from, int to) {
  const int original = get(from, variableRecord.options);
  if (original == noRecord) return true;
  int options;
  if (DERECN(functionOptionRecord, options) != Status::Ok) return false;
  put(options, functionOptionRecord.ownerKind, get(original, functionOptionRecord.ownerKind),
      functionOptionRecord.owner, to);
  put(to, variableRecord.options, options);
  return copyArray(original, options, functionOptionRecord.kinds) &&
         copyArray(original, options, functionOptionRecord.integers) &&
         copyArray(original, options, functionOptionRecord.numbers) &&
         copyArray(original, options, functionOptionRecord.texts);
}

bool copyDefinition(int from, int to) {
  std::string description, type, reference;
  int dimension = 1, sequence = 0, extreme = 0;
  get(from, variableRecord.description, description, variableRecord.type, type,
      variableRecord.reference, reference, variableRecord.dimension, dimension,
      variableRecord.inputSequence, sequence, variableRecord.extreme, extreme);
  put(to, variableRecord.description, description, variableRecord.type, type,
      variableRecord.reference, reference, variableRecord.dimension, dimension,
      variableRecord.inputSequence, sequence, variableRecord.extreme, extreme);
  return copyValues(from, to, variableRecord.values) &&
         copyArray(from, to, variableRecord.fitted) &&
         copyArray(from, to, variableRecord.fractiles) &&
         copyArray(from, to, variableRecord.probabilities) &&
         copyArray(from, to, variableRecord.weights) &&
         copyArray(from, to, variableRecord.splineOptions) && copyOptions(from, to);
}

bool copyEvent(int from, int to) {
  std::string description, type, relation;
  get(from, eventRecord.description, description, eventRecord.type, type, eventRecord.relation,
      relation);
  put(to, eventRecord.description, description, eventRecord.type, type, eventRecord.relation,
      relation);
  return PIISSE(from)
             ? copyValue(from, to, eventRecord.left) && copyValue(from, to, eventRecord.right)
             : copyValues(from, to, eventRecord.subevents);
}

}  // namespace

Status PICOVA(std::string_view oldName, std::string_view newName) {
  int original, copy;
  if (findOriginal(ModelObject::Variable, "variable", oldName, newName, original) != Status::Ok)
    return Status::Failed;
  if (checkCoordinateNames(coordinateNames(newName, original)) != Status::Ok) return Status::Failed;
  if (createVariableRecord(newName, copy) != Status::Ok) return Status::Failed;
  if (!copyDefinition(original, copy)) {
    discardVariable(copy);
    return Status::Failed;
  }
  nameParts(copy);
  objectHooks().variableChanged(copy);
  return Status::Ok;
}

Status PICOEV(std::string_view oldName, std::string_view newName) {
  int original, copy;
  if (findOriginal(ModelObject::Event, "event", oldName, newName, original) != Status::Ok)
    return Status::Failed;
  if (createEventRecord(newName, copy) != Status::Ok) return Status::Failed;
  if (!copyEvent(original, copy)) {
    discardEvent(copy);
    return Status::Failed;
  }
  objectHooks().eventChanged(copy);
  return Status::Ok;
}

}  // namespace korvelt
