// The dialogs of the frame and its results file.
#pragma once

#include <string_view>

#include "base/call_registry.h"

namespace korvelt {

// Files their callbacks.
void IMDAPI();

// Asks for the frame to be drawn again, when it stands in the picture.
void redrawFrame(std::string_view what);

// The callback of all displays of the frame; it also repeats the last one.
Answer IMDDIX(std::string_view action);

}  // namespace korvelt
