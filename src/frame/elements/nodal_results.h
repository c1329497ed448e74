// What the results tell of the nodes.
#pragma once

#include <array>

#include "base/status.h"

namespace korvelt {

enum class NodeResult { Displacements = 1, Velocities, Accelerations, Reactions };

// Along x, y, z and about them, in the directions of the frame. A real result case has only the
// fixed values, a complex one only those of the wave.
struct NodeValues {
  std::array<float, 6> fixed{}, real{}, imaginary{};
};

// The values of a node for a record of the table RES, combinations included. Failed when the node
// has no displacements or reactions, which are 0 then; Error for all else.
Status NODRES(int node, int resultCase, NodeResult kind, NodeValues& values);

// The same for a basic case by its results file and its number there; of earthquakes (a negative
// file) the values stand in the model. Failed without values of any kind.
Status NODVAL(int node, NodeResult kind, int file, int number, NodeValues& values);

// Turns the values of a node from its own directions into those of the frame. False when the
// results file doesn't tell its directions.
[[nodiscard]] bool TRNDIS(int node, std::array<float, 6>& values);

}  // namespace korvelt
