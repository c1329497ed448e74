// The neutral graphics command file: pictures as the commands of which they are made, for programs
// that draw them on devices of their own.
#pragma once

#include <memory>

#include "graphics/drivers/driver.h"

namespace korvelt {

std::unique_ptr<Driver> openNeutralFile(const DeviceSetup& setup);

}  // namespace korvelt
