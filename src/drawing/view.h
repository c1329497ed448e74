// Changes of the view of the selected display: zoom, pan, fit and rotation. The next drawing shows
// them. Points are places on the page, as the user picks them. False: the view stays, and a message
// has said why.
#pragma once

#include <span>

#include "graphics/kernel/mapping.h"
#include "platform/picture.h"

namespace korvelt {

// In: what lies in the rectangle fills the display. Out: what fills the display comes into the
// rectangle.
enum class Zoom { In, Out };
bool PVWZOM(Zoom direction, PagePoint corner, PagePoint oppositeCorner);

// Moves what lies at `from` to `to`.
bool PVWPAN(PagePoint from, PagePoint to);

// Moves the view so that these points of the world stand around its middle.
void centreView(std::span<const SpacePoint> points);

// Shows all that was drawn last.
bool PVWFRA();

// Turns by three angles in degrees, one after the other: the model about its axes, or the viewer
// about those of the screen. The middle of what was drawn last stays where it is.
enum class TurnAbout { ModelAxes, ScreenAxes };
bool PVWROT(TurnAbout axes, SpacePoint degrees);

// Replace the present rotation: by the view from a direction, with z upwards; by one about the
// screen's axes.
bool lookFrom(SpacePoint eye);
bool turnTo(SpacePoint degrees);

}  // namespace korvelt
