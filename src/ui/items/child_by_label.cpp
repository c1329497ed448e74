#include "ui/items/item_queries.h"
#include "ui/line/words.h"

namespace korvelt {

Item* QuItemChildByLabel(Item& item, std::string_view text, bool transparentToo) {
  const std::string word = QuWordUpper(text);
  for (Item* child : offeredItems(item, transparentToo))
    if (QuWordUpper(child->name()) == word) return child;
  return nullptr;
}

}  // namespace korvelt
