#pragma once

namespace korvelt {

// The natural logarithms of a probability and of its complement. Each keeps its digits, also where
// the probability itself is far below the smallest double or rounds to 1.
struct LogTails {
  double lower;
  double upper;
};

}  // namespace korvelt
