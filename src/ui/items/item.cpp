#include "ui/items/item.h"

#include <algorithm>

#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/tokens/tokens.h"

namespace korvelt {
namespace {
const std::string noText;
}

Item::Item(const Item& other) : ItemAttributes(other), type(other.type) {
  choice = nullptr;
  jumpTarget = nullptr;
}

Item* Item::nextSibling() const {
  if (!parent_ || index_ + 1 >= parent_->children_.size()) return nullptr;
  return parent_->children_[index_ + 1].get();
}

Item& Item::append(std::unique_ptr<Item> child) {
  return insert(children_.size(), std::move(child));
}

Item& Item::insert(std::size_t place, std::unique_ptr<Item> child) {
  Item& item = *child;
  item.parent_ = this;
  children_.insert(children_.begin() + static_cast<std::ptrdiff_t>(place), std::move(child));
  for (std::size_t i = place; i < children_.size(); ++i) children_[i]->index_ = i;
  return item;
}

std::unique_ptr<Item> Item::release(Item& child) {
  const std::size_t place = child.index_;
  std::unique_ptr<Item> released = std::move(children_[place]);
  children_.erase(children_.begin() + static_cast<std::ptrdiff_t>(place));
  for (std::size_t i = place; i < children_.size(); ++i) children_[i]->index_ = i;
  released->parent_ = nullptr;
  return released;
}

const std::string& Item::name() const { return label.empty() ? noText : label.front(); }

const std::string& Item::key() const { return ident.empty() ? noText : ident.front(); }

const Strings& Item::offered() const {
  static const Strings none;
  return none;
}

void Item::ItemToAi() {
  if (!key().empty()) XSUNDF(key());
}

InputStep Item::refuse(std::string_view message) {
  addReason(message);
  return {this, InputResult::Refused};
}

void Item::reportValueError(std::string_view operation) {
  if (XSGPSW() > 0) QuMsgEmit(MessageKind::Warning, "Error from " + std::string(operation) + "\n");
}

InputStep Item::takeInput(Token&) { return {this, InputResult::Refused}; }

std::string Item::question() const { return prompt.empty() ? name() : prompt.front(); }

std::optional<std::string> Item::defaultInput() const {
  if (appDef || lastAsDef)
    if (auto current = value()) return current;
  if (defaultTexts.empty()) return std::nullopt;
  return defaultTexts.front();
}

}  // namespace korvelt
