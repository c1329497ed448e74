#include "ui/items/root.h"

#include <algorithm>

#include "base/text_list.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/fields/final_buttons.h"
#include "ui/fields/item_kinds.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"

namespace korvelt {
namespace {

// A menu entry and the dialog that it opens apply together: what is said of the dialog also holds
// for the button above it.
class DialogBox : public Item {
 public:
  DialogBox() : Item(ItemType::DialogBox) { screenPosition = Position{100, 100}; }
  std::unique_ptr<Item> copy() const override { return std::make_unique<DialogBox>(*this); }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override {
    if (parent() && isShared(attribute)) parent()->Item::setAttribute(attribute, given);
    return Item::setAttribute(attribute, given);
  }

 private:
  bool isShared(Attribute attribute) const {
    switch (attribute) {
      case Attribute::IfAppState:
      case Attribute::IfFlag:
      case Attribute::IfState:
      case Attribute::Validate:
        return true;
      case Attribute::Graphics:
      case Attribute::Line:
      case Attribute::Obsolete:
        return !QuItemDialog(*parent());
      default:
        return false;
    }
  }
};

// Several statements of a description can fill one menu; their conditions add up.
class PullDown : public Item {
 public:
  PullDown() : Item(ItemType::PullDown) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<PullDown>(*this); }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override {
    if (attribute == Attribute::IfAppState) return add(attribute, ifAppState, given);
    if (attribute == Attribute::IfFlag) return add(attribute, ifFlag, given);
    if (attribute == Attribute::IfState) return add(attribute, ifState, given);
    return Item::setAttribute(attribute, given);
  }

 private:
  bool add(Attribute attribute, Strings all, const AttributeValue& given) {
    for (const std::string& name : std::get<Strings>(given)) CsLstAddU(all, name, Case::Exact);
    return Item::setAttribute(attribute, all);
  }
};

// A MenuBar or ToolBar.
class Bar : public Item {
 public:
  explicit Bar(ItemType kind) : Item(kind) { prompt = {"# "}; }
  std::unique_ptr<Item> copy() const override { return std::make_unique<Bar>(*this); }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override {
    if (!Item::setAttribute(attribute, given)) return false;
    if (attribute == Attribute::SetState) QuSetState(setState);
    return true;
  }
};

// A MenuButton or PushButton.
class Button : public Item {
 public:
  using Item::Item;
  std::unique_ptr<Item> copy() const override { return std::make_unique<Button>(*this); }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override {
    if (!Item::setAttribute(attribute, given)) return false;
    if (attribute == Attribute::Exit)
      if (Root* root = rootOf(*this)) root->exitItem = this;
    return true;
  }
};

// A text that the application may change.
class Label : public Item {
 public:
  Label() : Item(ItemType::Label) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<Label>(*this); }

  void ItemToAi() override {
    if (name().empty())
      XSUNDF(key());
    else
      XSPTXT(key(), name());
  }

  void AiToItem() override {
    std::string text;
    const ValueRead read = XSGTXT(key(), text);
    if (read && appDef)
      label = {text};
    else if (read.isMissing())
      label = {" "};
    else if (!read)
      reportValueError("LabelAiToItem");
  }
};

class FinalButtons : public Item {
 public:
  FinalButtons() : Item(ItemType::FinalButtons) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<FinalButtons>(*this); }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override {
    if (attribute == Attribute::Action) return addFinalButtons(*this, std::get<Strings>(given));
    return Item::setAttribute(attribute, given);
  }
};

}  // namespace

std::unique_ptr<Item> makeContainer(ItemType type) {
  switch (type) {
    case ItemType::DialogBox:
      return std::make_unique<DialogBox>();
    case ItemType::PullDown:
      return std::make_unique<PullDown>();
    case ItemType::MenuBar:
    case ItemType::ToolBar:
      return std::make_unique<Bar>(type);
    case ItemType::MenuButton:
    case ItemType::PushButton:
      return std::make_unique<Button>(type);
    case ItemType::Label:
      return std::make_unique<Label>();
    case ItemType::FinalButtons:
      return std::make_unique<FinalButtons>();
    default:
      return std::make_unique<Item>(type);
  }
}

}  // namespace korvelt
