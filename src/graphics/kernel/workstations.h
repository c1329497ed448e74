// Workstations: the devices that are open, at most four, each device once. All output goes to the
// selected one.
#pragma once

#include <optional>

#include "base/status.h"
#include "graphics/drivers/driver.h"

namespace korvelt {

// Opens and selects a device. Fails after a message, also when it is open already.
Status GXOPEN(int device, const DeviceSetup& setup);

// Selects an open device; nothing happens for another one.
void GXSLWS(int device);

// Ends the device's output. False when something was not written.
[[nodiscard]] bool GXCLOS(int device);

// Takes the driver of an open device away, which closes the device, and opens it with that driver
// again: so a file goes on that was closed. Its stream must stay where it is.
std::unique_ptr<Driver> takeDriver(int device);
void bringDriver(int device, std::unique_ptr<Driver> driver);

// Writes the end of the device's file. False when something was not written.
[[nodiscard]] bool endFile(int device);

// Brings out all that was drawn. False when something was not written.
[[nodiscard]] bool flushDevice(int device);

// Gives the device a clean page. What is selected stays so.
void GXCLRW(int device);

// The surface of the selected device.
Sheet GXQWSC();

// Waits until the user points at a place. Nothing: cancelled, or the device has no pointer.
std::optional<PagePoint> GXRLOC(const std::optional<RubberBand>& band = {});

}  // namespace korvelt
