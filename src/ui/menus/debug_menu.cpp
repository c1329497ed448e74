// The Debug menu of a description shows how callbacks are called and what values they find.
#include <algorithm>

#include "base/call_registry.h"
#include "base/text_list.h"
#include "ui/activation/activation.h"
#include "ui/activation/callback_exchange.h"
#include "ui/activation/run.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"
#include "ui/menus/help_menu.h"

namespace korvelt {
namespace {

// A choice in the dialog. The number of its text is the level that is set.
struct Switch {
  const char* ident;
  const char* name;
  std::string_view title;
  Strings texts;
  int (*level)();
  void (*set)(int level);
};

const Switch switches[] = {
    {"Header",
     "Header value",
     "Callback Header Debug option",
     {"Off", "Error", "All"},
     callbackTrace,
     traceCallbacks},
    {"XSPr", "XS print switch", "XS print switch", {"Off", "Error", "All"}, XSGPSW, XSSPSW},
    {"Buffer",
     "data buffer dump switch",
     "data buffer dump switch",
     {"Off", "From Quoran", "To Quoran", "All"},
     [] { return static_cast<int>(valueDump()); },
     [](int level) { QuDebugCbkMode(static_cast<ValueDump>(level)); }},
};

void offerSwitches() {
  for (const Switch& each : switches)
    XSPTXT(each.ident, each.texts[static_cast<std::size_t>(each.level())]);
}

void takeSwitches() {
  for (const Switch& each : switches) {
    std::string text;
    if (!XSGTXT(each.ident, text)) {
      QuMsgEmit(MessageKind::Error, "Cannot get " + std::string(each.name) + "\n");
      continue;
    }
    const int level = std::max(0, CsArrFindNc(text, each.texts));
    if (level == each.level()) continue;
    each.set(level);
    QuMsgEmit(MessageKind::Information,
              "Setting " + std::string(each.title) + " to: " + text + "\n");
  }
}

Answer changeSwitches(std::string_view action) {
  if (action == "Dbg+Cbk+Upd") {
    offerSwitches();
  } else if (action == "Dbg+Cbk+Acc") {
    takeSwitches();
  } else {
    QuMsgEmit(MessageKind::Error,
              "QuDebugCbkCbk called with illegal Action: " + std::string(action) + "\n");
    return Answer::Refused;
  }
  return Answer::Done;
}

// The menu is obsolete, so that only command files offer it, until it is made visible.
Answer changeVisibility(std::string_view action) {
  const bool show = action == "Dbg+Vis+Acc";
  if (!show && action != "Dbg+Hid+Acc") return Answer::Refused;
  for (const auto& menu : topItem().children()) {
    if (menu->type != ItemType::PullDown || !CsEqualNc(menu->name(), "Debug")) continue;
    menu->obsolete = !show;
    return Answer::Done;
  }
  return Answer::Refused;
}

}  // namespace

void QuDebugRegister() {
  CbRegister("QuDebugVisCbk", changeVisibility);
  CbRegister("QuDebugCbkCbk", changeSwitches);
}

}  // namespace korvelt
