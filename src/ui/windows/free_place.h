// Where a window opens: where it covers as little as possible of what stands on the screen.
// Code: free_place.cpp
#pragma once

#include "platform/desktop.h"

namespace korvelt {

enum class Prefer { Top, Bottom };  // among places that are as good

// Gives the frame a corner; its size stays.
ScreenBox freePlace(Desktop& desktop, ScreenBox frame, Prefer preferred = Prefer::Top);

}  // namespace korvelt
