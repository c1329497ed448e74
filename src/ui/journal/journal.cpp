#include "ui/journal/journal.h"

namespace korvelt {

bool QuJnlOpen(const std::string&, bool) { return true; }
void QuJnlReopen(const std::string&, bool) {}
void QuJnlFooter() {}
bool isOpenJournal(const std::string&) { return false; }

}  // namespace korvelt
