#include "graphics/kernel/segments.h"

#include <algorithm>

#include "graphics/kernel/clipping.h"
#include "graphics/kernel/kernel.h"

namespace korvelt {
namespace {

constexpr double aperture = 0.003;  // metres around a click in which shapes are found

struct KeptShape {
  std::vector<int> path;  // segment, then pick identifiers
  bool isArea;
  std::vector<PagePoint> points;
};

struct Segments {
  int open = 0;
  bool keep = false;
  std::vector<int> identifiers;
  std::vector<KeptShape> shapes;  // in the order of drawing; the first one that fits is picked
};
Segments segments;

void keepShape(std::span<const PagePoint> points, bool isArea) {
  if (!segments.keep || segments.identifiers.empty()) return;
  KeptShape shape{{segments.open}, isArea, {points.begin(), points.end()}};
  shape.path.insert(shape.path.end(), segments.identifiers.begin(), segments.identifiers.end());
  segments.shapes.push_back(std::move(shape));
}

// By the even-odd rule.
bool contains(std::span<const PagePoint> corners, PagePoint p) {
  bool inside = false;
  for (std::size_t i = 0, before = corners.size() - 1; i < corners.size(); before = i++) {
    const PagePoint &a = corners[before], &b = corners[i];
    if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y))
      inside = !inside;
  }
  return inside;
}

bool isHit(const KeptShape& shape, PagePoint click, const Rectangle& around) {
  const std::span<const PagePoint> points = shape.points;
  for (std::size_t i = 1; i < points.size(); ++i) {
    PagePoint a = points[i - 1], b = points[i];
    if (clipLine(around, a, b)) return true;
  }
  return shape.isArea && contains(points, click);
}

}  // namespace

void GXOPSG(int segment) {
  GXCLSG();
  segments.open = segment;
  kernel().look = {};
  if (kernel().driver) kernel().driver->beginSegment();
}

void GXCLSG() {
  endLine();
  segments.identifiers.clear();
  if (segments.open != 0 && kernel().driver) kernel().driver->endSegment();
  segments.open = 0;
}

void GXSSGM(bool keep) { segments.keep = keep; }

void GXDLSG(int segment) {
  std::erase_if(segments.shapes,
                [segment](const KeptShape& shape) { return shape.path.front() == segment; });
}

void GXPSPK(int identifier) {
  endLine();
  segments.identifiers.push_back(identifier);
}

void GXPPPK() {
  endLine();
  if (!segments.identifiers.empty()) segments.identifiers.pop_back();
}

void keepLine(std::span<const PagePoint> points) { keepShape(points, false); }
void keepArea(std::span<const PagePoint> corners) { keepShape(corners, true); }

std::vector<int> GXQPCK() {
  if (!kernel().driver) return {};
  const std::optional<PagePoint> click = kernel().driver->lastClick();
  if (!click) return {};
  const double reach = aperture / 2 / kernel().driver->sheet().metres;
  const Rectangle around{{click->x - reach, click->x + reach},
                         {click->y - reach, click->y + reach}};
  const auto hit = std::ranges::find_if(
      segments.shapes, [&](const KeptShape& shape) { return isHit(shape, *click, around); });
  return hit == segments.shapes.end() ? std::vector<int>() : hit->path;
}

}  // namespace korvelt
