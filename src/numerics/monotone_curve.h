// A smooth curve through points. Between two of them it stays between their values, unless one of
// them is a peak.
#pragma once

#include <vector>

namespace korvelt {

class MonotoneCurve {
 public:
  // At least one point, with rising x.
  MonotoneCurve(std::vector<double> x, std::vector<double> y);

  // Outside the points it goes on as a line.
  double operator()(double x) const;

 private:
  std::vector<double> x_, y_, slopes_;
};

}  // namespace korvelt
