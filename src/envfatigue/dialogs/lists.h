// The lists that dialogs of the sea and the SN curves offer.
#pragma once

#include <string_view>

namespace korvelt {

int EFCLST(std::string_view action);  // fills a named list, "SNCurve+Fil"

// Fills the list of one dialog, for descriptions whose dialogs name none: "Del+Spr+Nam+Fil". False
// when the action is another one.
bool fillDialogList(std::string_view action);

}  // namespace korvelt
