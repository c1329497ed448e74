#include "ui/fields/final_buttons.h"

#include <algorithm>

#include "base/text.h"
#include "ui/dialogs/message_output.h"
#include "ui/fields/item_factory.h"

namespace korvelt {
namespace {

struct StandardButton {
  std::string_view name;
  std::string_view label;
  std::string_view tip;
  bool accepts = false;  // takes over the accept callback, its Interrupt text, the lists to update
  bool updates = false;  // takes over the update callback, with an action text of its own
  bool helps = false;    // takes over the help callback and keys
  bool closes = false;
  bool onReturnKey = false;  // the first of these is what Return and a finished command press
};

constexpr StandardButton standardButtons[] = {
    {.name = "Apply",
     .label = " Apply ",
     .tip = "Accept input data and leave dialog open",
     .accepts = true,
     .onReturnKey = true},
    {.name = "Cancel",
     .label = " Cancel ",
     .tip = "Cancel input data and close dialog",
     .closes = true},
    {.name = "Close", .label = " Close ", .tip = "Close the dialog", .closes = true},
    {.name = "OK",
     .label = "  OK  ",
     .tip = "Accept input data and close dialog",
     .accepts = true,
     .closes = true,
     .onReturnKey = true},
    {.name = "Update",
     .label = " Update ",
     .tip = "Update the data in the dialog",
     .updates = true},
    {.name = "Reset",
     .label = " Reset ",
     .tip = "Reset data in the dialog to default values",
     .updates = true},
    {.name = "Help", .label = " Help ", .tip = "Provide a help message", .helps = true},
};

// Adds one button; false for a name that is none of the seven. One that is there already stays.
bool FinalBtnsAdd(Item& buttons, std::string_view name) {
  const auto row = std::find_if(std::begin(standardButtons), std::end(standardButtons),
                                [&](const auto& each) { return CsEqualNc(each.name, name); });
  if (row == std::end(standardButtons)) return false;

  bool hasReturnKey = false;
  for (const auto& child : buttons.children()) {
    if (child->name() == row->label) return true;
    hasReturnKey |= child->returnKey;
  }

  Item& button = QuMenuItemNew(buttons, ItemType::PushButton);
  QuItemCopyConditions(buttons, button);
  button.label = {std::string(row->label)};
  button.tip = row->tip;
  button.noLog = buttons.noLog;
  button.closes = row->closes;
  button.returnKey = row->onReturnKey && !hasReturnKey;
  if (row->accepts) {
    button.acceptCallback = buttons.acceptCallback;
    button.interrupt = buttons.interrupt;
    button.updateLists = buttons.updateLists;
    button.init = buttons.init;
  }
  if (row->updates) {
    button.updateCallback = buttons.updateCallback;
    button.actionText = "+" + std::string(row->name);
    button.init = true;
  }
  if (row->helps) {
    button.helpCallback = buttons.helpCallback;
    button.helpKey = buttons.helpKey;
  }
  return true;
}

}  // namespace

bool addFinalButtons(Item& buttons, const Strings& names) {
  bool known = true;
  for (const std::string& name : names) {
    if (FinalBtnsAdd(buttons, name)) continue;
    QuMsgAppend("Illegal Action label: " + name + "   in FinalBtns item\n");
    known = false;
  }
  if (!known) QuMsgEmit(MessageKind::Error);
  return known;
}

}  // namespace korvelt
