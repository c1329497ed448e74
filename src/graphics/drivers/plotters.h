// Plotter files: HP-GL/2 for laser printers and modern plotters, and HP-GL for pen plotters: the HP
// 7550, and older ones that only old models name.
#pragma once

#include <memory>

#include "graphics/drivers/driver.h"

namespace korvelt {

std::unique_ptr<Driver> openHpgl2(const DeviceSetup& setup);
std::unique_ptr<Driver> openPenPlotter(const DeviceSetup& setup);

std::unique_ptr<Driver> openHp7440(const DeviceSetup& setup);
std::unique_ptr<Driver> openHp7470(const DeviceSetup& setup);
std::unique_ptr<Driver> openHp7475(const DeviceSetup& setup);
std::unique_ptr<Driver> openHp7580(const DeviceSetup& setup);

}  // namespace korvelt
