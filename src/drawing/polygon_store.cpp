#include "drawing/polygon_store.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <utility>
#include <vector>

#include "base/refusal.h"
#include "drawing/colours.h"
#include "drawing/state.h"
#include "graphics/drivers/devices.h"
#include "graphics/kernel/output.h"
#include "graphics/kernel/segments.h"
#include "graphics/kernel/workstations.h"

namespace korvelt {
namespace {

constexpr int greys = 125, lastGrey = firstGrey + greys - 1;

// Coordinates are those that the view gives; greater z lies nearer to the viewer.
struct Shape {
  double depth;
  int object;
  ShapeLook look;
  std::uint32_t first, count;  // of the corners
};

// Where a click picks an object although nothing is drawn.
struct UnseenLine {
  int object;
  SpacePoint start, end;
};

struct PolygonStore {
  enum class Mode { Off, Hidden, Picking } mode = Mode::Off;
  double facetScale = 0;
  SpacePoint viewer, light;
  std::vector<Shape> shapes;
  std::vector<SpacePoint> corners;
  std::vector<UnseenLine> unseen;
  // What can be picked. Only a whole drawing takes the place of the one on the screen.
  int segmentOnScreen = 101, segmentOfDrawing = 102;
};
PolygonStore store;

// The grey of a face: light where the light falls on it straight, darker where it grazes it,
// darkest on the side that the light doesn't reach. Nothing for a face without an area.
std::optional<int> greyOf(std::span<const SpacePoint> corners) {
  constexpr int lit = 95, unlit = 30;  // shades from each end of the greys
  const SpacePoint &a = corners.front(), &b = corners[corners.size() / 2], &c = corners.back();
  const SpacePoint normal = unit(cross(b - a, c - a));
  if (!(length(normal) > 0.5)) return std::nullopt;
  const SpacePoint middle = 1.0 / static_cast<double>(corners.size()) *
                            std::accumulate(corners.begin(), corners.end(), SpacePoint());
  const double cosine = std::abs(dot(normal, unit(store.light - middle)));
  const double grazing = std::acos(std::min(cosine, 1.0)) / (std::numbers::pi / 2);
  const bool seesLitSide =
      (dot(normal, store.light - a) >= 0) == (dot(normal, store.viewer - a) >= 0);
  const double grey = seesLitSide ? firstGrey + lit * grazing : lastGrey + 1 - unlit * grazing;
  return std::min(static_cast<int>(std::lround(grey)), lastGrey);
}

void drawShape(std::span<const SpacePoint> corners, const ShapeLook& look) {
  if (look.fill) {
    GXSCOL(*look.fill);
    GXFA3D(corners);
  }
  if (!look.edge) return;
  GXSCOL(*look.edge);
  GXPEN3(corners.front(), penUp);
  for (const SpacePoint& corner : corners.subspan(1)) GXPEN3(corner, look.lineType);
  if (corners.size() > 2) GXPEN3(corners.front(), look.lineType);
}

// The shapes in the order of their depth, the farthest first. Those of one depth keep their order.
std::vector<const Shape*> inDepth() {
  std::vector<const Shape*> order;
  for (const Shape& shape : store.shapes) order.push_back(&shape);
  std::ranges::stable_sort(order, {}, &Shape::depth);
  return order;
}

void end() {
  store.mode = PolygonStore::Mode::Off;
  store.shapes = {};
  store.corners = {};
  store.unseen = {};
}

// The identifiers that the kernel keeps are small: an object number becomes digits of a larger
// base.
constexpr int base = 3999;

std::vector<int> identifiersOf(int object) {
  std::vector<int> path{object / base % base + 1, object % base + 1};
  if (object >= base * base) path.insert(path.begin(), object / (base * base));
  return path;
}

// Lets what is drawn stand for an object.
template <typename Draw>
void drawFor(int object, Draw&& draw) {
  const std::vector<int> path = object > 0 ? identifiersOf(object) : std::vector<int>();
  for (const int identifier : path) GXPSPK(identifier);
  draw();
  for (std::size_t i = 0; i < path.size(); ++i) GXPPPK();
}

// Draws what was collected, the nearest last. On the screen it can be picked.
void drawCollected() {
  const bool canBePicked = !drawing().isOnPaper;
  if (canBePicked) {
    GXCLSG();
    GXSSGM(true);
    GXOPSG(store.segmentOfDrawing);
  }
  GXPSHT();
  GXRSTR();
  for (const Shape* shape : inDepth())
    drawFor(shape->object, [&] {
      drawShape(std::span(store.corners).subspan(shape->first, shape->count), shape->look);
    });
  std::ranges::stable_sort(store.unseen, {}, [](const UnseenLine& line) { return line.start.z; });
  for (const UnseenLine& line : store.unseen)
    drawFor(line.object, [&] { keepUnseen(line.start, line.end); });
  GXPOPT();
  if (canBePicked) {
    GXCLSG();
    GXSSGM(false);
    GXOPSG(1);
  }
  end();
}

bool isPicking() { return store.mode == PolygonStore::Mode::Picking; }

}  // namespace

bool isHiddenDisplay() { return store.mode == PolygonStore::Mode::Hidden; }
double facetScale() { return store.facetScale; }

void forgetShapes() {
  end();
  GXDLSG(store.segmentOfDrawing);
}

void letPickDrawing() { std::swap(store.segmentOnScreen, store.segmentOfDrawing); }

void putShape(int object, std::span<const SpacePoint> corners, const ShapeLook& look) {
  if (store.mode == PolygonStore::Mode::Off) {
    drawShape(corners, look);
    return;
  }
  const auto first = static_cast<std::uint32_t>(store.corners.size());
  SpacePoint sum;
  for (const SpacePoint& corner : corners) {
    store.corners.push_back(GXTR3D(corner));
    sum = sum + store.corners.back();
  }
  Shape shape{sum.z / static_cast<double>(corners.size()), object, look, first,
              static_cast<std::uint32_t>(corners.size())};
  if (look.fill && isHiddenDisplay())
    shape.look.fill = greyOf(std::span(store.corners).subspan(first));
  if (std::isfinite(shape.depth) && (shape.look.fill || shape.look.edge))
    store.shapes.push_back(shape);
}

Status PVBHID(double resolution) {
  if (isPicking())
    return refuseNow(
        "Hidden display cannot be used when interactive picking in the graphics display is "
        "enabled.");
  store.mode = PolygonStore::Mode::Hidden;
  store.facetScale = resolution > 0 ? std::sqrt(resolution) : 0;
  // In front of the window, and to the right above it.
  const Box& window = drawing().shown;
  const SpacePoint half{window.x.width() / 2, window.y.width() / 2, window.z.width() / 2};
  store.viewer = window.centre() + SpacePoint{0, 0, 5 * half.z};
  store.light = window.centre() + SpacePoint{3 * half.x, 2 * half.y, 2 * half.z};
  return Status::Ok;
}

void PVEHID() {
  if (!isHiddenDisplay()) return;
  fill("Hidden display created using $$$$$$ polygons", store.shapes.size());
  MSGUSE(Level::Information);
  const int colour = GXQCOL();
  loadGreys(greys);
  drawCollected();
  GXSCOL(colour);
}

void letPick(int node, SpacePoint place, SpacePoint otherEnd) {
  constexpr double share = 0.15;
  if (store.mode == PolygonStore::Mode::Off || node <= 0) return;
  store.unseen.push_back({node, GXTR3D(place), GXTR3D(place + share * (otherEnd - place))});
}

Status PVBPCK() {
  if (isHiddenDisplay())
    return refuseNow(
        "Interactive picking in the graphics display cannot be used when hidden display is "
        "enabled.");
  if (!drawing().isOnPaper) store.mode = PolygonStore::Mode::Picking;
  return Status::Ok;
}

void PVEPCK() {
  if (isPicking()) drawCollected();
}

std::vector<int> PVGPID() {
  std::vector<int> objects;
  for (const std::vector<int>& path : GXQPCK()) {
    if (path.size() < 3 || path.front() != store.segmentOnScreen) continue;
    const long long high = path.size() > 3 ? path[1] : 0;
    objects.push_back(
        static_cast<int>((high * base + path[path.size() - 2] - 1) * base + path.back() - 1));
  }
  return objects;
}

}  // namespace korvelt
