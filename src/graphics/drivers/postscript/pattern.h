// How a PostScript file defines a fill pattern.
#pragma once

#include <span>

#include "graphics/drivers/driver.h"
#include "graphics/drivers/postscript/writer.h"

namespace korvelt {

void writePattern(PostScriptWriter& out, const FillPattern& pattern, std::span<const Rgb> table,
                  bool colour);

}  // namespace korvelt
