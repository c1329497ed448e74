// Changes of the view of the selected display: zoom, pan, fit and rotation. The next drawing shows
// them.
#pragma once

#include <string_view>

#include "graphics/kernel/mapping.h"
#include "platform/picture.h"

namespace korvelt {

// Callback of the View dialogs. After a change it has the last display drawn again.
int PVVIEW(std::string_view action);

enum class Zoom { In, Out };
void PVWZOM(Zoom direction, PagePoint corner, PagePoint oppositeCorner);
void PVWPAN(PagePoint from, PagePoint to);
void PVWFRA();

// Turns by three angles in degrees about the model's axes, or about those of the screen.
enum class TurnAbout { ModelAxes, ScreenAxes };
void PVWROT(TurnAbout axes, SpacePoint degrees);

// The view from a direction, and the view turned to three angles about the screen's axes.
void lookFrom(SpacePoint eye);
void turnTo(SpacePoint degrees);

}  // namespace korvelt
