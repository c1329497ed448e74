// The output devices of the drawing library and their plot files.
#pragma once

#include "base/status.h"

namespace korvelt {

// Makes a device current by its code (graphics/drivers/devices.h). Where nothing can be printed,
// the plot file takes the printer's place. Fails during a drawing.
Status PVSDEV(int device);

// Where the window of the screen lies: left and right (0 to 120), bottom and top (0 to 100) in per
// cent of the screen. False when they can't be used.
struct ScreenWindow {
  int left = 50, right = 120, bottom = 30, top = 100;
};
ScreenWindow PVOWWS();
[[nodiscard]] bool setPVOWWS(const ScreenWindow& window);

}  // namespace korvelt
