#include "frame/elements/beam_displacements.h"

namespace korvelt {
namespace {

Displacements toElement(const Displacements& values, const ElementAxes& axes) {
  Displacements local{};
  for (const int first : {0, 3}) {
    const Point vector = {values[first], values[first + 1], values[first + 2]};
    local[first] = GRSDOT(axes.x, vector);
    local[first + 1] = GRSDOT(axes.y, vector);
    local[first + 2] = GRSDOT(axes.z, vector);
  }
  return local;
}

Displacements toFrame(const Displacements& local, const ElementAxes& axes) {
  Displacements values{};
  for (const int first : {0, 3}) {
    for (int k = 0; k < 3; ++k) {
      values[first + k] =
          axes.x[k] * local[first] + axes.y[k] * local[first + 1] + axes.z[k] * local[first + 2];
    }
  }
  return values;
}

}  // namespace

ShapeFunctions BMSHPF(float xi, float length, BeamShape shape) {
  const float s = (xi + 1) / 2;
  if (shape == BeamShape::Rigid) return {{1 - s, s}, {}, {1 - s, 0, s, 0}};
  ShapeFunctions functions = {{1 - s, s},
                              {6 * (s * s - s) / length, 1 - 4 * s + 3 * s * s,
                               6 * (s - s * s) / length, 3 * s * s - 2 * s},
                              {1 - 3 * s * s + 2 * s * s * s, s * (s - 1) * (s - 1) * length,
                               3 * s * s - 2 * s * s * s, s * s * (s - 1) * length}};
  if (shape == BeamShape::Relative) {
    functions.cubic[0] -= 1 - s;
    functions.cubic[2] -= s;
    functions.linear = {};
    functions.slopes = {};
  }
  return functions;
}

Displacements BMINTP(const Displacements& u1, const Displacements& u2,
                     const ShapeFunctions& functions) {
  const auto& [n, g, h] = functions;
  return {n[0] * u1[0] + n[1] * u2[0],
          h[0] * u1[1] + h[1] * u1[5] + h[2] * u2[1] + h[3] * u2[5],
          h[0] * u1[2] - h[1] * u1[4] + h[2] * u2[2] - h[3] * u2[4],
          n[0] * u1[3] + n[1] * u2[3],
          -g[0] * u1[2] + g[1] * u1[4] - g[2] * u2[2] + g[3] * u2[4],
          g[0] * u1[1] + g[1] * u1[5] + g[2] * u2[1] + g[3] * u2[5]};
}

Displacements BMDISP(const Displacements& node1, const Displacements& node2, float xi, float length,
                     const ElementAxes& axes, BeamShape shape, InAxesOf result) {
  const Displacements local =
      BMINTP(toElement(node1, axes), toElement(node2, axes), BMSHPF(xi, length, shape));
  return result == InAxesOf::Frame ? toFrame(local, axes) : local;
}

}  // namespace korvelt
