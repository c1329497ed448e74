// The print devices as the tables see them.
#pragma once

#include <string>
#include <vector>

#include "base/listing/page_writer.h"
#include "base/listing/print_devices.h"

namespace korvelt {

struct ListingDevice {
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

const std::vector<ListingDevice>& devices();
std::string fileName(const ListingDevice& device);

// The selected device; nullptr when there is none.
ListingDevice* currentDevice();

// Makes the device's file, with its title page, or goes on in it. `pages` tells which.
[[nodiscard]] PrintStatus beginFile(ListingDevice& device, PageNumbers& pages);

// The lines that head every page of a listing.
const std::vector<std::string>& programHeading();

int dumpUnit();

}  // namespace korvelt
