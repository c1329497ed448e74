// Computer Graphics Metafiles in the binary encoding (ISO 8632-3), for other drawing programs.
#pragma once

#include <memory>

#include "graphics/drivers/driver.h"

namespace korvelt {

std::unique_ptr<Driver> openCgm(const DeviceSetup& setup);

}  // namespace korvelt
