// Value records: a number, or a reference to a variable, one of its coordinates, or an event. Each
// belongs to a field of the record that uses it, its owner.
//
// They are written and deleted only here, because the index of references.h must know them.
#pragma once

#include <string_view>

#include "engine/objects/values.h"

namespace korvelt {

struct StoredValue {
  int object = noRecord;               // a variable or an event; noRecord: the value is the number
  int coordinate = InputValue::whole;  // 0 for events
  double number = 0;

  static StoredValue ofEvent(int event) { return {event, 0, 0}; }
  bool operator==(const StoredValue&) const = default;
};

// From and to the form in which callers give values. A name that no variable has is for the caller
// to refuse first: objectionTo.
StoredValue asStored(const InputValue& value);
InputValue asInput(const StoredValue& value);

// Why this cannot be a value: its variable doesn't exist or hasn't this coordinate. Empty: it can.
std::string objectionTo(const InputValue& value);

// Writes a new one for a field of its owner, such as "EVENT.LHS". Fails without room.
Status PDCRVA(int owner, std::string_view ownerField, const StoredValue& value, int& record);

StoredValue PDGEVA(int valueRecord);
void PDPUVA(int valueRecord, const StoredValue& value);
void deleteValue(int valueRecord);  // noRecord is allowed

// Makes a list of an owner hold exactly these values, in the records that it has and in new ones.
// Without room it fails, and the list is as before.
Status writeValues(int owner, const DynamicArray<int>& list,
                   const std::vector<StoredValue>& values);

// Whether sensitivities by this value are wanted; false where it is no number.
bool PDGESN(int valueRecord);

}  // namespace korvelt
