// The dialogs of the Display menu that have a file of their own. They return 0, or 1 after a
// message.
#pragma once

#include "enginedesk/dialogs/dialog_parts.h"

namespace korvelt {

Status displayDistributions(DialogCall& call);  // and those of results and of fits
Status displayFunction(DialogCall& call);
Status displayStudy(DialogCall& call);  // importance factors and main results by steps

}  // namespace korvelt
