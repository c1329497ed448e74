#include "ui/items/item_queries.h"
#include "ui/line/words.h"

namespace korvelt {

Item* QuItemChildByLabel(Item& item, std::string_view text, bool transparentToo) {
  const std::string word = QuWordUpper(text);
  const bool inDialog = QuItemDialog(item) != nullptr;
  for (const auto& child : item.children()) {
    Item* candidate = child.get();
    if (!inDialog && (candidate->type == ItemType::PushButton ||
                      (candidate->type == ItemType::MenuButton && candidate->firstChild())))
      candidate = candidate->firstChild();
    if (!candidate || !QuItemSelectable(*candidate)) continue;
    if (candidate->type == ItemType::RadioButton && candidate->transparent && !transparentToo)
      continue;
    if (!candidate->name().empty() && QuWordUpper(candidate->name()) == word) return candidate;
  }
  return nullptr;
}

}  // namespace korvelt
