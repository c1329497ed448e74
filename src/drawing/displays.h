// Named displays: parts of the page, each with a window of its own on the world.
#pragma once

#include <string_view>

#include "graphics/kernel/mapping.h"

namespace korvelt {

enum class DisplayType { Graph, View2D, View3D };

// What the routines below return.
enum DisplayStatus {
  displayDone,
  noMoreDisplays,  // 5 graphs, 4 views of each kind
  unknownDisplay,
  displayIsInUse,  // selected, or being drawn
  illegalViewport = 5,
  displayExists,
};

bool hasDisplay(DisplayType type, std::string_view name);

// Creates a display, and gives an existing one its initial state. A graph's world runs from 0 to 1,
// a view's from -1 to 1, and both fill the page.
[[nodiscard]] int PVNDIS(DisplayType type, std::string_view name);
[[nodiscard]] int PVIDIS(DisplayType type, std::string_view name);

// The part of the world that a display shows, and the part of the page that it takes (0 to 1).
[[nodiscard]] int PVSWIN(DisplayType type, std::string_view name, const Box& world);
[[nodiscard]] int PVSVPT(DisplayType type, std::string_view name, const Rectangle& page);

// Selects the display that options and view changes are meant for.
[[nodiscard]] int PVSDIS(DisplayType type, std::string_view name);

// Begins and ends drawing into a display; beginning selects it.
[[nodiscard]] int PVBDIS(DisplayType type, std::string_view name);
int PVEDIS();

}  // namespace korvelt
