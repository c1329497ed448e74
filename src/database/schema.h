#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "database/directory.h"
#include "database/handles.h"

namespace korvelt {

// The tables and fields of a directory, decoded from the words of their descriptors once, so that
// the way to a value is a few comparisons and an offset.

class KeyIndex;

// What get and put exchange; the numbers are those that messages name a wrong use by.
enum class ValueClass : char {
  Integer = 1,
  Integers = 7,
  Real = 13,
  Reals = 19,
  Text = 25,
  Texts = 31,
  DoubleReal = 37,
  DoubleReals = 43,
  Inaccessible = 0
};

// What follows from the kind of a field alone.
struct KindTraits {
  ValueClass valueClass;
  enum Storage : char { single, array, varying, dynamic } storage;
  bool key;         // has an index
  bool bothWays;    // a key that is also sorted from its last number
  bool record;      // holds record addresses
  char valueWords;  // words of one number; 1 for texts
};
const KindTraits* traitsOf(int kind);  // nullptr: there is no such kind

// A place in a record: its first word and the one behind it.
using WordRange = std::pair<int64_t, int64_t>;

// Where the field lies in its records: its value, or what describes a value of varying length. And
// the words from one value of an array to the next.
WordRange placeOf(const FieldDescriptor& field);
int64_t valueWords(const FieldDescriptor& field);

struct FieldLayout {
  int number = 0;  // 0: the slot is free
  int table = 0;
  int kind = 0;
  ValueClass valueClass = ValueClass::Inaccessible;
  KindTraits::Storage storage = KindTraits::single;
  bool record = false;
  int offset = 0;  // of the value, or of a varying value's descriptor, from the record's first word
  int end = 0;     // the first word behind it
  int count = 0;   // values of an array; FieldKind::none for others
  int length = 0;  // characters of a text
  int valueWords = 0;  // words from one value of an array to the next
  int indexTable = 0;
  int entriesPerNode = 0;
  KeyIndex* index = nullptr;           // of a key
  std::optional<DynamicKind> dynamic;  // a dynamic array, which keeps six integers here
  ShortName name{""};

  int keyWords() const { return end - offset; }
};

struct TableLayout {
  int number = 0;       // 0: the slot is free, or an index lives in it
  int recordWords = 0;  // head, fixed part and tail
  int fixedBytes = 0;
  bool varying = false;
  bool cleared = false;  // new records start with blank values
  std::vector<const FieldLayout*> fields, keys, dynamicFields;
  ShortName name{""};
};

struct Schema {
  explicit Schema(Directory& directory);
  ~Schema();

  const TableLayout* findTable(const ShortName& name) const;
  const FieldLayout* findField(const ShortName& name) const;

  // What the orders of all keys have changed in memory only (key_index.h).
  void storeOrders();
  int leavesToStore() const;

  long stamp;
  std::vector<TableLayout> tables;  // by their numbers, from 1
  std::vector<FieldLayout> fields;

 private:
  std::unordered_map<std::string_view, int> tableNumbers_, fieldNumbers_;
  std::vector<std::unique_ptr<KeyIndex>> indexes_;
};

// The schema of the current directory. Ends the program when there is none.
const Schema& currentSchema();

// A table by its number, which must be one.
const TableLayout& tableLayout(int number);

// The quick way of every access: the field as it was found the last time.
inline const FieldLayout* FieldHandle::find() const {
  if (currentDirectory && stamp_ == currentDirectory->stamp()) return layout_;
  return findAnew();
}
inline const FieldLayout& FieldHandle::layout() const {
  const FieldLayout* field = find();
  if (!field) reportMissing();
  return *field;
}

}  // namespace korvelt
