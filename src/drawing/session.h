// The drawing library: pictures on the screen, in plot files and on a printer. A picture is drawn
// in this order, which every routine checks:
//
//   PVGSET    the settings of the model
//   PVBDRW    begins a drawing on the current device
//   PVBDIS    begins a named display (displays.h); then graphs (graph.h) or models (model_view.h)
//   PVEDIS    ends it; more displays may follow
//   PVEDRW    ends the drawing
#pragma once

#include <string_view>

#include "base/banners.h"
#include "base/status.h"

namespace korvelt {

inline constexpr Banner drawingBanner{"PLOVEN", "", "2.3-10", "", "", " 6-OCT-2010"};
inline constexpr Banner driverBanner{"VELMDRV", "VELM driver library", "1.3-02", "",
                                     "",        " 6-OCT-2010"};

// Starts the library, or starts it anew, when a model has been opened. The header line of every
// picture shows what `header` names: PROG, VERS, DATE, TIME.
void PVINIT(std::string_view program, std::string_view version, std::string_view header);

// Takes over the drawing settings of the model. Fails when one can't be used; a message names it.
Status PVGSET();

// Begins a drawing on the current device.
Status PVBDRW();

// Ends the drawing with its frame and header line. Fails when the printer or the disc didn't take
// it. One that has failed already is forgotten: the screen and the plot file stay as they were.
Status PVEDRW(Status drawn = Status::Ok);

// Closes all devices and plot files.
void PVEXIT();

}  // namespace korvelt
