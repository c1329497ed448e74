#include "database/records.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <vector>

#include "database/errors.h"
#include "database/key_index.h"
#include "database/record_space.h"

namespace korvelt {

namespace {

// A new record, linked to its table.
Status allocate(const TableLayout& table, int words, int& record) {
  if (DSIDAL(words, record) != Status::Ok) return Status::Failed;
  linkRecord(table.number, record);
  const BlockHead& head = currentDirectory->head(record);
  if (table.cleared)
    std::memset(currentDirectory->change(record) + blockHeadWords, 0,
                sizeof(int32_t) * (head.length - smallestBlock));
  return Status::Ok;
}

// Fields that hold record addresses say "none" at first. Keys get their first values in the index.
void presetAddresses(const TableLayout& table, int32_t* record) {
  for (const FieldLayout* field : table.fields) {
    if (!field->record || field->index) continue;
    int32_t* value = record + field->offset;
    if (field->storage == KindTraits::varying)
      std::fill_n(value + value[2], value[0], noRecord);
    else if (field->storage != KindTraits::dynamic)
      std::fill(value, record + field->end, noRecord);
  }
}

// Gives a new record its first values and enters it into the indexes of its table. Where there is
// no room, the record is gone again.
Status finish(const TableLayout& table, int created, int& record) {
  if (table.cleared) presetAddresses(table, currentDirectory->change(created));
  if (DSIKYA(table.number, created) != Status::Ok) {
    DSIRCD(table.number, created);
    DSIDLB(created);
    return Status::Failed;
  }
  record = created;
  return Status::Ok;
}

// The words that the values of a field of varying length take behind the fixed part of a record.
int64_t wordsFor(const FieldLayout& field, int room) {
  if (field.valueClass == ValueClass::Text) return std::max<int64_t>(1, (int64_t{room} + 3) / 4);
  return static_cast<int64_t>(room) * field.valueWords;
}

template <class T>
void describe(int32_t* place, int room, int distance) {
  const T descriptor[] = {static_cast<T>(room), T(-1), static_cast<T>(distance)};
  std::memcpy(place, descriptor, sizeof descriptor);
}

void checkRooms(const TableLayout& table, std::initializer_list<FieldRoom> rooms) {
  int index = 0;
  for (const FieldRoom& entry : rooms) {
    ++index;
    const FieldLayout& field = entry.field.layout();
    if (field.storage != KindTraits::varying) DSERRO(-83, "DSRECV", {field.number});
    if (field.table != table.number) DSERRO(-84, "DSRECV", {field.number, table.number});
    if (entry.room < 0) DSERRO(-85, "DSRECV", {index, entry.room, field.number});
  }
  const int given = static_cast<int>(rooms.size());
  const int needed = currentDirectory->table(table.number).variableFields;
  if (given != needed) DSERRO(-86, "DSRECV", {given, needed});
  for (auto second = rooms.begin(); second != rooms.end(); ++second)
    for (auto first = rooms.begin(); first != second; ++first)
      if (first->field.layout().number == second->field.layout().number)
        DSERRO(-87, "DSRECV",
               {first->field.layout().number, static_cast<int>(first - rooms.begin()) + 1,
                static_cast<int>(second - rooms.begin()) + 1});
}

}  // namespace

Status DSRECN(int table, int& record) {
  const TableLayout& layout = tableLayout(table);
  if (layout.varying) DSERRO(-81, "DSRECN", {table});
  int created;
  if (allocate(layout, layout.recordWords, created) != Status::Ok) return Status::Failed;
  return finish(layout, created, record);
}

Status DSRECV(int table, std::initializer_list<FieldRoom> rooms, int& record) {
  const TableLayout& layout = tableLayout(table);
  if (!layout.varying) DSERRO(-82, "DSRECV", {table});
  checkRooms(layout, rooms);

  // Where the values of each field begin. They follow each other in the order given, doubles at an
  // even word.
  std::vector<int64_t> starts;
  int64_t end = (layout.fixedBytes + 3) / 4;
  int64_t length = layout.recordWords;  // what other programs would ask for
  for (const auto& [handle, room] : rooms) {
    const FieldLayout& field = handle.layout();
    if (field.valueClass == ValueClass::DoubleReals) end += end % 2;
    starts.push_back(end);
    end += wordsFor(field, room);
    const bool atLeastOne =
        field.valueClass == ValueClass::Reals || field.valueClass == ValueClass::DoubleReals;
    length += std::max<int64_t>(wordsFor(field, room), atLeastOne);
  }
  constexpr int64_t tooLong = 1 << 29;  // for any directory
  length = std::min(tooLong, std::max(length, end + blockTailWords));

  int created;
  if (allocate(layout, static_cast<int>(length), created) != Status::Ok) return Status::Failed;
  auto start = starts.begin();
  for (const auto& [handle, room] : rooms) {
    const FieldLayout& field = handle.layout();
    int32_t* place = currentDirectory->change(created) + field.offset;
    const int distance = static_cast<int>(*start++) - field.offset;
    if (field.valueClass == ValueClass::DoubleReals)
      describe<double>(place, room, distance / 2);
    else if (field.valueClass == ValueClass::Reals)
      describe<float>(place, room, distance);
    else
      describe<int32_t>(place, room, distance);
  }
  return finish(layout, created, record);
}

void DSRECD(int record) {
  const int table = DSRECT(record);
  DSIKYD(table, record);
  DSIRCD(table, record);
  DSIDLB(record);
}

bool DSRECX(int record, int table) {
  return currentDirectory && currentDirectory->isLive(record) &&
         (table <= 0 || currentDirectory->head(record).table == table);
}

int DSRECT(int record) { return headOf(access::reading(record)).table; }

int DSNREC(int table) {
  tableLayout(table);
  return currentDirectory->access(table).records;
}

int DSADAD(int table, Step step, int record) {
  if (record == noRecord) {
    tableLayout(table);
    const RecordAccess& access = currentDirectory->access(table);
    return step == Step::Next ? access.oldest : access.newest;
  }
  const BlockHead& head = headOf(access::reading(record));
  return step == Step::Next ? head.newer : head.older;
}

}  // namespace korvelt
