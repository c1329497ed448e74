#include "ui/activation/saving.h"

#include <utility>

#include "base/messages.h"
#include "database/model_file.h"
#include "ui/activation/run.h"
#include "ui/items/command_stack.h"

namespace korvelt {
namespace {

bool lossIsKnown = false;  // the person was told before the wish to leave

}  // namespace

void saveModel(bool moreIsComing) {
  constexpr double seconds = 10;
  if (!commandStack().isBetweenCommands()) return;
  if (savePoint(moreIsComing ? seconds : 0) == Status::Ok) {
    lossIsKnown = false;
  } else if (!lossIsKnown) {
    say(Level::WarningInBox,
        {"The latest changes could not be saved and are only kept in memory.",
         "Where the cause can be mended, such as a full disc, the next command saves them."});
  }
}

bool mayLeave() {
  if (!hasPerson()) return true;
  const bool isLeaving = !rootItem().exitItem;
  if (isLeaving || savePoint() == Status::Ok || std::exchange(lossIsKnown, true)) return true;
  say(Level::WarningInBox,
      {"The model cannot be saved. Whoever leaves now loses all that was done since",
       timeOfLastSave() + ". Mend the cause, such as a full disc, or leave once more."});
  return false;
}

}  // namespace korvelt
