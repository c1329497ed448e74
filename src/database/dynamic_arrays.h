#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "database/fields.h"
#include "database/records.h"

namespace korvelt {

// Dynamic arrays: a record's field that holds any number of values, declared with its table
// (handles.h):
//
//   DynamicArray<double> depths{*this, "DFX", "Crack depths"};
//
//   const std::vector<double> all = get(function, depths);
//   if (put(function, depths, all) != Status::Ok) return Status::Failed;  // a message has told
//   if (append(function, depths, more) != Status::Ok) return Status::Failed;
//
// Positions count from 1. A call that fails changes nothing. Records of tables that have such
// fields are created and deleted with the routines below; their arrays are empty at first.

// The handle of an array of int, float, double or std::string.
template <class T>
class DynamicArray : public FieldHandle {
 public:
  explicit constexpr DynamicArray(std::string_view name) : FieldHandle(name) {}

  constexpr DynamicArray(TableDefinition& table, std::string_view name,
                         std::string_view description)
      : FieldHandle(table, name, dynamicKind<T>, description) {}
};

// How many values there are.
int DEDYNE(int record, const FieldHandle& array);

// All values, or `count` of them from position `first` on. A count that goes beyond the end gives
// what there is; for numbers a message tells.
inline constexpr int toTheEnd = -1;
template <class T>
std::vector<T> get(int record, const DynamicArray<T>& array, int first = 1, int count = toTheEnd);

// Makes the array hold exactly these values.
template <class T>
Status put(int record, const DynamicArray<T>& array,
           std::span<const std::type_identity_t<T>> values);

// Adds values behind the last one.
template <class T>
Status append(int record, const DynamicArray<T>& array,
              std::span<const std::type_identity_t<T>> values);

// Writes over the values from position `first` on, and not beyond the end. An empty array takes any
// number of them from position 1.
template <class T>
Status overwrite(int record, const DynamicArray<T>& array, int first,
                 std::span<const std::type_identity_t<T>> values);

// Removes all values.
void DEDYFR(int record, const FieldHandle& array);

// What DSFLDL tells of a field; a dynamic array has room for just the values that it holds.
FieldLength DEFLDL(int record, const FieldHandle& field);

// Create a record like DSRECN and DSRECV.
Status DERECN(int table, int& record);
Status DERECV(int table, std::initializer_list<FieldRoom> rooms, int& record);

// Deletes a record with its arrays.
void DERECD(int record);

// Deletes all records of a table with their arrays.
void DSDALL(int table);

// Defines the table in which the values of all arrays lie.
void dedydf();

}  // namespace korvelt
