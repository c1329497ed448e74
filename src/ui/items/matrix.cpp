#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class Matrix : public Item {
 public:
  Matrix() : Item(ItemType::Matrix) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<Matrix>(*this); }
};

}  // namespace

std::unique_ptr<Item> makeMatrix() { return std::make_unique<Matrix>(); }

}  // namespace korvelt
