// The procedures that every PostScript plot file begins with; the pages call them by their short
// names.
#pragma once

#include <string>

namespace korvelt {

// `across`: where the plot area begins on the upright page, in points from its foot.
std::string postScriptProlog(int across, bool colour);

}  // namespace korvelt
