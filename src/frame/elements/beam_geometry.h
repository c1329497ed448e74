// Beam elements of the results file. Elements have internal numbers here.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "base/status.h"
#include "numerics/geometry.h"

namespace korvelt {

// The number by which a person knows an element; -1 after a message when there is none.
int GTEEXT(int element);

// The local axes of an element between two nodes. Failed when it has none, Error when the file
// lacks something.
struct ElementAxes {
  Point x{}, y{}, z{};
};
Status ELMAXS(int element, ElementAxes& axes);

struct BeamGeometry {
  int type = 0;
  std::array<Point, 2> nodes{};
  std::array<Point, 2> ends{};  // with their eccentricities
  float length = -1;            // from node to node
  float flexibleLength = -1;    // from end to end
  // How far each node stands outside of the ends, along the beam; negative: inside.
  std::array<float, 2> offsets{};
  ElementAxes axes{};
};

// Failed without local axes, Error when it is no beam or the file lacks something.
Status BMGEOM(int element, BeamGeometry& geometry);

// The polynomial through up to 6 points, its highest power first; empty for more points, and when
// two of them have the same place.
std::vector<float> PLYFIT(std::span<const float> places, std::span<const float> values);
float PLYVAL(std::span<const float> coefficients, float place);

}  // namespace korvelt
