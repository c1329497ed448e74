// Workstations: the devices that are open, at most four, each device once. All output goes to the
// selected one.
#pragma once

#include <optional>

#include "base/status.h"
#include "graphics/drivers/recorded_page.h"

namespace korvelt {

// Opens and selects a device. Fails after a message, also when it is open already.
Status GXOPEN(int device, const DeviceSetup& setup);

// Selects an open device; nothing happens for another one.
void GXSLWS(int device);

// Ends the device's output. False when something was not written.
[[nodiscard]] bool GXCLOS(int device);

// Shows a page on the selected device, in place of what it had.
void GXCLRW(const RecordedPage& page);

// Sends all output elsewhere, such as to a page that is recorded. Returns where it went before.
Driver* redirectOutput(Driver* to);

// The surface of the selected device.
Sheet GXQWSC();

// Waits until the user points at a place. Nothing: cancelled, or the device has no pointer.
std::optional<PagePoint> GXRLOC(const std::optional<RubberBand>& band = {});

}  // namespace korvelt
