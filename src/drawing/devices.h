// The output devices of the drawing library and their plot files.
#pragma once

namespace korvelt {

// Makes a device current by its code (graphics/drivers/devices.h). -2 during a drawing.
[[nodiscard]] int PVSDEV(int device);

// Where the window of the screen lies: left and right (0 to 120), bottom and top (0 to 100) in per
// cent of the screen. Not 0 when they can't be used.
struct ScreenWindow {
  int left = 50, right = 120, bottom = 30, top = 100;
};
ScreenWindow PVOWWS();
[[nodiscard]] int setPVOWWS(const ScreenWindow& window);

}  // namespace korvelt
