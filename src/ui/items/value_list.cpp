#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class PFListBox : public Item {
 public:
  PFListBox() : Item(ItemType::PFListBox) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<PFListBox>(*this); }
};

}  // namespace

std::unique_ptr<Item> makePFListBox() { return std::make_unique<PFListBox>(); }

}  // namespace korvelt
