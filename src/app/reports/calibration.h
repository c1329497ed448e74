#pragma once

namespace korvelt {

// Prints how crack growth at a fatigue point was calibrated. 0, also when the user has stopped the
// listing; 1 after a recorded error.
[[nodiscard]] int CGCPRI(int point);

}  // namespace korvelt
