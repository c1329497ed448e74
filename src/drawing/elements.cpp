// Finite elements: their edges, and in hidden display their faces.
#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <vector>

#include "drawing/polygon_store.h"
#include "drawing/solids.h"
#include "drawing/state.h"
#include "graphics/kernel/mapping.h"

namespace korvelt {
namespace {

using Face = std::vector<int>;  // nodes around it, from 1

struct Topology {
  std::size_t nodes;
  bool isSolid;
  std::vector<Face> faces;  // of a line: its ends
};

const Topology& topologyOf(ElementShape shape) {
  static const Topology all[] = {
      {1, false, {}},
      {2, false, {{1, 2}}},
      {3, false, {{1, 3}}},
      {3, false, {{1, 2, 3}}},
      {6, false, {{1, 2, 3, 4, 5, 6}}},
      {4, false, {{1, 2, 3, 4}}},
      {8, false, {{1, 2, 3, 4, 5, 6, 7, 8}}},
      {4, true, {{1, 2, 3}, {1, 2, 4}, {2, 3, 4}, {3, 1, 4}}},
      {10,
       true,
       {{1, 2, 3, 4, 5, 6}, {1, 2, 3, 8, 10, 7}, {3, 4, 5, 9, 10, 8}, {5, 6, 1, 7, 10, 9}}},
      {6, true, {{1, 2, 3}, {4, 5, 6}, {1, 2, 5, 4}, {2, 3, 6, 5}, {3, 1, 4, 6}}},
      {15,
       true,
       {{1, 2, 3, 4, 5, 6},
        {10, 11, 12, 13, 14, 15},
        {1, 2, 3, 8, 12, 11, 10, 7},
        {3, 4, 5, 9, 14, 13, 12, 8},
        {5, 6, 1, 7, 10, 15, 14, 9}}},
      {8,
       true,
       {{1, 2, 3, 4}, {5, 6, 7, 8}, {1, 2, 6, 5}, {2, 3, 7, 6}, {3, 4, 8, 7}, {4, 1, 5, 8}}},
      {20,
       true,
       {{1, 2, 3, 4, 5, 6, 7, 8},
        {13, 14, 15, 16, 17, 18, 19, 20},
        {1, 2, 3, 10, 15, 14, 13, 9},
        {3, 4, 5, 11, 17, 16, 15, 10},
        {5, 6, 7, 12, 19, 18, 17, 11},
        {7, 8, 1, 9, 13, 20, 19, 12}}},
  };
  return all[static_cast<int>(shape)];
}

// Texts that wait for their element.
struct Labels {
  int object = 0;
  std::array<std::vector<std::string>, 31> slots;
};
Labels labels;

SpacePoint mean(std::span<const SpacePoint> points) {
  return 1.0 / static_cast<double>(points.size()) *
         std::accumulate(points.begin(), points.end(), SpacePoint());
}

// Whether the outer side of a solid's face is turned to the viewer, who looks along z.
bool isFacingViewer(std::span<const SpacePoint> face, SpacePoint centre) {
  const std::size_t step = face.size() > 4 ? 2 : 1;
  const SpacePoint a = GXTR3D(face[0]), b = GXTR3D(face[step]), c = GXTR3D(face[2 * step]);
  const SpacePoint normal = cross(b - a, c - a);
  const double outward = dot(normal, a - GXTR3D(centre)) >= 0 ? 1 : -1;
  return outward * normal.z >= 0;
}

// A point of a face with eight nodes, by its parameters from -1 to 1.
SpacePoint onFace(std::span<const SpacePoint> p, double xi, double eta) {
  constexpr double atXi[] = {-1, 0, 1, 1, 1, 0, -1, -1}, atEta[] = {-1, -1, -1, 0, 1, 1, 1, 0};
  SpacePoint point;
  for (int i = 0; i < 8; ++i) {
    const double a = 1 + xi * atXi[i], b = 1 + eta * atEta[i];
    const double share = atXi[i] == 0    ? (1 - xi * xi) * b / 2
                         : atEta[i] == 0 ? a * (1 - eta * eta) / 2
                                         : a * b * (xi * atXi[i] + eta * atEta[i] - 1) / 4;
    point = point + share * p[i];
  }
  return point;
}

// In how many cells a face is cut along each side, so that it looks as curved as it is.
int cellsOf(std::span<const SpacePoint> p) {
  constexpr double flat = 0.001;
  constexpr int mostCells = 150;
  const SpacePoint centre = onFace(p, 0, 0);
  const auto bend = [&](int from, int to) {
    const SpacePoint across = p[to] - p[from];
    const double square = dot(across, across);
    return square > 0 ? length(cross(centre - p[from], across)) / square : 0;
  };
  if (bend(1, 5) + bend(3, 7) <= flat) return 1;
  const Box& window = drawing().selected->window;
  const double diagonal = std::max(length(p[4] - p[0]), length(p[6] - p[2]));
  return facets(facetScale() * 100 * diagonal / std::hypot(window.x.width(), window.y.width()), 1,
                mostCells);
}

void drawFace(int object, std::span<const SpacePoint> p, const ShapeLook& look) {
  const auto part = [&](std::initializer_list<int> corners) {
    std::vector<SpacePoint> points;
    for (const int corner : corners) points.push_back(p[corner - 1]);
    putShape(object, points, look);
  };
  if (p.size() == 6) {
    part({1, 2, 6});
    part({2, 3, 4});
    part({6, 4, 5});
    part({2, 4, 6});
  } else if (p.size() == 8) {
    const int cells = cellsOf(p);
    if (cells == 1) return part({1, 3, 5, 7});
    constexpr double edge = 1.05;  // neighbours overlap, so that no seam shows
    const double size = 2 * edge / cells;
    for (int i = 0; i < cells; ++i)
      for (int j = 0; j < cells; ++j) {
        const double xi = -edge + j * size, eta = -edge + i * size;
        putShape(object,
                 std::array{onFace(p, xi, eta), onFace(p, xi + size, eta),
                            onFace(p, xi + size, eta + size), onFace(p, xi, eta + size)},
                 look);
      }
  } else {
    putShape(object, p, look);
  }
}

// The ends of an edge stand for their nodes, too.
void drawEdge(int object, SpacePoint a, SpacePoint b, int nodeA, int nodeB, const ShapeLook& look) {
  putShape(object, std::array{a, b}, look);
  letPick(nodeA, a, b);
  letPick(nodeB, b, a);
}

void writeLabels(std::span<const SpacePoint> nodes) {
  const int centroidColour = colourOf(ObjectKind::ElementCentroid);
  const int nodeColour = colourOf(ObjectKind::ElementNode);
  if (!labels.slots[0].empty()) writeTexts(mean(nodes), labels.slots[0], centroidColour);
  for (std::size_t i = 0; i < std::min(nodes.size(), labels.slots.size() - 1); ++i)
    if (!labels.slots[i + 1].empty()) writeTexts(nodes[i], labels.slots[i + 1], nodeColour);
}

}  // namespace

bool PVDELE(int object, std::span<const int> nodeObjects, std::span<const SpacePoint> nodes,
            ElementShape shape) {
  if (lacks(Need::ViewDrawn, "PVDELE")) return false;
  const Topology& topology = topologyOf(shape);
  if (nodes.size() != topology.nodes) return false;
  addToExtent(nodes);
  const ShapeLook edges{{}, colourOf(ObjectKind::ElementEdge)};
  const ShapeLook surface{colourOf(ObjectKind::PolygonSurface), {}};
  for (const Face& face : topology.faces) {
    std::vector<SpacePoint> corners;
    for (const int node : face) corners.push_back(nodes[node - 1]);
    if (isOutside(corners)) continue;
    if (isHiddenDisplay() && corners.size() > 2) {
      if (topology.isSolid && !isFacingViewer(corners, mean(nodes))) continue;
      drawFace(object, corners, surface);
      if (topology.isSolid) continue;
    }
    const std::size_t count = face.size() == 2 ? 1 : face.size();
    for (std::size_t i = 0; i < count; ++i) {
      const std::size_t next = (i + 1) % face.size();
      const auto objectOf = [&](int node) {
        return static_cast<int>(nodeObjects.size()) < node ? 0 : nodeObjects[node - 1];
      };
      drawEdge(object, corners[i], corners[next], objectOf(face[i]), objectOf(face[next]), edges);
    }
  }
  if (labels.object == object && object != 0) writeLabels(nodes);
  labels = {};
  return true;
}

void PVSLAB(int object, int slot, TextList lines) {
  constexpr std::size_t mostLines = 2, longestLine = 30;
  if (slot < 0 || slot >= static_cast<int>(labels.slots.size())) return;
  if (labels.object != object) labels = {.object = object, .slots = {}};
  labels.slots[slot].clear();
  for (std::size_t i = 0; i < std::min(lines.size(), mostLines); ++i)
    labels.slots[slot].emplace_back(lines[i].substr(0, longestLine));
}

}  // namespace korvelt
