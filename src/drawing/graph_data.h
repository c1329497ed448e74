// The data of graphs, as the library itself reads them.
#pragma once

#include <span>
#include <string>
#include <vector>

namespace korvelt {

struct CurveData {
  std::span<const double> x, y, z, widths;
  std::span<const std::string> labels;
  std::string_view name;
};

// The data of a curve; what was not given or has been deleted is empty.
CurveData curveData(int curve);

}  // namespace korvelt
