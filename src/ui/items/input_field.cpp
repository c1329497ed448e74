#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class InputField : public Item {
 public:
  explicit InputField(ValueType kind) : Item(ItemType::InputField) {
    valueType = kind;
    length = 80;
    width = 20;
  }
  std::unique_ptr<Item> copy() const override { return std::make_unique<InputField>(*this); }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override {
    if (attribute == Attribute::Bounds && valueType > ValueType::Double) return false;
    return Item::setAttribute(attribute, given);
  }
};

}  // namespace

std::unique_ptr<Item> makeInputField(ValueType type) { return std::make_unique<InputField>(type); }

}  // namespace korvelt
