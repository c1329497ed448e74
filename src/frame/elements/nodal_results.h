// What the results tell of the nodes.
#pragma once

#include <array>

namespace korvelt {

enum class NodeResult { Displacements = 1, Velocities, Accelerations, Reactions };

// Along x, y, z and about them, in the directions of the frame. A real result case has only the
// fixed values, a complex one only those of the wave.
struct NodeValues {
  std::array<float, 6> fixed{}, real{}, imaginary{};
};

// The values of a node for a record of the table RES, combinations included. Returns 0; 1 when the
// node has no displacements or reactions, which are 0 then; -1 for no result case, and after a
// message -2 for a combination that cannot be, -3 for an earthquake without such values, -4 for any
// other failure.
[[nodiscard]] int NODRES(int node, int resultCase, NodeResult kind, NodeValues& values);

// The same for a basic case by its results file and its number there; of earthquakes (a negative
// file) the values stand in the model. Returns 0; 1 without values, negative after a message.
[[nodiscard]] int NODVAL(int node, NodeResult kind, int file, int number, NodeValues& values);

// Turns the values of a node from its own directions into those of the frame. Returns 0, or another
// status when the results file doesn't tell its directions.
[[nodiscard]] int TRNDIS(int node, std::array<float, 6>& values);

}  // namespace korvelt
