#include "ui/dialogs/list_shortcuts.h"

#include <map>
#include <utility>

#include "database/directory.h"
#include "database/searches.h"
#include "database/tables.h"

namespace korvelt {
namespace {

std::map<std::string, ListShortcut, std::less<>> shortcuts;
std::map<std::string, std::vector<std::string>, std::less<>> tablesOfLists;

}  // namespace

void fileListShortcut(std::string_view ident, ListShortcut shortcut) {
  shortcuts.insert_or_assign(std::string(ident), std::move(shortcut));
}

const ListShortcut* shortcutOf(std::string_view ident) {
  const auto filed = shortcuts.find(ident);
  return filed == shortcuts.end() ? nullptr : &filed->second;
}

void fileListTables(std::string_view ident, std::vector<std::string> tables) {
  tablesOfLists.insert_or_assign(std::string(ident), std::move(tables));
}

std::vector<int> followedRecords(std::string_view ident) {
  std::vector<int> records;
  const auto filed = tablesOfLists.find(ident);
  if (filed == tablesOfLists.end() || !currentDirectory) return records;
  for (const std::string& name : filed->second) {
    const Table table(name);
    if (!table.exists()) continue;
    records.push_back(DSNREC(table));
    records.push_back(DSADAD(table, Step::Previous, noRecord));
    records.push_back(keyChanges(table));
  }
  return records;
}

}  // namespace korvelt
