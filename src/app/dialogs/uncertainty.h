// The dialogs of uncertain numbers: their definitions, and each value.
#pragma once

namespace korvelt {

// Files their callbacks and the shortcuts of their lists.
void SDPAPI();

}  // namespace korvelt
