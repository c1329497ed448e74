// Section forces of a beam between its result points, when loads act on it: by equilibrium.
#pragma once

#include <array>
#include <vector>

#include "fefiles/results_file.h"
#include "frame/elements/beam_geometry.h"

namespace korvelt {

// N, Qy, Qz, Mx, My, Mz; of a complex case its real or its imaginary part.
using SectionForces = std::array<float, 6>;
using ComplexForces = std::array<SectionForces, 2>;

// Loads on an element in its local axes, their real and imaginary parts. Places are distances from
// its flexible end 1.
struct ElementLoads {
  struct Force {
    float place = 0;
    std::array<Point, 2> force{};
  };
  struct LineLoad {  // linear between both places
    float from = 0, to = 0;
    std::array<Point, 2> start{}, end{};
  };
  std::vector<Force> forces;
  std::vector<LineLoad> lines;
  BeamGeometry geometry{};
};

// Collects the loads of an element for a load combination (record RBLODCMB). False when the file
// lacks something or holds what no load can be.
[[nodiscard]] bool BMLOAD(int element, const ResultRecord& combination, bool isComplex,
                          ElementLoads& loads);

// Carries the forces at end 1 to a place xi from -1 (end 1) to 1 (end 2).
ComplexForces BMSECF(const ComplexForces& first, float xi, float length, const ElementLoads& loads);

}  // namespace korvelt
