// The element types of results files.
#pragma once

namespace korvelt {

// How many nodes an element type has. Returns 0; -1, with 0 nodes, for an unknown type.
int ELNNOD(int type, int& nodes);

// Whether it is a point (0), a line (1), a surface (2) or a solid (3). Returns 0; -1 for an unknown
// type.
int ELNDIM(int type, int& dimension);

}  // namespace korvelt
