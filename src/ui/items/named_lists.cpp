#include "ui/items/named_lists.h"

#include "base/text_list.h"
#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class NamedList : public Item {
 public:
  NamedList() : Item(ItemType::DefineList) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<NamedList>(*this); }
};

struct NamedLists {
  Item* root = nullptr;
  Texts flags;  // what items ask for in IfFlag
};
NamedLists lists;

}  // namespace

void ListSetRoot(Item& root) { lists = {&root, {}}; }

Item* ListFind(std::string_view ident) {
  if (lists.root)
    for (const auto& child : lists.root->children())
      if (child->type == ItemType::DefineList && child->key() == ident) return child.get();
  return nullptr;
}

void ListCollectFlag(const Texts& flags) {
  for (const std::string& flag : flags) CsLstAddU(lists.flags, flag, Case::Exact);
}

std::unique_ptr<Item> makeNamedList() { return std::make_unique<NamedList>(); }

}  // namespace korvelt
