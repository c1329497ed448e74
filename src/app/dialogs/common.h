// The dialogs of the program itself: the service life, and the search for faults.
#pragma once

#include <string_view>

#include "base/call_registry.h"

namespace korvelt {

// Files their callbacks.
void CMNAPI();

// "Service Life"
Answer CMNDFX(std::string_view action);

// "Trace" and "Output": what is traced, and where the trace goes.
Answer CMNDBX(std::string_view action);

}  // namespace korvelt
