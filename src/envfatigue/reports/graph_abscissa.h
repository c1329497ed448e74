// What graphs of transfer functions are drawn over: angular frequency, wave period or wave length,
// as the setting "ABSCISSA AXIS" says.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

namespace korvelt {

// Converts ascending frequencies, in water of this depth, and reverses them and their ordinates
// where the new abscissa descends. A frequency of 0, which has no period, is left out.
void EFCAXS(double depth, std::vector<double>& frequencies,
            std::initializer_list<std::vector<double>*> ordinates);

// The title of the axis; of frequencies the one that belongs to the function.
std::string abscissaTitle(const std::string& ofFrequencies);

}  // namespace korvelt
