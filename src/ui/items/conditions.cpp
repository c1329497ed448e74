#include "ui/items/conditions.h"

#include <algorithm>

#include "base/text_list.h"
#include "ui/items/item_queries.h"

namespace korvelt {
namespace {

struct Conditions {
  std::string state = "None";
  Strings applicationStates;
  Strings applicationFlags{"AlwaysActive"};
  bool obsoleteOffered = false;
};
Conditions now;

Strings neededFlags;

bool has(const Strings& set, std::string_view name) {
  return std::any_of(set.begin(), set.end(),
                     [&](const std::string& each) { return CsEqualNc(each, name); });
}

void add(Strings& set, const Strings& names) {
  for (const std::string& name : names)
    if (!has(set, name)) set.push_back(name);
}

void remove(Strings& set, const Strings& names) {
  std::erase_if(set, [&](const std::string& each) { return has(names, each); });
}

bool holdsAny(const Strings& set, const Strings& needed) {
  return needed.empty() || std::any_of(needed.begin(), needed.end(),
                                       [&](const std::string& name) { return has(set, name); });
}

}  // namespace

void QuSetState(std::string_view name) { now.state = name; }

void QuAppStateSet(const Strings& names) { add(now.applicationStates, names); }
void QuAppStateClear(const Strings& names) { remove(now.applicationStates, names); }
void QuAppFlagSet(const Strings& names) { add(now.applicationFlags, names); }
void QuAppFlagClear(const Strings& names) { remove(now.applicationFlags, names); }

const Strings& applicationStates() { return now.applicationStates; }
const Strings& applicationFlags() { return now.applicationFlags; }

bool QuStateHolds(const Item& item) {
  return item.ifState.empty() || now.state.empty() || CsEqualNc(now.state, "None") ||
         has(item.ifState, now.state);
}

bool QuAppStateHolds(const Item& item) { return holdsAny(now.applicationStates, item.ifAppState); }

bool QuAppFlagHolds(const Item& item) { return holdsAny(now.applicationFlags, item.ifFlag); }

void ListCollectFlag(const Strings& flags) {
  for (const std::string& flag : flags) CsLstAddU(neededFlags, flag, Case::Exact);
}
const Strings& collectedFlags() { return neededFlags; }
void forgetCollectedFlags() { neededFlags.clear(); }

void offerObsoleteItems(bool offer) { now.obsoleteOffered = offer; }

bool QuItemShown(const Item& item) {
  return (now.obsoleteOffered || !item.obsolete) && QuStateHolds(item) && QuAppStateHolds(item) &&
         QuAppFlagHolds(item) && (!item.validate || item.validationState == -1);
}

bool QuItemEnabled(const Item& item) {
  if (!QuStateHolds(item) || !QuAppStateHolds(item) || item.obsolete) return false;
  if (item.validate && item.validationState == 0) return false;
  const Item* parent = item.parent();
  // A field without a place of its own stands beside the button that it belongs to.
  if (parent && parent->type == ItemType::RadioButton && parent->transparent && !item.labelPosition)
    return true;
  if (parent && (parent->type == ItemType::OptionButton || parent->type == ItemType::RadioButton))
    return parent->parent() && parent->parent()->choice == parent;
  const bool isMenuEntry = item.type == ItemType::MenuButton || item.type == ItemType::PullDown ||
                           (item.type == ItemType::PushButton && !QuItemDialog(item));
  return !(isMenuEntry && item.line);
}

bool isOnChosenPath(const Item& item) {
  for (const Item* node = &item; !isDialog(*node) && node->parent(); node = node->parent()) {
    const Item& parent = *node->parent();
    if ((parent.type == ItemType::OptionMenu || parent.type == ItemType::RadioBox) &&
        parent.choice != node)
      return false;
  }
  return true;
}

bool QuItemEffective(const Item& item) {
  return QuItemDialog(item) && QuItemShown(item) && isOnChosenPath(item);
}

void resetConditions() { now = {}; }

}  // namespace korvelt
