// The gap between two braces on the surface of their chord.
#pragma once

namespace korvelt {

struct BraceGap {
  float gap = 0;        // negative: they overlap, and only then the others are not 0
  float thickness = 0;  // of the thinner brace
  float freeLength = 0, fullLength = 0, commonWidth = 0;  // as BROVLP finds them
  float overlap = 0;  // of the first brace: 0.5 if it ends on the other one, 1 if it runs through
};

// Returns 0; 1 to 4 when the joint is somewhat out of shape; a negative status when no gap can be
// found (-51: only the numbers of the overlap are missing).
[[nodiscard]] int CJBGCP(int brace1, int brace2, int chord, int joint, BraceGap& gap);

}  // namespace korvelt
