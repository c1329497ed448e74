// What variables and events are computed from.
#pragma once

#include <vector>

namespace korvelt {

// The variables and events that an object is computed from, itself first.
std::vector<int> computedFrom(int object);

// Before an object is redefined by these others: whether one of them is the object itself or
// depends on it, directly or through more. Then a message tells.
bool makesCircle(int object, const std::vector<int>& definedBy);

}  // namespace korvelt
