// Beam elements of the results file. Elements have internal numbers here.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "numerics/geometry.h"

namespace korvelt {

// The number by which a person knows an element; -1 after a message when there is none.
int GTEEXT(int element);

// The local axes of an element between two nodes. Returns 0; 1 when it has none, -1 when the file
// lacks something.
struct ElementAxes {
  Point x{}, y{}, z{};
};
[[nodiscard]] int ELMAXS(int element, ElementAxes& axes);

struct BeamGeometry {
  int type = 0;
  std::array<Point, 2> ends{};  // with their eccentricities
  float length = -1;            // from node to node
  float flexibleLength = -1;    // from end to end
  // How far each node stands outside of the ends, along the beam; negative: inside.
  std::array<float, 2> offsets{};
  ElementAxes axes{};
};

// Returns 0; -1 when it is no beam or the file lacks something, -2 without local axes.
[[nodiscard]] int BMGEOM(int element, BeamGeometry& geometry);

// The polynomial through n + 1 points, its highest power first. Returns 0; -1 for a degree n of 6
// and more, -2 when two points have the same place.
[[nodiscard]] int PLYFIT(std::span<const float> places, std::span<const float> values,
                         std::vector<float>& coefficients);
float PLYVAL(std::span<const float> coefficients, float place);

}  // namespace korvelt
