#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class ListBox : public Item {
 public:
  ListBox() : Item(ItemType::ListBox) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<ListBox>(*this); }
};

}  // namespace

std::unique_ptr<Item> makeListBox() { return std::make_unique<ListBox>(); }

}  // namespace korvelt
