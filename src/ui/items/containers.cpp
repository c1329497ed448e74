#include "ui/items/containers.h"

#include "ui/items/item_kinds.h"

namespace korvelt {

std::unique_ptr<Item> makeContainer(ItemType type) { return std::make_unique<Item>(type); }

}  // namespace korvelt
