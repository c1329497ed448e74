// The lists that dialogs of the sea and the SN curves offer.
#pragma once

#include <string_view>

#include "base/call_registry.h"

namespace korvelt {

Answer EFCLST(std::string_view action);  // fills a named list, "SNCurve+Fil"

// Lets wave directions be typed with whole turns more or less: 225 for -135.
void fileDirectionShortcut();

// Fills the list of one dialog, for descriptions whose dialogs name none: "Del+Spr+Nam+Fil". False
// when the action is another one.
bool fillDialogList(std::string_view action);

}  // namespace korvelt
