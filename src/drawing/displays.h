// Named displays: parts of the page, each with a window of its own on the world.
#pragma once

#include <string_view>

#include "base/status.h"
#include "graphics/kernel/mapping.h"

namespace korvelt {

enum class DisplayType { Graph, View2D, View3D };

bool hasDisplay(DisplayType type, std::string_view name);

// Creates a display (of at most 5 graphs and 4 views of each kind), and gives an existing one its
// initial state. A graph's world runs from 0 to 1,
// a view's from -1 to 1, and both fill the page.
Status PVNDIS(DisplayType type, std::string_view name);
Status PVIDIS(DisplayType type, std::string_view name);

// The part of the world that a display shows, and the part of the page that it takes (0 to 1). They
// fail while it is selected, or being drawn.
Status PVSWIN(DisplayType type, std::string_view name, const Box& world);
Status PVSVPT(DisplayType type, std::string_view name, const Rectangle& page);

// A view that shows all of a model is that much larger, so that labels at its edge can be read from
// wherever one looks.
inline constexpr double roomForLabels = 1.08;

// Selects the display that options and view changes are meant for.
Status PVSDIS(DisplayType type, std::string_view name);

// Begins and ends drawing into a display; beginning selects it.
Status PVBDIS(DisplayType type, std::string_view name);
void PVEDIS();

}  // namespace korvelt
