#include "ui/dialogs/list_shortcuts.h"

#include <map>
#include <utility>

namespace korvelt {
namespace {

std::map<std::string, ListShortcut, std::less<>> shortcuts;

}  // namespace

void fileListShortcut(std::string_view ident, ListShortcut shortcut) {
  shortcuts.insert_or_assign(std::string(ident), std::move(shortcut));
}

const ListShortcut* shortcutOf(std::string_view ident) {
  const auto filed = shortcuts.find(ident);
  return filed == shortcuts.end() ? nullptr : &filed->second;
}

}  // namespace korvelt
