#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class TextEdit : public Item {
 public:
  TextEdit() : Item(ItemType::TextEdit) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<TextEdit>(*this); }
};

}  // namespace

std::unique_ptr<Item> makeTextEdit() { return std::make_unique<TextEdit>(); }

}  // namespace korvelt
