// The element types of results files.
#pragma once

#include "base/status.h"

namespace korvelt {

// How many nodes an element type has; 0 for an unknown type, which fails.
Status ELNNOD(int type, int& nodes);

// Whether it is a point (0), a line (1), a surface (2) or a solid (3).
Status ELNDIM(int type, int& dimension);

}  // namespace korvelt
