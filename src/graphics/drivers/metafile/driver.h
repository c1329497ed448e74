// Computer Graphics Metafiles (ISO 8632) for other drawing programs, in the three encodings of the
// standard.
#pragma once

#include <memory>

#include "graphics/drivers/driver.h"

namespace korvelt {

std::unique_ptr<Driver> openBinaryMetafile(const DeviceSetup& setup);
std::unique_ptr<Driver> openCharacterMetafile(const DeviceSetup& setup);
std::unique_ptr<Driver> openClearTextMetafile(const DeviceSetup& setup);

}  // namespace korvelt
