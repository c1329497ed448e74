// PostScript files, encapsulated in the sense of EPSF 1.2: pictures for reports and for printers.
#pragma once

#include <memory>

#include "graphics/drivers/driver.h"

namespace korvelt {

std::unique_ptr<Driver> openPostScript(const DeviceSetup& setup);

}  // namespace korvelt
