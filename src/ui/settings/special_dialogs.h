// The dialogs of the Set menu that do more than show and store settings.
#pragma once

#include "base/status.h"

namespace korvelt {

// Line Options: types of lines and markers, one line at a time.
Status showLineOptions();
Status storeLineOptions();

// Print: what is printed from now on goes to the chosen device and file.
Status showPrintOptions();
Status storePrintOptions();

}  // namespace korvelt
