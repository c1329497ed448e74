// The dialogs of the frame and its results file.
#pragma once

#include <string_view>

namespace korvelt {

// Files their callbacks.
void IMDAPI();

// The callback of all displays of the frame; it also repeats the last one.
int IMDDIX(std::string_view action);

}  // namespace korvelt
