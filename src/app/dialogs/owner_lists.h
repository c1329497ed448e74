#pragma once

#include <string_view>

#include "ui/dialogs/dialog_callback.h"

namespace korvelt {

// Fills the named list of fatigue points or inspections that the environment asks for.
Status fillOwnerList(DialogCall& call);

// Files the shortcuts of the lists whose Idents begin so.
void fileOwnerLists(std::string_view beginning);

}  // namespace korvelt
