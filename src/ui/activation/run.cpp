#include "ui/activation/run.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/end_process.h"
#include "base/held_messages.h"
#include "base/process_link.h"
#include "platform/interrupt.h"
#include "ui/activation/activation.h"
#include "ui/dialogs/message_output.h"
#include "ui/journal/journal.h"

namespace korvelt {
namespace {

struct Run {
  Root* root = nullptr;
  CommandSource source;
  bool isFileRead = false;
  int refusedCommands = 0;
  std::function<bool()> closeApplication;
  int exitCode = 0;
  bool ended = false;
};
Run run;

// A person has read what was refused, and a parent program was told after each command.
bool refusalsAreKnown() {
  if (!isChildProcess()) return hasPerson();
  HlvSet(parentLink);
  return HlvIsOpen();
}

}  // namespace

void setCommandSource(const CommandSource& source) { run.source = source; }

void setRootItem(std::unique_ptr<Root> root) {
  // Never deleted: items are used until the process ends.
  static auto& trees = *new std::vector<std::unique_ptr<Root>>;
  run.root = trees.emplace_back(std::move(root)).get();
}

bool hasRootItem() { return run.root != nullptr; }
Root& rootItem() { return *run.root; }
Item& topItem() { return *run.root->menuBar; }

bool isChildProcess() { return run.source.isParentProgram; }
bool isInWindows() { return run.source.isInWindows; }
bool isStrict() { return run.source.isStrict; }
bool hasPerson() { return run.source.isPerson; }
bool stopsForGood() { return !hasPerson() && !isChildProcess(); }

bool isCorrectable() { return hasPerson() && !run.isFileRead; }
void setCommandFileIsRead(bool isRead) { run.isFileRead = isRead; }

void noteRefusedCommand() { ++run.refusedCommands; }
int refusedCommands() { return run.refusedCommands; }

void atExit(std::function<bool()> closeApplication) {
  run.closeApplication = std::move(closeApplication);
}

void QuExit(int code) {
  run.exitCode = std::max(run.exitCode, code);
  if (run.refusedCommands > 0 && !refusalsAreKnown()) run.exitCode = 1;
  if (endRequested()) {
    QuMsgEmit(MessageKind::Error, "\nThe program was asked to end from outside.\n");
    run.exitCode = 1;
  }
  const auto close = std::exchange(run.closeApplication, nullptr);
  if (close && !close()) run.exitCode = 1;
  QuShutdown();
  endProcess(isJournalComplete() ? run.exitCode : 1);
}

void QuExitProgram(int code) {
  run.exitCode = std::max(run.exitCode, code);
  if (run.root && run.root->exitItem)
    QuItemActivate(*std::exchange(run.root->exitItem, nullptr), From::Line);
  QuExit();
}

void QuShutdown() {
  showHeldMessages();
  if (std::exchange(run.ended, true)) return;
  QuJnlFooter();
  if (!isChildProcess()) return;
  HlvSet(parentLink);
  HlvSendEvent(-1, false);
  HlvClose();
  HlvDelete(parentLink);
}

}  // namespace korvelt
