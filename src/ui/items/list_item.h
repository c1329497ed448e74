// What the ListBox and the MListBox have in common: the values they offer. These come from the
// named lists that the List attribute names (named_lists.h), or else from the item's own fill
// callback, which leaves them under the item's Ident. Code: list_item.cpp
#pragma once

#include "ui/items/item.h"

namespace korvelt {

class ListItem : public Item {
 public:
  using Item::Item;
  ~ListItem() override;

  // List joins the item to its named lists and takes over their value type; values of different
  // types are texts.
  bool setAttribute(Attribute attribute, const AttributeValue& value) override;

  // The values on offer. Fills the named lists when that has not been done.
  const Strings& offered();

 protected:
  ListItem(const ListItem& other);

  // Reads the values anew after a fill; a status of dialog_values.h.
  int loadOffered();

  // The values on offer as they are, for use while lists are being filled.
  const Strings& loaded() const { return offered_; }

 private:
  Strings offered_;
  bool filled_ = false;
};

}  // namespace korvelt
