// The dialogs of inspections, repairs and inspection plans.
#pragma once

#include <string>

#include "app/tables/inspections.h"

namespace korvelt {

// File their callbacks, and the shortcuts of their lists.
void ISPAPI();
void IPLAPI();

// Warns when a detection curve misses most cracks as large as the weld, or finds most of the
// tiniest: then its unit is another one. Returns whether it does.
bool tellOddCurve(const Weld& weld, CrackSize size, const std::string& curve);

}  // namespace korvelt
