#include "database/schema.h"

#include <cstdlib>

#include "base/packed_text.h"
#include "database/errors.h"
#include "database/field_kind.h"
#include "database/key_index.h"
#include "database/tables.h"

namespace korvelt {

const KindTraits* traitsOf(int kind) {
  using enum ValueClass;
  using enum KindTraits::Storage;
  static constexpr KindTraits kinds[] = {
      // class, storage, key, both ways, records, words
      {Integer, single, false, false, false, 1},        // 101 JIVAR
      {Integers, array, false, false, false, 1},        // 102 JIARF
      {Integers, varying, false, false, false, 1},      // 103 JIARV
      {Inaccessible, dynamic, false, false, false, 1},  // 104 JIARD
      {Integer, single, true, false, false, 1},         // 105 JIKEY
      {Integers, array, true, false, false, 1},         // 106 JIAKY
      {Integers, array, true, true, false, 1},          // 107 JIAK2
      {Integer, single, false, false, true, 1},         // 108 JAVAR
      {Integers, array, false, false, true, 1},         // 109 JAARF
      {Integers, varying, false, false, true, 1},       // 110 JAARV
      {Inaccessible, dynamic, false, false, true, 1},   // 111 JAARD
      {Integer, single, true, false, true, 1},          // 112 JAKEY
      {Integers, array, true, false, true, 1},          // 113 JAAKY
      {Integers, array, true, true, true, 1},           // 114 JAAK2
      {Real, single, false, false, false, 1},           // 115 JRVAR
      {Reals, array, false, false, false, 1},           // 116 JRARF
      {Reals, varying, false, false, false, 1},         // 117 JRARV
      {Inaccessible, dynamic, false, false, false, 1},  // 118 JRARD
      {DoubleReal, single, false, false, false, 2},     // 119 JDVAR
      {DoubleReals, array, false, false, false, 2},     // 120 JDARF
      {DoubleReals, varying, false, false, false, 2},   // 121 JDARV
      {Inaccessible, dynamic, false, false, false, 1},  // 122 JDARD
      {Text, single, false, false, false, 1},           // 123 JCVAF
      {Text, varying, false, false, false, 1},          // 124 JCVAV
      {Texts, array, false, false, false, 1},           // 125 JCAFF
      {Texts, varying, false, false, false, 1},         // 126 JCAVF
      {Text, single, true, false, false, 1},            // 127 JCKEY
  };
  constexpr int first = 101;
  return kind < first || kind >= first + static_cast<int>(std::size(kinds)) ? nullptr
                                                                            : &kinds[kind - first];
}

int64_t valueWords(const FieldDescriptor& field) {
  const int64_t textWords = (int64_t{field.textLength} + 3) / 4;
  return field.textLength > 0 ? textWords : traitsOf(field.kind)->valueWords;
}

WordRange placeOf(const FieldDescriptor& field) {
  const KindTraits& kind = *traitsOf(field.kind);
  const int64_t first = int64_t{field.offset} * kind.valueWords;
  switch (kind.storage) {
    case KindTraits::varying:
      return {first, first + 3 * kind.valueWords};
    case KindTraits::dynamic:
      return {first, first + 2};
    case KindTraits::array:
      return {first, first + field.arrayLength * valueWords(field)};
    default:
      return {first, first + valueWords(field)};
  }
}

namespace {

FieldLayout decode(const FieldDescriptor& descriptor, int number) {
  const KindTraits& kind = *traitsOf(descriptor.kind);
  FieldLayout field;
  field.number = number;
  field.table = descriptor.table;
  field.kind = descriptor.kind;
  field.valueClass = kind.valueClass;
  field.storage = kind.storage;
  field.record = kind.record;
  const WordRange place = placeOf(descriptor);
  field.offset = static_cast<int>(place.first);
  field.end = static_cast<int>(place.second);
  field.count = descriptor.arrayLength;
  field.length = descriptor.textLength;
  field.valueWords = static_cast<int>(valueWords(descriptor));
  field.indexTable = descriptor.indexTable;
  field.entriesPerNode = descriptor.indexNodeEntries;
  field.name = ShortName(UTUNPK(descriptor.name));
  return field;
}

}  // namespace

Schema::Schema(Directory& directory) : stamp(directory.stamp()) {
  const DirectoryControl& control = directory.control();
  tables.resize(control.tableSlots + 1);
  fields.resize(control.fieldSlots + 1);
  for (int number = 1; number <= control.fieldSlots; ++number) {
    if (directory.field(number).kind == 0) continue;
    fields[number] = decode(directory.field(number), number);
    fieldNumbers_.emplace(fields[number].name.text(), number);
  }
  for (int number = 1; number <= control.tableSlots; ++number) {
    const TableDescriptor& descriptor = directory.table(number);
    if (descriptor.code != ofApplication) continue;
    TableLayout& table = tables[number];
    table.number = number;
    table.varying = descriptor.recordBytes < 0;
    table.fixedBytes = std::abs(descriptor.recordBytes);
    table.recordWords = (table.fixedBytes - 1) / 4 + 2;
    table.cleared = descriptor.initialisation == static_cast<int>(NewRecords::Cleared);
    table.name = ShortName(UTUNPK(descriptor.name));
    tableNumbers_.emplace(table.name.text(), number);
    for (int field = descriptor.firstField; field != 0; field = directory.field(field).nextField) {
      FieldLayout& layout = fields[field];
      table.fields.push_back(&layout);
      if (const auto dynamic = directory.dynamicFields.find(field);
          dynamic != directory.dynamicFields.end()) {
        layout.dynamic = dynamic->second;
        table.dynamicFields.push_back(&layout);
      }
      if (!traitsOf(layout.kind)->key) continue;
      layout.index = indexes_.emplace_back(std::make_unique<KeyIndex>(directory, layout)).get();
      table.keys.push_back(&layout);
    }
  }
}

Schema::~Schema() = default;

const TableLayout* Schema::findTable(const ShortName& name) const {
  const auto found = tableNumbers_.find(name.text());
  return found == tableNumbers_.end() ? nullptr : &tables[found->second];
}

const FieldLayout* Schema::findField(const ShortName& name) const {
  const auto found = fieldNumbers_.find(name.text());
  return found == fieldNumbers_.end() ? nullptr : &fields[found->second];
}

void Schema::storeOrders() {
  for (const auto& index : indexes_) index->store();
}

int Schema::leavesToStore() const {
  int leaves = 0;
  for (const auto& index : indexes_) leaves += index->leavesToStore();
  return leaves;
}

const Schema& currentSchema() {
  if (!currentDirectory) DSERRO(-71, "DSICTB");
  Directory& directory = *currentDirectory;
  if (!directory.schema || directory.schema->stamp != directory.stamp())
    directory.schema = std::make_unique<Schema>(directory);
  return *directory.schema;
}

const TableLayout& tableLayout(int number) {
  const Schema& schema = currentSchema();
  const int slots = static_cast<int>(schema.tables.size()) - 1;
  if (number < 1 || number > slots) DSERRO(-36, "DSICTB", {number, slots});
  if (schema.tables[number].number == 0) DSERRO(-37, "DSICTB", {number});
  return schema.tables[number];
}

}  // namespace korvelt
