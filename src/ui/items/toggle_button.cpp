#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class ToggleButton : public Item {
 public:
  ToggleButton() : Item(ItemType::ToggleButton) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<ToggleButton>(*this); }
};

}  // namespace

std::unique_ptr<Item> makeToggleButton() { return std::make_unique<ToggleButton>(); }

}  // namespace korvelt
