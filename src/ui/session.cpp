#include "ui/session.h"

#include "base/end_process.h"
#include "base/environment.h"
#include "base/hooks.h"
#include "base/interrupt.h"
#include "base/keywords.h"
#include "base/options.h"
#include "base/process_link.h"
#include "platform/interrupt.h"
#include "platform/standard_streams.h"
#include "ui/activation/activation.h"
#include "ui/description/description.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"
#include "ui/items/conditions.h"
#include "ui/journal/journal.h"
#include "ui/journal/startup_info.h"
#include "ui/line/commands.h"
#include "ui/line/loop.h"
#include "ui/menus/help_menu.h"
#include "ui/windows/windows.h"

namespace korvelt {
namespace {

std::string earlyProblems;

// A parent program gives its address and its computer; without both there is none.
bool connectParent() {
  int address;
  std::string addressText;
  std::string node;
  if (!UTOPTI("PARENT-NETADDR", address) || !UTOPTT("PARENT-NETADDR", addressText) ||
      !UTOPTT("PARENT-NODE", node))
    return false;
  HlvSet(parentLink);
  HlvSetInt("net-address", address);
  HlvSetText("parent-node", node);
  if (UtOptGiven("NETDBG")) HlvSetText("debug-file", addressText + ".dbg");
  HlvOpen();
  return true;
}

bool lineModeIsWanted() {
  std::string interface;
  return UtOptGiven("PARENT-NETADDR") ||
         (UTOPTT("INTERFACE", interface) && CsAbbrev(interface, "LINE") != Match::None);
}

// Nobody needs to say it: commands from a pipe or file, and a run that ends by itself, have no use
// for windows.
bool windowsAreWanted() {
  if (lineModeIsWanted()) return false;
  if (UtOptGiven("INTERFACE")) return true;
  std::string end;
  const bool endsByItself = UTOPTT("FORCED-EXIT", end) && CsEqualNc(end, "ON");
  return !endsByItself && !inputIsFed();
}

// Without a screen the run goes on in line mode. Who expects windows is told why.
bool startWindows(std::string_view program) {
  std::string whyNot;
  if (!windowsAreWanted()) return false;
  if (openWindows(program, whyNot)) return true;
  if (UtOptGiven("INTERFACE") || !UTGENV("DISPLAY").empty())
    QuMsgEmit(MessageKind::Error, "There are no windows: " + whyNot + ".\n");
  return false;
}

[[noreturn]] void endWithoutMenus(std::string_view program) {
  if (windowsAreWanted()) showWithoutWindows(program, earlyProblems);
  endProcess(1);
}

void readArgumentFile() {
  std::string path;
  const bool isGiven = UTOPTT("ARGFILE", path);
  if (isGiven && UtReadArgFile(QuStartupInfo().module) != 0) noteRefusedCommand();
}

void locateHelp(std::string_view program) {
  std::string path;
  if (UTOPTT("HELPFILE", path)) {
    QuHelpLocate(path);
    if (!hasHelpFile()) {
      QuMsgEmit(MessageKind::Warning, "Help file :  " + path + " not found\n");
      noteRefusedCommand();
    }
  }
  QuHelpLocate(std::string(program) + ".hlp");
  QuHelpLocate(rootItem().application + ".hlp");
}

}  // namespace

EarlyProblems::EarlyProblems() : showMessage_(hooks().showMessage) {
  hooks().showMessage = [this](MessageKind kind, bool box, std::string_view text) {
    if (kind == MessageKind::Warning || kind == MessageKind::Error) earlyProblems += text;
    showMessage_(kind, box, text);
  };
}

EarlyProblems::~EarlyProblems() {
  if (!isInWindows())
    hooks().showMessage = showMessage_;
  else if (!earlyProblems.empty())
    hooks().showMessage(MessageKind::Warning, true, earlyProblems);
}

void QuInit(std::string_view program, std::string_view description) {
  catchInterrupts();
  hooks().emergencyEnd = QuShutdown;

  QuCbkInstall();
  QuDebugRegister();
  readArgumentFile();
  const bool hasParent = connectParent();
  const bool isPerson = !hasParent && inputIsTerminal();
  setCommandSource({.isParentProgram = hasParent,
                    .isPerson = isPerson,
                    .isStrict = lineModeIsWanted() || !isPerson});

  resetConditions();
  std::unique_ptr<Root> root = QuDescLoad(description);
  if (!root) endWithoutMenus(program);
  setRootItem(std::move(root));
  locateHelp(program);
  QuHelpMenu(topItem());
  QuTtyReset(topItem());
  if (!hasParent && startWindows(program))
    setCommandSource({.isPerson = true, .isInWindows = true});
}

void QuStart() {
  if (!hasRootItem()) {
    QuMsgEmit(MessageKind::Error,
              "PROGRAMMING ERROR: QuInit has not been called before QuStart.\n");
    endProcess(1);
  }
  if (isInWindows()) runWindows();
  QuLineStart();
}

void AIRGCB(std::string_view name, Callback callback) { CbRegister(trimEnd(name), callback); }

}  // namespace korvelt
