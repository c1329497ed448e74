#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class MListBox : public Item {
 public:
  MListBox() : Item(ItemType::MListBox) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<MListBox>(*this); }
};

}  // namespace

std::unique_ptr<Item> makeMListBox() { return std::make_unique<MListBox>(); }

}  // namespace korvelt
