#include "ui/windows/startup_window.h"

#include <algorithm>

#include "base/options.h"
#include "ui/activation/run.h"
#include "ui/items/item_queries.h"
#include "ui/journal/startup_info.h"
#include "ui/windows/actions.h"

namespace korvelt {
namespace {

bool isAnswered() { return UtOptGiven("PREFIX") || UtOptGiven("NAME") || UtOptGiven("STATUS"); }

Item& acceptingButton(Item& dialog) {
  Item* item = dialog.firstChild();
  while (!item->returnKey) item = QuItemNextInDialog(*item);
  return *item;
}

}  // namespace

StartupAnswer askForModel() {
  Item* const startup = rootItem().startup;
  if (!startup) return StartupAnswer::NoDialog;
  Item& dialog = *startup->firstChild();
  const StartupInfo program = QuStartupInfo();
  dialog.topLabel = program.module + "  " + program.version;
  if (isAnswered() && act(dialog) && act(acceptingButton(dialog))) return StartupAnswer::Completed;
  return runDialog(dialog) ? StartupAnswer::Completed : StartupAnswer::Abandoned;
}

}  // namespace korvelt
