#include "graphics/kernel/segments.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "graphics/kernel/clipping.h"
#include "graphics/kernel/kernel.h"

namespace korvelt {
namespace {

constexpr double aperture = 0.003;  // metres around a click in which shapes are found

struct KeptShape {
  std::vector<int> path;  // segment, then pick identifiers
  enum class Kind { Line, Area, Unseen } kind;
  std::vector<PagePoint> points;
};

struct Segments {
  int open = 0;
  bool keep = false;
  std::vector<int> identifiers;
  std::vector<KeptShape> shapes;  // in the order of drawing
};
Segments segments;

void keepShape(std::span<const PagePoint> points, KeptShape::Kind kind) {
  if (!segments.keep || segments.identifiers.empty()) return;
  KeptShape shape{{segments.open}, kind, {points.begin(), points.end()}};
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

double distance(PagePoint a, PagePoint b) { return std::hypot(b.x - a.x, b.y - a.y); }

double distanceToLine(PagePoint p, PagePoint a, PagePoint b) {
  const double dx = b.x - a.x, dy = b.y - a.y, square = dx * dx + dy * dy;
  const double share =
      square > 0 ? std::clamp(((p.x - a.x) * dx + (p.y - a.y) * dy) / square, 0.0, 1.0) : 0;
  return distance(p, {a.x + share * dx, a.y + share * dy});
}

// How far a click is from a shape; nothing where it misses.
std::optional<double> distanceTo(const KeptShape& shape, PagePoint click, const Rectangle& around) {
  const std::span<const PagePoint> points = shape.points;
  if (shape.kind == KeptShape::Kind::Area && contains(points, click)) return 0;
  std::optional<double> nearest;
  for (std::size_t i = 1; i < points.size(); ++i) {
    PagePoint a = points[i - 1], b = points[i];
    if (!clipLine(around, a, b)) continue;
    if (shape.kind == KeptShape::Kind::Unseen) return distance(click, points.front());
    const double toLine = distanceToLine(click, points[i - 1], points[i]);
    nearest = std::min(nearest.value_or(toLine), toLine);
  }
  return nearest;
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

void keepLine(std::span<const PagePoint> points) { keepShape(points, KeptShape::Kind::Line); }
void keepArea(std::span<const PagePoint> corners) { keepShape(corners, KeptShape::Kind::Area); }
void keepUnseen(SpacePoint start, SpacePoint end) {
  const PagePoint line[] = {onPage(start), onPage(end)};
  keepShape(line, KeptShape::Kind::Unseen);
}

std::vector<std::vector<int>> GXQPCK() {
  if (!kernel().driver) return {};
  const std::optional<PagePoint> click = kernel().driver->lastClick();
  if (!click) return {};
  const double reach = aperture / 2 / kernel().driver->sheet().metres;
  const Rectangle around{{click->x - reach, click->x + reach},
                         {click->y - reach, click->y + reach}};
  // What covers each other is equally far away, but for the last digits.
  constexpr double step = 1e-5;  // of the page
  struct Hit {
    double steps;
    const KeptShape* shape;
  };
  std::vector<Hit> hits;
  for (const KeptShape& shape : std::views::reverse(segments.shapes))
    if (const auto distance = distanceTo(shape, *click, around))
      hits.push_back({std::floor(*distance / step), &shape});
  std::ranges::stable_sort(hits, {}, &Hit::steps);
  std::vector<std::vector<int>> paths;
  for (const Hit& hit : hits) paths.push_back(hit.shape->path);
  return paths;
}

}  // namespace korvelt
