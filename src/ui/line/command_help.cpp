#include "ui/line/command_help.h"

#include <utility>

#include "base/keywords.h"
#include "ui/activation/activation.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"
#include "ui/items/command_input.h"
#include "ui/items/offered_items.h"
#include "ui/tokens/words.h"

namespace korvelt {
namespace {

void listChoices(Item& item, std::string_view text) {
  if (!choosesChild(item)) {
    item.listInput(text);
    return;
  }
  const Strings words = QuItemMatch(item, text);
  const std::vector<Item*> alternatives = transparentAlternatives(item);
  bool isFirst = words.empty() && !alternatives.empty();
  if (!isFirst) QuWordListShow(words, text);
  for (Item* alternative : alternatives) {
    if (!std::exchange(isFirst, false)) QuHelpLine("  or");
    listChoices(*valueOfAlternative(*alternative), text);
  }
}

// Sections of the help file and the help callback, then what the item itself can tell.
void explain(Item& item, std::string_view text) {
  if (!QuCbkHelp(item, From::Line)) return;
  if (!choosesChild(item)) {
    item.showHelp(text);
    QuMsgEmit(MessageKind::Information);
    return;
  }
  const Strings words = QuItemMatch(item, {});
  if (!words.empty()) {
    if (!item.name().empty()) QuHelpHeader(item.name());
    QuMsgColumns(words);
    QuMsgEmit(MessageKind::Information, "\n");
  }
  for (Item* alternative : transparentAlternatives(item))
    explain(*valueOfAlternative(*alternative), text);
}

}  // namespace

void showChoices(Item& item, std::string_view text) {
  listChoices(item, text);
  if (!item.loop.empty()) {
    QuHelpLine("  or");
    QuHelpLine("END");
  }
  QuMsgEmit(MessageKind::Information, "\n");
}

void showItemHelp(Item& item, std::string_view text) {
  if (text.empty() || !choosesChild(item)) {
    explain(item, text);
    return;
  }
  bool found = false;
  for (Item* each : offeredItems(item)) {
    if (!CsMatch(QuWordUpper(each->name()), text)) continue;
    explain(*each, {});
    found = true;
  }
  if (!found) {
    QuWordListShow({}, text);
    QuMsgEmit(MessageKind::Information);
  }
}

}  // namespace korvelt
