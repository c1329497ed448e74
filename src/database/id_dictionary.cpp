#include "database/id_dictionary.h"

#include <array>

#include "database/schema.h"
#include "database/searches.h"

namespace korvelt {

namespace {

constexpr int none = -1;

Status enter(const ShortName& entryName, int table, int field, int kind) {
  if (DSKEYC(dictionary.name, entryName.text()) != noRecord) return Status::Ok;
  int entry;
  if (DSRECN(dictionary, entry) != Status::Ok) return Status::Failed;
  put(entry, dictionary.name, entryName.text(), dictionary.numbers, std::array{table, field, kind});
  return Status::Ok;
}

}  // namespace

void DEIDDF() { dictionary.define(); }

Status DEIDRG() {
  const Schema& schema = currentSchema();
  for (const TableLayout& table : schema.tables)
    if (table.number != 0 && enter(table.name, table.number, none, 0) != Status::Ok)
      return Status::Failed;
  for (const FieldLayout& field : schema.fields) {
    if (field.number == 0) continue;
    const int kind = field.dynamic ? static_cast<int>(*field.dynamic) : none;
    if (enter(field.name, field.table, field.number, kind) != Status::Ok) return Status::Failed;
  }
  return Status::Ok;
}

bool DEIDFN() {
  return dictionary.exists() && dictionary.name.exists() && dictionary.numbers.exists();
}

}  // namespace korvelt
