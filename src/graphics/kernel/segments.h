// Segments: parts of a picture that can be kept, and searched for what the user points at.
#pragma once

#include <vector>

#include "graphics/kernel/space.h"

namespace korvelt {

// Opens a segment, into which all following output goes, and closes it.
void GXOPSG(int segment);
void GXCLSG();

// Whether the shapes of segments are kept from now on; forgets a segment.
void GXSSGM(bool keep);
void GXDLSG(int segment);

// Following output also stands for this identifier (above 0), until it is taken back; they nest.
void GXPSPK(int identifier);
void GXPPPK();

// The identifiers also stand for this line, where nothing is drawn. A click on it is as far away as
// from its start.
void keepUnseen(SpacePoint start, SpacePoint end);

// All that lies where the user clicked last, the nearest first, and of what covers each other what
// was drawn last. Each is a path: the segment, then the identifiers from the outermost on.
std::vector<std::vector<int>> GXQPCK();

}  // namespace korvelt
