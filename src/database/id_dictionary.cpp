#include "database/id_dictionary.h"

#include <array>

#include "database/schema.h"
#include "database/searches.h"

namespace korvelt {

namespace {

constexpr int none = -1;

int enter(const ShortName& entryName, int table, int field, int kind) {
  if (DSKEYC(dictionary.name, entryName.text()) != noRecord) return 0;
  int entry;
  if (DSRECN(dictionary, entry) != 0) return -1;
  put(entry, dictionary.name, entryName.text(), dictionary.numbers, std::array{table, field, kind});
  return 0;
}

}  // namespace

void DEIDDF() { dictionary.define(); }

int DEIDRG() {
  const Schema& schema = currentSchema();
  for (const TableLayout& table : schema.tables)
    if (table.number != 0 && enter(table.name, table.number, none, 0) != 0) return -1;
  for (const FieldLayout& field : schema.fields) {
    if (field.number == 0) continue;
    const int kind = field.dynamic ? static_cast<int>(*field.dynamic) : none;
    if (enter(field.name, field.table, field.number, kind) != 0) return -1;
  }
  return 0;
}

int DEIDFN() {
  return dictionary.exists() && dictionary.name.exists() && dictionary.numbers.exists() ? 0 : -1;
}

}  // namespace korvelt
