#include "ui/journal/dialog_journal.h"

namespace korvelt {

void QuJnlLogAction(Item&) {}

}  // namespace korvelt
