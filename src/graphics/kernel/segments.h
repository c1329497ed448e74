// Segments: parts of a picture that can be kept, and searched for what the user points at.
#pragma once

#include <vector>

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

// What lies where the user clicked last: the segment, then the pick identifiers from the outermost
// on. Empty when nothing lies there, or nobody clicked.
std::vector<int> GXQPCK();

}  // namespace korvelt
