// The output devices, by the codes that models store.
#pragma once

#include <memory>
#include <string_view>

#include "graphics/drivers/driver.h"

namespace korvelt {

enum DeviceCode {
  noDevice = 1,
  windowsPrinter = 6,
  penPlotter = 80,
  screenDevice = 72,
  postScript = 90,
  hpgl2 = 93,
  cgmCharacter = 235,
  cgmBinary = 335,
  cgmClearText = 435,
};

enum class Medium { Display, PlotFile, Printer };

struct Device {
  int code;
  std::string_view name;  // in the lists that people choose from; empty: not offered
  Medium medium;
  std::string_view extension;  // of its plot files
  std::unique_ptr<Driver> (*open)(const DeviceSetup&);
};

// The device of a code; nullptr when there is none.
const Device* findDevice(int code);

// Enters the devices into hooks().displays and hooks().hardcopies.
void VXDEVL();

}  // namespace korvelt
