#include "ui/items/list_item.h"

#include "ui/dialogs/dialog_values.h"
#include "ui/items/named_lists.h"

namespace korvelt {

ListItem::ListItem(const ListItem& other)
    : Item(other), offered_(other.offered_), filled_(other.filled_) {
  ListAddUser(*this, list);
}

ListItem::~ListItem() { ListRemoveUser(*this); }

bool ListItem::setAttribute(Attribute attribute, const AttributeValue& given) {
  if (!Item::setAttribute(attribute, given)) return false;
  if (attribute != Attribute::List) return true;
  ListAddUser(*this, list);
  std::optional<ValueType> common;
  for (const std::string& each : list)
    if (const Item* named = ListFind(each))
      common = !common || common == named->valueType ? named->valueType : ValueType::Text;
  if (common) valueType = *common;
  return true;
}

const Strings& ListItem::offered() {
  if (!filled_ && !list.empty()) {
    ListFillNamed(list);
    loadOffered();
  }
  filled_ = true;
  return offered_;
}

int ListItem::loadOffered() {
  if (!list.empty()) {
    offered_ = ListJoinValues(list);
    return 0;
  }
  offered_.clear();
  return QuAiGetVecAsText(key(), valueType, offered_);
}

}  // namespace korvelt
