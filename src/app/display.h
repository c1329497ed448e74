// The graphics of a run: they start with the model and end with the program. The last display can
// be repeated, on the screen after a change of the view, or on a plot device;
// drawing/graph_display.h remembers it.
#pragma once

#include <string_view>

#include "app/modules.h"
#include "base/call_registry.h"
#include "base/status.h"

namespace korvelt {

void fileGraphicsCallbacks();
Status startGraphics(ModelStatus status);

// The callback of the commands PLOT ("Plo+Acc") and, filed as DISPLAY_REFRESH too, of everything
// that changes the view ("...Refresh").
Answer KRVPLX(std::string_view action);

}  // namespace korvelt
