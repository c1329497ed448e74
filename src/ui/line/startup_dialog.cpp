#include "ui/line/startup_dialog.h"

namespace korvelt {

Item& QuJnlDbsNew(Root& root, ItemType type) { return root.append(std::make_unique<Item>(type)); }

}  // namespace korvelt
