#include "envfatigue/reports/cosine_shares.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "physics/sea/spreading.h"

namespace korvelt {

void tabulateCosine(double power, double spacing, SeaFunction& function) {
  constexpr double quarter = std::numbers::pi / 2;
  constexpr int most = 360;
  spacing = std::max(spacing, 180.0 / (most - 1));
  const int count = static_cast<int>(std::ceil(180 / spacing - 1e-9)) + 1;
  function.abscissae.clear();
  for (int i = 0; i + 1 < count; ++i)
    function.abscissae.push_back(-quarter + i * spacing * quarter / 90);
  function.abscissae.push_back(quarter);
  cosineShares(function.abscissae, 0, power, function.ordinates);
}

}  // namespace korvelt
