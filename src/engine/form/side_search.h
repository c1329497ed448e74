// The search for a design point where limit states have edges, as the smaller or the larger of two
// margins has. One that follows slopes knows only the side on which it is, so each side is searched
// alone, and those that meet at an edge together.
#pragma once

#include "engine/form/design_point.h"

namespace korvelt {

// As findDesignPoint, of which it is a part.
Status searchSides(LimitStates& states, const SearchStart& start, const SearchOptions& options,
                   const SearchRules& rules, RunHistory& history, DesignPoint& point);

}  // namespace korvelt
