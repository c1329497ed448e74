#pragma once

#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "database/records.h"

namespace korvelt {

// Sets: selections of records of one table, such as some members of a frame. A set is a record
// itself; its name stands in the field "SET.NAM", and sets of different tables may share one.
//
//   int set;
//   if (DMNEW(set) != Status::Ok || DMADDT(set, {members}) != Status::Ok) return Status::Failed;
//   if (DMADDM(set, {members}, member) != Status::Ok) return Status::Failed;
//   for (const int each : membersOf(set)) ...
//
// A set can hold "all but these" as well; then new records of the table belong to it at once.
//
// What can fail has no room, or the set has objects of another type.

// What a set consists of: a table, and two numbers by which the caller knows where it lies.
inline constexpr int anyDirectory = -1;
struct ObjectType {
  int table;
  int directory = anyDirectory;
  int subDirectory = anyDirectory;
};

// Defines the table of sets and that of the trees in which they keep their members.
void DMDTB();

// Creates a set; gives it its type, once.
Status DMNEW(int& set);
Status DMADDT(int set, const ObjectType& type);

// The set with this name that has objects of a table, or noRecord.
int DMSNAM(std::string_view name, int table);

// Whether a set has objects of a table.
bool DMHTYP(int set, int table);

// How many objects a set lists: its members, or with `allBut` those that are none.
struct SetSize {
  int listed = 0;
  bool allBut = false;
};
SetSize DMNMEM(int set, const ObjectType& type);

// Take one object in or out. Nothing happens when the set has none of this table.
Status DMADDM(int set, const ObjectType& type, int object);
Status DMREMM(int set, const ObjectType& type, int object);

// Take all objects out, and in.
void DMEMPT(int set, const ObjectType& type);
void DMFILL(int set, const ObjectType& type);

// Take the members of another set in or out.
Status DMUNIO(int set, int other);
Status DMSUBS(int set, int other);

// Sorts the members by keys of `keyLength` integers, at most 10, which `fillKey` gives for each of
// them. The order holds until the set changes; a set that is sorted already stays as it is.
enum class SortOrder { Ascending = 3, Descending = 5 };  // as the model keeps it
using FillKey = std::function<void(int object, std::span<int> key)>;
Status DMSORT(int set, const ObjectType& type, int keyLength, SortOrder order,
              const FillKey& fillKey);

// All members: sorted, or else by their records ("all but these" in the order of the table).
std::vector<int> membersOf(int set);

}  // namespace korvelt
