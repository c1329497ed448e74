#include "ui/description/references.h"

#include <algorithm>
#include <iterator>
#include <set>

#include "ui/description/attribute_values.h"
#include "ui/description/source.h"
#include "ui/fields/item_factory.h"
#include "ui/items/item_queries.h"

namespace korvelt {
namespace {

bool isSeparator(const std::unique_ptr<Item>& item) { return item->type == ItemType::Separator; }

// A button that does nothing when it is pressed.
bool isDead(const Item& button) {
  return button.children().empty() && !button.jumpTarget && button.acceptCallback.empty();
}

// Takes an item out of the tree, and every pull-down menu that is left without an entry.
void removeWithEmptyMenus(Item& item) {
  Item& parent = *item.parent();
  if (Root* root = rootOf(item); root && root->exitItem == &item) root->exitItem = nullptr;
  parent.release(item);
  const auto& rest = parent.children();
  if (parent.type == ItemType::PullDown && std::all_of(rest.begin(), rest.end(), isSeparator))
    removeWithEmptyMenus(parent);
}

bool isMenuEntry(const Item& item) {
  return item.type == ItemType::MenuButton ||
         (item.type == ItemType::PushButton && !QuItemDialog(item));
}

}  // namespace

Item& dialogButton(Item& parent) {
  switch (parent.type) {
    case ItemType::MenuButton:
    case ItemType::OptionButton:
    case ItemType::PushButton:
    case ItemType::RadioButton:
      return parent;
    case ItemType::MenuBar:
      return QuMenuItemNew(parent, ItemType::MenuButton);
    default:
      return QuMenuItemNew(parent, ItemType::PushButton);
  }
}

void References::addCopy(ItemType type, const std::string& label, Item& parent, int line) {
  Item& owner = type == ItemType::DialogBox ? dialogButton(parent) : parent;
  Item& placeholder = owner.append(std::make_unique<Item>(ItemType::Separator));
  waiting_.push_back({true, type, label, &owner, &placeholder, line, {}});
}

void References::addJump(ItemType type, const std::string& label, Item& button, int line) {
  waiting_.push_back({false, type, label, &button, nullptr, line, {}});
}

void References::addAttribute(Attribute attribute, AttributeValue value) {
  constexpr std::size_t mostAttributes = 20;
  Reference& last = waiting_.back();
  if (last.attributes.size() == mostAttributes)
    throw DescriptionError{"Too many attributes on Ref: " + last.label + "\nOnly " +
                           std::to_string(mostAttributes) + " attributes allowed."};
  last.attributes.emplace_back(attribute, std::move(value));
}

Item& References::beginBlock(const std::string& label) {
  for (const Reference& each : waiting_)
    if (each.isCopy && each.label == label) return *each.owner;
  throw DescriptionError{"There is no RefCopy to: " + label};
}

std::vector<References::Reference> References::take(const std::string& label, bool copies) {
  const auto first = std::stable_partition(
      waiting_.begin(), waiting_.end(),
      [&](const Reference& each) { return each.isCopy != copies || each.label != label; });
  std::vector<Reference> taken(std::make_move_iterator(first),
                               std::make_move_iterator(waiting_.end()));
  waiting_.erase(first, waiting_.end());
  return taken;
}

void References::endBlock(const std::string& label, Item& built) {
  const std::vector<Reference> copies = take(label, true);
  const std::vector<Reference> jumps = take(label, false);
  for (const Reference& each : copies) {
    if (each.owner == &built || QuItemIsBelow(*each.owner, built))
      throw DescriptionError{"The block " + label + " has a RefCopy to itself"};
    if (each.type != built.type || !LegalMenuChild(each.owner->type, built.type))
      throw DescriptionError{"The RefCopy to " + label + " near line " + std::to_string(each.line) +
                             " has no place for a " + std::string(QuItemTypeName(built.type))};
  }

  for (std::size_t i = 1; i < copies.size(); ++i) {
    Item& copy = copyWithChildren(built, *copies[i].owner);
    if (built.type == ItemType::DialogBox && isMenuEntry(*copies[i].owner))
      QuItemCopyConditions(built, *copies[i].owner);
    place(copies[i], copy);
  }
  place(copies.front(), built);

  for (const Reference& jump : jumps) {
    if (built.type != ItemType::DialogBox)
      throw DescriptionError{"RefJump can only refer to a DialogBox"};
    jump.owner->jumpTarget = &built;
  }
}

void References::place(const Reference& reference, Item& item) {
  Item& owner = *reference.owner;
  std::unique_ptr<Item> taken = owner.release(item);
  const std::size_t index = reference.placeholder->index();
  owner.release(*reference.placeholder);
  owner.insert(index, std::move(taken));
  DialogRegister(reference.label, item);

  try {
    for (const auto& [attribute, value] : reference.attributes) QuAttrSet(item, attribute, value);
  } catch (const DescriptionError& error) {
    throw DescriptionError{error.text + "\nCannot set attribute from Ref: " + reference.label +
                           " at approx. line number " + std::to_string(reference.line)};
  }
}

// A block can itself hold references whose blocks come later: every copy of it has its own.
Item& References::copyWithChildren(const Item& item, Item& parent) {
  Item& copy = QuMenuItemCopy(item, parent);
  for (std::size_t i = 0, present = waiting_.size(); i < present; ++i) {
    Reference reference = waiting_[i];
    if (reference.isCopy ? reference.placeholder != &item : reference.owner != &item) continue;
    reference.owner = reference.isCopy ? &parent : &copy;
    reference.placeholder = reference.isCopy ? &copy : nullptr;
    waiting_.push_back(std::move(reference));
  }
  for (const auto& child : item.children()) copyWithChildren(*child, copy);
  return copy;
}

std::string References::removeUnresolved() {
  std::string lines;
  std::set<Item*> buttons;
  for (const Reference& each : waiting_) {
    lines += "There is no block: " + each.label + ", to which line " + std::to_string(each.line) +
             " refers.\n";
    if (each.isCopy) each.owner->release(*each.placeholder);
    if (each.owner->type == ItemType::MenuButton || each.owner->type == ItemType::PushButton)
      buttons.insert(each.owner);
  }
  waiting_.clear();
  for (Item* button : buttons)
    if (isDead(*button)) removeWithEmptyMenus(*button);
  return lines;
}

}  // namespace korvelt
