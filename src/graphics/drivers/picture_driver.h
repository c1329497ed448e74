// The screen and the person's printer. What is drawn becomes a Picture: the canvas shows it when a
// part is complete, the printer prints each page when it is.
#pragma once

#include <memory>

#include "graphics/drivers/driver.h"

namespace korvelt {

std::unique_ptr<Driver> openScreen(const DeviceSetup& setup);
std::unique_ptr<Driver> openPrinter(const DeviceSetup& setup);

}  // namespace korvelt
