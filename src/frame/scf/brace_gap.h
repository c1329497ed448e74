// The gap between two braces on the surface of their chord.
#pragma once

#include <optional>

namespace korvelt {

struct BraceGap {
  float gap = 0;        // negative: they overlap, and only then the others are not 0
  float thickness = 0;  // of the thinner brace
  float freeLength = 0, fullLength = 0, commonWidth = 0;  // as BROVLP finds them, or 0
  float overlap = 0;  // of the first brace: 0.5 if it ends on the other one, 1 if it runs through
};

// Nothing when a member doesn't end at the joint, or runs in a way for which there is no gap.
std::optional<BraceGap> CJBGCP(int brace1, int brace2, int chord, int joint);

}  // namespace korvelt
