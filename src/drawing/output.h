// Where drawings go: the current device and the plot file that is open. For the library itself.
#pragma once

#include <string>

#include "base/status.h"
#include "graphics/kernel/mapping.h"

namespace korvelt {

// What plots are made of; from the settings.
struct PlotSettings {
  std::string prefix, name;
  bool colour = false;
  int pageSize = 4;  // 1 to 5: A1 to A5
};
PlotSettings& plotSettings();

// Begins a page for the current device.
Status openOutput();

bool outputIsOnPaper();
bool outputHasPens();

// What a picture takes of the surface of the current device.
Rectangle outputSurface();

// Hands a whole page to its device, and forgets one whose drawing has failed. Plots go on in the
// same file until its name or format changes.
Status finishPage(Status drawn);

void closeOutput();

}  // namespace korvelt
