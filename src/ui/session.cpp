#include "ui/session.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "base/end_process.h"
#include "base/hooks.h"
#include "base/keywords.h"
#include "base/options.h"
#include "base/process_link.h"
#include "platform/interrupt.h"
#include "platform/standard_streams.h"
#include "ui/description/description.h"
#include "ui/dialogs/activation.h"
#include "ui/dialogs/interrupt.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"
#include "ui/items/conditions.h"
#include "ui/journal/journal.h"
#include "ui/line/commands.h"
#include "ui/line/loop.h"
#include "ui/startup_info.h"

namespace korvelt {
namespace {

constexpr std::string_view parent = "Parent";

struct Session {
  Root* root = nullptr;  // never deleted: items are used until the process ends
  bool isChild = false;
  bool isStrict = false;
  std::function<bool()> closeApplication;
  int exitCode = 0;
  bool ended = false;
};
Session session;

// A parent program gives its address and its computer; without both there is none.
bool connectParent() {
  int address;
  std::string addressText;
  std::string node;
  if (UTOPTI("PARENT-NETADDR", address) != 0 || UTOPTT("PARENT-NETADDR", addressText) != 0 ||
      UTOPTT("PARENT-NODE", node) != 0)
    return false;
  HlvSet(parent);
  HlvSetInt("net-address", address);
  HlvSetText("parent-node", node);
  if (UtOptGiven("NETDBG")) HlvSetText("debug-file", addressText + ".dbg");
  HlvOpen();
  return true;
}

bool lineModeIsWanted() {
  std::string interface;
  return UtOptGiven("PARENT-NETADDR") ||
         (UTOPTT("INTERFACE", interface) == 0 && CsAbbrev(interface, "LINE") != Match::None);
}

void locateHelp(std::string_view program) {
  std::string path;
  if (UTOPTT("HELPFILE", path) == 0) QuHelpLocate(path);
  QuHelpLocate(std::string(program) + ".hlp");
  QuHelpLocate(session.root->application + ".hlp");
}

}  // namespace

void QuInit(std::string_view program, std::string_view description) {
  catchInterrupts();
  hooks().interrupted = XSSTOP;
  hooks().emergencyEnd = QuShutdown;

  QuCbkInstall();
  QuDebugRegister();
  UtReadArgFile(QuStartupInfo().module);
  session.isChild = connectParent();
  session.isStrict = lineModeIsWanted() || !inputIsTerminal();

  resetConditions();
  session.root = QuDescLoad(description).release();
  locateHelp(program);
  QuHelpMenu(topItem());
  QuTtyReset(topItem());
}

void QuStart() {
  if (!session.root) {
    QuMsgEmit(MessageKind::Error,
              "PROGRAMMING ERROR: QuInit has not been called before QuStart.\n");
    endProcess(1);
  }
  QuLineStart();
}

void AIRGCB(std::string_view name, Callback callback) { CbRegister(trimEnd(name), callback); }

Root& rootItem() { return *session.root; }
Item& topItem() { return *session.root->menuBar; }

void atExit(std::function<bool()> closeApplication) {
  session.closeApplication = std::move(closeApplication);
}

void QuExit(int code) {
  session.exitCode = std::max(session.exitCode, code);
  const auto close = std::exchange(session.closeApplication, nullptr);
  if (close && !close()) session.exitCode = 1;
  QuShutdown();
  endProcess(session.exitCode);
}

void QuExitProgram(int code) {
  session.exitCode = std::max(session.exitCode, code);
  if (session.root && session.root->exitItem)
    QuItemActivate(*std::exchange(session.root->exitItem, nullptr), From::Line);
  QuExit();
}

void QuShutdown() {
  if (std::exchange(session.ended, true)) return;
  QuJnlFooter();
  if (!session.isChild) return;
  HlvSet(parent);
  HlvSendEvent(-1, false);
  HlvClose();
  HlvDelete(parent);
}

bool isChildProcess() { return session.isChild; }
bool isStrict() { return session.isStrict; }

}  // namespace korvelt
