#include "ui/help/help.h"

namespace korvelt {

void QuHelpLocate(const std::string&) {}
HelpFound QuHelpShow(const Texts&) { return HelpFound::No; }

}  // namespace korvelt
