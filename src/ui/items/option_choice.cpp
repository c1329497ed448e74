#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

// A RadioBox or an OptionMenu: one of its children is chosen.
class OptionChoice : public Item {
 public:
  using Item::Item;
  std::unique_ptr<Item> copy() const override { return std::make_unique<OptionChoice>(*this); }
};

}  // namespace

std::unique_ptr<Item> makeRadioBox() { return std::make_unique<OptionChoice>(ItemType::RadioBox); }

std::unique_ptr<Item> makeOptionMenu() {
  return std::make_unique<OptionChoice>(ItemType::OptionMenu);
}

}  // namespace korvelt
