// How the dialogs that display something of a fatigue point or an inspection do it, and repeat it.
#pragma once

#include <string>
#include <string_view>

#include "app/dialogs/owner.h"
#include "base/function_ref.h"

namespace korvelt {

// What a callback has displayed last.
struct LastDisplay {
  OwnerRecord owner = {};
  std::string result = {};  // the choice of the item "Result", where the dialog has it
};

// Displays what the dialog asks for, or, for PLOT and after a change of the view, the last display
// again.
Status displayPoint(DialogCall& call, std::string_view callback, LastDisplay& last,
                    FunctionRef<Status(const Weld& weld, const std::string& result)> draw);

// Whether the action asks for a display, or for the last one again.
bool isDisplay(const DialogCall& call);

}  // namespace korvelt
