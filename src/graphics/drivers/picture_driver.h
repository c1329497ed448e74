// The screen: what is drawn becomes a Picture, which the canvas shows when a part is complete.
#pragma once

#include <memory>

#include "graphics/drivers/driver.h"

namespace korvelt {

std::unique_ptr<Driver> openScreen(const DeviceSetup& setup);

}  // namespace korvelt
