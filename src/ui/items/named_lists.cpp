#include "ui/items/named_lists.h"

#include <algorithm>

#include "base/text_list.h"
#include "ui/dialogs/activation.h"
#include "ui/dialogs/callback_exchange.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/items/conditions.h"
#include "ui/items/item_kinds.h"

namespace korvelt {
namespace {

class NamedList;

// An item that shows named lists.
struct User {
  Item* item;
  Strings idents;
};

struct Lists {
  std::vector<NamedList*> all;  // of every tree
  const Item* root = nullptr;
  std::vector<User> users;
  Strings flags;  // that items ask for in IfFlag
};
Lists lists;

class NamedList : public Item {
 public:
  NamedList() : Item(ItemType::DefineList) { lists.all.push_back(this); }
  ~NamedList() override { std::erase(lists.all, this); }

  void fill() {
    XSCLRB();
    offerConditions();
    (void)QuCbkFill(*this);
    applyConditionRequests();
    filled = true;
  }

  // After a failure the list keeps its values.
  void VecAiToItem() override {
    Strings given;
    const int status = QuAiGetVecAsText(key(), valueType, given);
    if (status != 0 && status != noValue) return reportValueError("ListVecAiToItem");
    if (valueType == ValueType::Name) CsSortNat(given);
    values = std::move(given);
    if (values.empty())
      QuAppFlagClear({key()});
    else
      QuAppFlagSet({key()});
    for (const User& user : lists.users)
      if (CsArrFind(key(), user.idents) >= 0) user.item->VecAiToItem();
  }

  Strings values;
  bool filled = false;
};

NamedList* find(std::string_view ident) {
  for (NamedList* list : lists.all)
    if (list->parent() == lists.root && list->key() == ident) return list;
  return nullptr;
}

}  // namespace

std::unique_ptr<Item> makeNamedList() { return std::make_unique<NamedList>(); }

void ListSetRoot(Item& root) {
  lists.root = &root;
  lists.users.clear();
  lists.flags.clear();
}

Item* ListFind(std::string_view ident) { return find(ident); }

const Strings& ListValues(std::string_view ident) {
  static const Strings none;
  const NamedList* list = find(ident);
  return list ? list->values : none;
}

Strings ListJoinValues(const Strings& idents) {
  Strings joined;
  bool namesOnly = true;
  for (const std::string& ident : idents) {
    const NamedList* list = find(ident);
    if (!list) continue;
    joined.insert(joined.end(), list->values.begin(), list->values.end());
    namesOnly = namesOnly && list->valueType == ValueType::Name;
  }
  if (namesOnly) CsSortNat(joined);
  return joined;
}

void ListAddUser(Item& item, const Strings& idents) {
  ListRemoveUser(item);
  lists.users.push_back({&item, idents});
}

void ListRemoveUser(const Item& item) {
  std::erase_if(lists.users, [&](const User& user) { return user.item == &item; });
}

void ListCollectFlag(const Strings& flags) {
  for (const std::string& flag : flags) CsLstAddU(lists.flags, flag, Case::Exact);
}

void ListFillNamed(const Strings& idents) {
  for (const std::string& ident : idents) {
    NamedList* list = find(ident);
    if (list && !list->filled) list->fill();
  }
}

void ListFillAll() { ListFillNamed(lists.flags); }

bool ListRefreshAfter(const Item& item) {
  // All requests first: filling the first list clears them.
  std::vector<NamedList*> wanted;
  for (NamedList* list : lists.all) {
    if (list->parent() != lists.root) continue;
    int request = 0;
    const bool requested = XSTEST(Inquiry::Int, list->key()) && XSGINT(list->key(), request) == 0;
    if ((requested && request == 1) || CsArrFind(list->key(), item.updateLists) >= 0)
      wanted.push_back(list);
  }
  for (NamedList* list : wanted) list->fill();
  return !wanted.empty();
}

}  // namespace korvelt
