#pragma once

namespace korvelt {

// Makes the usual curves of the probability of detection that the model lacks: variables of the
// engine, named PODL-..., for the length in mm of the shortest crack that an inspection finds.
[[nodiscard]] int installDetectionCurves();

}  // namespace korvelt
