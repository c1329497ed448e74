#include "ui/journal/dialog_journal.h"

namespace korvelt {

void QuJnlLogAction(Item&) {}
void QuJnlLogLabel(std::string_view, const Item&) {}

}  // namespace korvelt
