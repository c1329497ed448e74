// The output devices of the drawing library and their plot files.
#pragma once

#include <array>
#include <string>
#include <string_view>

namespace korvelt {

// Makes a device current by its code (graphics/drivers/devices.h). -2 during a drawing.
[[nodiscard]] int PVSDEV(int device);
int PVQDEV();

// Closes the plot file that is open, if any. -4 when it is not complete.
[[nodiscard]] int closePlotFile();

// Where the window of the screen lies: left, right, bottom and top in per cent of the screen. Not 0
// when they can't be used.
struct ScreenWindow {
  int left = 50, right = 120, bottom = 30, top = 100;
};
ScreenWindow PVOWWS();
[[nodiscard]] int setPVOWWS(const ScreenWindow& window);

}  // namespace korvelt
