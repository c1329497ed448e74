// The print devices as the tables see them.
#pragma once

#include <string>
#include <vector>

#include "base/listing/print_devices.h"

namespace korvelt {

struct Device {
  std::string name;
  int unit;
  PrintDevice kind;
  int lines;
  int width;
  std::string prefix = "[]";
  std::string file = "TUVERO";
  std::string extension = ".LIS";
  bool open = false;  // the file is there and carries its title page

  bool isScreen() const { return kind == PrintDevice::Screen; }
};

const std::vector<Device>& devices();

// The selected device; nullptr when there is none.
Device* currentDevice();

// Makes the device's file, with its title page.
[[nodiscard]] int beginFile(Device& device);

// The lines that head every page of a listing.
const std::vector<std::string>& programHeading();

int dumpUnit();

}  // namespace korvelt
