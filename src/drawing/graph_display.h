// The graph display that all graphs of the program share, and the memory of the last display, which
// PLOT and changes of the view repeat. A display callback needs no more than this:
//
//   const Status status = drawGraph([&] {
//     int curve;
//     if (!PVCUR2(times, stresses, "Stress", CurveType::Points, curve)) ...
//     return PVDGRA();
//   });
//   rememberDisplay("STRDIX", call.action, status == Status::Ok);
#pragma once

#include <functional>
#include <string_view>

#include "base/function_ref.h"
#include "base/status.h"

namespace korvelt {

// Draws a new graph on the current device: `contents` sets its curves and options and calls PVDGRA.
// The titles from line 5 on are blank at first.
Status drawGraph(FunctionRef<Status()> contents);

// The same with `contents` that owns all that it draws. It is kept, so that the display can be
// repeated as it was, whatever has been run or deleted since. Most displays use showGraph
// (shown_graph.h).
Status showPicture(std::function<Status()> contents);

// The same for pictures that take more than one graph, or another one as the settings say: `draw`
// does everything from PVGSET to PVEDRW.
Status showDrawing(std::function<Status()> draw);

// Whether the last display was drawn so, since the model was opened; and draws it again.
bool hasLastPicture();
Status showLastPicture();

// Remembers who has drawn a display, and the action text that asked for it, and lets the person
// plot it. After a failure the display before it stays the one to plot; one that was only repeated
// changes nothing.
void rememberDisplay(std::string_view callback, std::string_view action, bool succeeded);

// Whether the display to plot is such an earlier one.
bool hasRefusedDisplay();

}  // namespace korvelt
