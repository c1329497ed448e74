// The dialogs of the program itself: the service life, and the search for faults.
#pragma once

#include <string_view>

namespace korvelt {

// Files their callbacks.
void CMNAPI();

// "Service Life"
int CMNDFX(std::string_view action);

// "Trace" and "Output": what is traced, and where the trace goes.
int CMNDBX(std::string_view action);

}  // namespace korvelt
