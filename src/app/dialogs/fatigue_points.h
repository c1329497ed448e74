// The dialogs of fatigue points.
#pragma once

namespace korvelt {

// Files their callbacks and the shortcuts of their lists.
void FAPAPI();

}  // namespace korvelt
