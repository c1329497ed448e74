#pragma once

namespace korvelt {

// The wave number 2 pi / length of a linear wave, from omega^2 = g k tanh(k depth). A depth of 0
// stands for deep water; a frequency of 0 has the wave number 0.
double EFWNUM(double omega, double gravity, double depth);

}  // namespace korvelt
