// Stands in for the command processor until that is there; then this file goes.
#include "base/end_process.h"
#include "ui/items/conditions.h"
#include "ui/line/commands.h"
#include "ui/line/loop.h"
#include "ui/line/words.h"

namespace korvelt {

void QuTtyReset(Item&) {}
bool QuTtyActive(Item&) { return false; }
void QuLineStart() { endProcess(1); }
bool QuItemSelectable(Item& item) { return QuItemShown(item); }
Item* QuItemNextDefault(Item&) { return nullptr; }
Texts QuWordList(std::string_view, const Texts& names) { return names; }

}  // namespace korvelt
