#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class NamedList : public Item {
 public:
  NamedList() : Item(ItemType::DefineList) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<NamedList>(*this); }
};

}  // namespace

std::unique_ptr<Item> makeNamedList() { return std::make_unique<NamedList>(); }

}  // namespace korvelt
