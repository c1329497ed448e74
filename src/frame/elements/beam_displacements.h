// How a beam element is displaced between its nodes.
#pragma once

#include <array>

#include "frame/elements/beam_geometry.h"

namespace korvelt {

// A rigid beam stays straight; relative displacements count from the line between its nodes.
enum class BeamShape { Bent, Rigid, Relative };

// The shape functions at a place xi from -1 to 1 of a beam.
struct ShapeFunctions {
  std::array<float, 2> linear{};
  std::array<float, 4> slopes{}, cubic{};  // for displacement and rotation of each node
};
ShapeFunctions BMSHPF(float xi, float length, BeamShape shape);

// Displacements along x, y, z and rotations about them.
using Displacements = std::array<float, 6>;
Displacements BMINTP(const Displacements& node1, const Displacements& node2,
                     const ShapeFunctions& functions);

// From those of the nodes, in the directions of the frame, to those of the element at xi, in either
// directions. For a complex case to be called for both parts.
enum class InAxesOf { Frame, Element };
Displacements BMDISP(const Displacements& node1, const Displacements& node2, float xi, float length,
                     const ElementAxes& axes, BeamShape shape, InAxesOf result);

}  // namespace korvelt
