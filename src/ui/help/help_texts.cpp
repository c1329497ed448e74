#include "ui/help/help.h"

namespace korvelt {

void QuHelpSelecting(bool) {}

}  // namespace korvelt
