#include "ui/journal/journal.h"

namespace korvelt {

void QuJnlReopen(const std::string&, bool) {}
void QuJnlFooter() {}

}  // namespace korvelt
