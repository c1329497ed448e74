#include "database/tables.h"

#include <algorithm>
#include <cstdlib>

#include "base/messages.h"
#include "base/packed_text.h"
#include "database/directory.h"
#include "database/errors.h"
#include "database/records.h"
#include "database/schema.h"

namespace korvelt {

namespace {

template <size_t words>
bool packsTo(const int32_t (&stored)[words], std::string_view text) {
  int32_t packed[words];
  UTPACK(packed, text);
  return std::equal(packed, packed + words, stored);
}

// The number of the slot with this name, or else of the lowest free one; 0: there is none. A free
// slot has 0 in its member `kind`.
template <class Slot>
int slotFor(std::string_view name, std::span<const Slot> slots, int32_t Slot::*kind) {
  int lowest = 0;
  for (int number = 1; const Slot& slot : slots) {
    if (slot.*kind == 0) {
      if (lowest == 0) lowest = number;
    } else if (packsTo(slot.name, name)) {
      return number;
    }
    ++number;
  }
  return lowest;
}

int tableSlotFor(Directory& directory, std::string_view name) {
  const std::span<const TableDescriptor> tables(&directory.table(1),
                                                directory.control().tableSlots);
  return slotFor(name, tables, &TableDescriptor::code);
}

int fieldSlotFor(Directory& directory, std::string_view name) {
  const std::span<const FieldDescriptor> fields(&directory.field(1),
                                                directory.control().fieldSlots);
  return slotFor(name, fields, &FieldDescriptor::kind);
}

// The shortest record of the tables so far decides which rests of deleted areas are worth keeping.
void noteShortestBlock(Directory& directory) {
  DirectoryControl& control = directory.control();
  if (control.tableInDefinition == 0) {
    control.shortestBlock = smallestBlock;
    return;
  }
  const int bytes = std::abs(directory.table(control.tableInDefinition).recordBytes);
  const int words = ((bytes - 1) / 4 + 3) / 2 * 2;
  control.shortestBlock =
      control.shortestBlock == smallestBlock ? words : std::min(control.shortestBlock, words);
}

void defineTable(Directory& directory, int number, std::string_view name, int code,
                 NewRecords newRecords) {
  TableDescriptor& table = directory.table(number);
  table = {};
  table.initialisation = static_cast<int>(newRecords);
  table.code = code;
  table.recordBytes = 4 * blockHeadWords;
  UTPACK(table.name, name);
  RecordAccess& access = directory.access(number);
  access.oldest = access.newest = access.indexRoot = access.reverseIndexRoot = noRecord;
  access.indexOrders = -1;
}

Directory& directoryInDefinition(std::string_view routine) {
  if (!currentDirectory) DSERRO(-71, routine);
  return *currentDirectory;
}

}  // namespace

void DSTAB(std::string_view name, std::string_view description, NewRecords newRecords) {
  Directory& directory = directoryInDefinition("DSTAB");
  DirectoryControl& control = directory.control();
  const int number = tableSlotFor(directory, name);
  if (number == 0) {
    DSERRO(-31, "DSTAB", {control.tableSlots + 1, control.tableSlots});
    control.tableInDefinition = 0;
    return;
  }
  noteShortestBlock(directory);
  control.tableInDefinition = number;
  control.lastField = 0;
  TableDescriptor& table = directory.table(number);
  if (table.code == 0) {
    defineTable(directory, number, name, ofApplication, newRecords);
    directory.renewStamp();
  } else {
    const int initialisation = static_cast<int>(newRecords);
    if (table.initialisation != initialisation) DSERRO(-34, "DSTAB", {initialisation, number});
    if (table.code != ofApplication)
      DSERRO(-35, "DSTAB", {ofApplication, table.code, number}, "ICODE");
  }
  UTPACK(table.description, description);
}

namespace {

// Whether the kind makes sense; tells every fault.
bool isSound(const FieldKind& kind, int number) {
  const KindTraits* traits = traitsOf(kind.number);
  if (!traits || traits->storage == KindTraits::dynamic) {
    DSERRO(-45, "DSFLD", {kind.number, number});
    return false;
  }
  bool sound = true;
  const auto expect = [&](bool holds, int error, std::initializer_list<int> values) {
    if (!holds) DSERRO(error, "DSFLD", values);
    sound = sound && holds;
  };
  if (traits->key) expect(kind.entriesPerNode >= 2, -46, {kind.entriesPerNode, number});
  if (traits->storage == KindTraits::array) expect(kind.count >= 1, -49, {kind.count, number});
  if (kind.length != FieldKind::none) {
    if (traits->key)
      expect(kind.length >= 1 && kind.length <= longestTextKey, -51,
             {kind.length, longestTextKey, number});
    else
      expect(kind.length >= 1, -52, {kind.length, number});
  }
  return sound;
}

void compareField(const FieldDescriptor& field, const FieldKind& kind, int table, int number) {
  const auto expect = [&](int wanted, int stored, std::string_view what) {
    if (wanted != stored) DSERRO(-54, "DSFLD", {wanted, stored, number}, what);
  };
  expect(kind.number, field.kind, "KDFLD");
  expect(table, field.table, "IDTBC");
  expect(kind.count, field.arrayLength, "LAFLD");
  expect(kind.length, field.textLength, "LSFLD");
  expect(kind.entriesPerNode, field.indexNodeEntries, "LBLCK");
}

// Gives the field its place behind the others in the records of its table.
void layOut(TableDescriptor& table, FieldDescriptor& field) {
  const KindTraits& kind = *traitsOf(field.kind);
  const int unit = 4 * kind.valueWords;
  const int start = (std::abs(table.recordBytes) + unit - 1) / unit * unit;
  const bool varying = kind.storage == KindTraits::varying;
  field.offset = start / unit;
  table.variableFields += varying;
  const int end = 4 * static_cast<int>(placeOf(field).second);
  table.recordBytes = varying || table.recordBytes < 0 ? -end : end;
}

// Chains the field behind the one that was defined or compared last in this table.
void chain(Directory& directory, TableDescriptor& table, int number) {
  FieldDescriptor& field = directory.field(number);
  int32_t& last = directory.control().lastField;
  int32_t& link = last == 0 ? table.firstField : directory.field(last).nextField;
  field.previousField = last;
  field.nextField = link;
  if (link != 0) directory.field(link).previousField = number;
  link = last = number;
}

// Records that are older than the field may still have room for it, from the rest of an area.
void blankInOldRecords(int table, int number) {
  const FieldLayout& field = currentSchema().fields[number];
  for (const int record : recordsOf(table)) {
    if (field.end >= currentDirectory->head(record).length) continue;
    int32_t* words = currentDirectory->change(record);
    std::fill(words + field.offset, words + field.end, field.record ? noRecord : 0);
  }
}

// The slot for the index of a new key; 0: there is none.
int indexSlotFor(Directory& directory, std::string_view key, int number) {
  const int slots = directory.control().tableSlots;
  const int slot = tableSlotFor(directory, key);
  if (slot == 0)
    DSERRO(-31, "DSFLD", {slots + 1, slots});
  else if (directory.table(slot).code != 0)
    DSERRO(-54, "DSFLD", {slot, 0, number}, "NMTAB of IKTAB");
  return slot;
}

void defineIndex(Directory& directory, TableDescriptor& table, int number, std::string_view name) {
  const FieldDescriptor& key = directory.field(number);
  ++table.keyFields;
  table.firstKeyField = table.firstField;
  while (!traitsOf(directory.field(table.firstKeyField).kind)->key)
    table.firstKeyField = directory.field(table.firstKeyField).nextField;
  defineTable(directory, key.indexTable, name, key.kind, NewRecords::AsTheyCome);
  directory.table(key.indexTable).firstField = number;
  directory.access(key.indexTable).indexOrders = traitsOf(key.kind)->bothWays ? 3 : 1;
}

// Adds a field to the table in definition.
void addField(Directory& directory, int number, std::string_view name, const FieldKind& kind,
              std::string_view description) {
  const int tableNumber = directory.control().tableInDefinition;
  TableDescriptor& table = directory.table(tableNumber);
  const KindTraits& traits = *traitsOf(kind.number);
  const int records = directory.access(tableNumber).records;
  if (records > 0 &&
      (traits.key || traits.storage == KindTraits::varying || table.recordBytes < 0)) {
    say(Level::StrongWarning, "A table that has records cannot get the field", name);
    DSERRO(-54, "DSFLD", {kind.number, 0, number}, "KDFLD");
    return;
  }
  const int indexTable = traits.key ? indexSlotFor(directory, name, number) : FieldKind::none;
  if (indexTable == 0) return;

  FieldDescriptor& field = directory.field(number);
  field.kind = kind.number;
  field.table = tableNumber;
  field.arrayLength = kind.count;
  field.textLength = kind.length;
  field.indexTable = indexTable;
  field.indexNodeEntries = kind.entriesPerNode;
  UTPACK(field.name, name);
  UTPACK(field.description, description);
  chain(directory, table, number);
  layOut(table, field);
  if (traits.key) defineIndex(directory, table, number, name);
  directory.renewStamp();
  if (records > 0) blankInOldRecords(tableNumber, number);
}

}  // namespace

void DSFLD(std::string_view name, const FieldKind& kind, std::string_view description) {
  Directory& directory = directoryInDefinition("DSFLD");
  DirectoryControl& control = directory.control();
  if (control.tableInDefinition == 0) {
    DSERRO(-44, "DSFLD");
    return;
  }
  const int number = fieldSlotFor(directory, name);
  if (number == 0) {
    DSERRO(-55, "DSFLD", {control.fieldSlots + 1, control.fieldSlots});
    return;
  }
  if (!isSound(kind, number)) return;
  const FieldDescriptor& field = directory.field(number);
  if (field.kind == 0) return addField(directory, number, name, kind, description);
  compareField(field, kind, control.tableInDefinition, number);
  if (field.table == control.tableInDefinition) control.lastField = number;
}

void DEDYFL(std::string_view name, DynamicKind kind, std::string_view description) {
  constexpr int pointerWords = 6;
  DSFLD(name, kind::integers(pointerWords), description);
  const FieldHandle field(name);
  if (!field.exists()) return;
  const int number = field.layout().number;
  const auto [known, isNew] = currentDirectory->dynamicFields.try_emplace(number, kind);
  if (isNew)
    currentDirectory->renewStamp();
  else if (known->second != kind)
    DSERRO(-54, "DEDYFL", {static_cast<int>(kind), static_cast<int>(known->second), number},
           "KDFLD");
}

std::vector<const FieldHandle*> TableDefinition::fields() const {
  std::vector<const FieldHandle*> all;
  for (const FieldHandle* field = last_; field != nullptr; field = field->previous_)
    all.push_back(field);
  std::ranges::reverse(all);
  return all;
}

void TableDefinition::define(std::string_view prefix) const {
  DSTAB(name(), description_);
  for (const FieldHandle* field : fields()) {
    const std::string description = std::string(prefix) + std::string(field->description_);
    if (const auto* kind = std::get_if<FieldKind>(&field->kind_))
      DSFLD(field->name(), *kind, description);
    else
      DEDYFL(field->name(), std::get<DynamicKind>(field->kind_), description);
  }
}

}  // namespace korvelt
