#pragma once

#include "base/status.h"

namespace korvelt {

// Whether the frame says of a tubular joint what is needed for the SCFs of a brace: tubes that can
// be, and joint types that there are. Fails with the reason.
Status checkTubularJoint(int joint, int brace);

}  // namespace korvelt
