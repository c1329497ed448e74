#pragma once

#include "envfatigue/data/functions.h"

namespace korvelt {

// Gives a spreading function the points of cos^power: directions from -90 to 90 degrees that stand
// `spacing` degrees apart, at most 360 of them, with their shares of the waves.
void tabulateCosine(double power, double spacing, SeaFunction& function);

}  // namespace korvelt
