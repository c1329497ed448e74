// Workstations: the devices that are open, at most four, each device once. All output goes to the
// selected one.
#pragma once

#include <optional>

#include "graphics/drivers/driver.h"

namespace korvelt {

// Opens and selects a device. 0, or -1 with a message when it can't be opened or is open already.
[[nodiscard]] int GXOPEN(int device, const DeviceSetup& setup);

// Selects an open device; nothing happens for another one.
void GXSLWS(int device);

// Ends the device's output. Not 0 when something was not written.
[[nodiscard]] int GXCLOS(int device);

// Brings out all that was drawn. Not 0 when something was not written.
[[nodiscard]] int flushDevice(int device);

// Gives the device a clean page. What is selected stays so.
void GXCLRW(int device);

// The surface of the selected device.
Sheet GXQWSC();

// Waits until the user points at a place. Nothing: cancelled, or the device has no pointer.
std::optional<PagePoint> GXRLOC(const std::optional<RubberBand>& band = {});

}  // namespace korvelt
