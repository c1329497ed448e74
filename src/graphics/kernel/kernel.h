// What the parts of the kernel share. Nobody else includes this.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "graphics/drivers/driver.h"
#include "graphics/kernel/mapping.h"
#include "graphics/kernel/output.h"

namespace korvelt {

struct OpenWorkstation {
  int device;
  std::unique_ptr<Driver> driver;
};

struct Kernel {
  std::vector<OpenWorkstation> workstations;
  Driver* driver = nullptr;  // of the selected workstation

  // Mapping
  Rectangle page;
  Box world;
  Rotation transformation;
  std::vector<Rotation> stack;
  Compose compose = Compose::Model;

  // Lines: the pen in the world, and the line that is being drawn on the page
  SpacePoint pen;
  bool penIsLost = false;  // it went to no real place: the next draw only moves it
  std::vector<PagePoint> line;

  // Attributes
  Pen look;  // of lines; its colour is that of all output
  double markerSize = 0.01;
  Cell cell;
  double alongShift = 0, upShift = 0;  // GXSTAL
  double textDegrees = 0;
  int font = 0;
  char escape = '@';
};

Kernel& kernel();

// Sends the line that is being drawn: before anything else is sent, and before what follows looks
// different or goes elsewhere.
void endLine();

PagePoint onPage(SpacePoint inWorld);

// ---- Segments

void keepLine(std::span<const PagePoint> points);
void keepArea(std::span<const PagePoint> corners);

}  // namespace korvelt
