#include "ui/windows/file_menu.h"

#include "base/call_registry.h"
#include "base/text.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/fields/item_factory.h"
#include "ui/windows/windows.h"

namespace korvelt {
namespace {

constexpr const char* callback = "FileMenuCbk";

Answer FileMenuCbk(std::string_view action) {
  if (action == "Fil+Pri+Set+Acc") desktop().choosePrinter();
  if (action == "Fil+Linemode+On+Acc") XSCLRS(noCommandLine);
  if (action == "Fil+Clipboard+On+Acc") XSCLRS(noClipboard);
  return Answer::Done;
}

Item& fileMenu(Item& menuBar) {
  for (const auto& child : menuBar.children())
    if (child->type == ItemType::PullDown && CsEqualNc(child->name(), "File")) return *child;
  Item& made = QuMenuItemNew(menuBar, ItemType::PullDown);
  made.label = {"File"};
  return menuBar.insert(0, menuBar.release(made));
}

Item& add(Item& menu, const char* label, const char* actionText) {
  Item& entry = QuMenuItemNew(menu, ItemType::MenuButton);
  entry.label = {label};
  entry.actionText = actionText;
  entry.acceptCallback = callback;
  entry.noLog = entry.graphics = true;
  return entry;
}

}  // namespace

void addFileMenu(Item& menuBar) {
  CbRegister(callback, FileMenuCbk);
  Item& menu = fileMenu(menuBar);
  QuMenuItemNew(menu, ItemType::Separator);
  add(menu, "Select Printer...", "Fil+Pri+Set");
  QuMenuItemNew(menu, ItemType::Separator).ifAppState = {noCommandLine, noClipboard};
  add(menu, "Enable Command Line Input", "Fil+Linemode+On").ifAppState = {noCommandLine};
  add(menu, "Show Clipboard Buttons", "Fil+Clipboard+On").ifAppState = {noClipboard};
}

}  // namespace korvelt
