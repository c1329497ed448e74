#include "app/dialogs/owner_lists.h"

#include <algorithm>

#include "app/tables/owner_lists.h"
#include "ui/dialogs/list_shortcuts.h"

namespace korvelt {

Status fillOwnerList(DialogCall& call) {
  const auto list =
      std::ranges::find_if(ownerLists, [&](std::string_view each) { return call.has(each); });
  if (list == std::end(ownerLists)) return call.unknownAction();
  return fillIn(*list, FAPLST(*list));
}

void fileOwnerLists(std::string_view beginning) {
  for (const std::string_view list : ownerLists) {
    if (!list.starts_with(beginning)) continue;
    fileListShortcut(list, {.any = [list] { return hasOwners(list); },
                            .find = [list](std::string_view name) -> std::optional<std::string> {
                              std::string found = ownerInList(list, name);
                              if (found.empty()) return {};
                              return found;
                            }});
    fileListTables(list, {std::string(beginning), "RESULT", "CGC"});
  }
}

}  // namespace korvelt
