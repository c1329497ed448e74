// The engineer's own events may depend on the variables that the analyses of welds have left in the
// engine: "does any of these welds fail?"
#pragma once

#include "base/status.h"

namespace korvelt {

// Makes those anew on which an object of the engine depends, as the data of the welds say now.
// Failed after a recorded error.
Status updateWeldsBehind(int object);

}  // namespace korvelt
