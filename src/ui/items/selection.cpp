#include "ui/items/selection.h"

#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class Selection : public Item {
 public:
  Selection() : Item(ItemType::Selection) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<Selection>(*this); }
};

}  // namespace

std::unique_ptr<Item> makeSelection() { return std::make_unique<Selection>(); }

int SelRunAction(Item&) { return 0; }
void SelSetAction(Item&) {}
bool SelFirstFlag(const Item&) { return true; }
bool selectionIsOpen(const Item&) { return false; }

}  // namespace korvelt
