// Plotter files: HP-GL/2 for laser printers and modern plotters, and HP-GL for the HP 7550 pen
// plotter.
#pragma once

#include <memory>

#include "graphics/drivers/driver.h"

namespace korvelt {

std::unique_ptr<Driver> openHpgl2(const DeviceSetup& setup);
std::unique_ptr<Driver> openPenPlotter(const DeviceSetup& setup);

}  // namespace korvelt
