#include "drawing/view.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "drawing/state.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

bool canChange(std::string_view routine) {
  return !lacks(Need::NoDisplayDrawn, routine) && !lacks(Need::DisplaySelected, routine);
}

void showWindow(const Box& window) {
  NamedDisplay& display = *drawing().selected;
  display.window = window;
  selectDisplay(display);
}

// Turns the view; the middle of the display's contents keeps its place on the page.
template <typename Turn>
void turnView(Turn&& turn) {
  NamedDisplay& display = *drawing().selected;
  const SpacePoint before = GXTR3D(display.centre);
  turn();
  Box window = display.window;
  moveBox(window, GXTR3D(display.centre) - before);
  showWindow(window);
}

void rotate(SpacePoint degrees) {
  if (!std::isfinite(degrees.x + degrees.y + degrees.z)) return;
  GXROTA(degrees.x, 1);
  GXROTA(degrees.y, 2);
  GXROTA(degrees.z, 3);
}

void rotateOnScreen(SpacePoint degrees) {
  GXSTRM(Compose::Screen);
  rotate(-1 * degrees);
  GXSTRM(Compose::Model);
}

SpacePoint inWorld(PagePoint p) { return GXW2VP({p.x, p.y, 0.5}); }

}  // namespace

bool PVWZOM(Zoom direction, PagePoint a, PagePoint b) {
  constexpr double smallestShare = 0.001;
  if (!canChange("PVWZOM")) return false;
  const Rectangle page = scaledViewport(*drawing().selected);
  const Box& window = drawing().selected->window;
  const double shareX = std::abs(b.x - a.x) / page.x.width();
  const double shareY = std::abs(b.y - a.y) / page.y.width();
  if (!(shareX >= smallestShare && shareY >= smallestShare)) {
    say(Level::WarningInBox, "Zoom points are too close to each other.");
    return false;
  }
  const PagePoint middle{(a.x + b.x) / 2, (a.y + b.y) / 2};
  SpacePoint centre;
  double size;
  if (direction == Zoom::In) {
    const SpacePoint diagonal = inWorld(b) - inWorld(a);
    size = std::max(std::abs(diagonal.x), std::abs(diagonal.y));
    centre = inWorld(middle);
  } else {
    size = std::max(window.x.width() / shareX, window.y.width() / shareY);
    centre = window.centre();
    centre.x -= (middle.x - page.x.centre()) / page.x.width() * size;
    centre.y -= (middle.y - page.y.centre()) / page.y.width() * size;
  }
  const double half = size / 2;
  showWindow({{centre.x - half, centre.x + half}, {centre.y - half, centre.y + half}, window.z});
  return true;
}

bool PVWPAN(PagePoint from, PagePoint to) {
  if (!canChange("PVWPAN")) return false;
  const SpacePoint way = inWorld(to) - inWorld(from);
  Box window = drawing().selected->window;
  moveBox(window, {-way.x, -way.y, 0});
  showWindow(window);
  return true;
}

void centreView(std::span<const SpacePoint> points) {
  if (!canChange("centreView") || points.empty()) return;
  Extent seen;
  for (const SpacePoint& point : points) seen.add(GXTR3D(point), true);
  Box window = drawing().selected->window;
  const SpacePoint way = seen.all().centre() - window.centre();
  moveBox(window, {way.x, way.y, 0});
  showWindow(window);
}

bool PVWFRA() {
  if (!canChange("PVWFRA")) return false;
  Box window = drawing().selected->frame;
  moveBox(window, GXTR3D(window.centre()) - window.centre());
  showWindow(window);
  return true;
}

bool PVWROT(TurnAbout axes, SpacePoint degrees) {
  if (!canChange("PVWROT")) return false;
  turnView([&] { axes == TurnAbout::ModelAxes ? rotate(degrees) : rotateOnScreen(degrees); });
  return true;
}

bool lookFrom(SpacePoint eye) {
  if (!canChange("PVSPOS")) return false;
  const double flat = std::hypot(eye.x, eye.y);
  const double azimuth = flat > 0 ? std::atan2(eye.y, eye.x) * degreesPerRadian + 90 : 0;
  const double elevation = flat > 0 || eye.z != 0 ? std::atan2(eye.z, flat) * degreesPerRadian : 0;
  turnView([&] {
    GXRSTR();
    rotateOnScreen({90, 0, 0});
    rotateOnScreen({0, azimuth, 0});
    rotateOnScreen({-elevation, 0, 0});
  });
  return true;
}

bool turnTo(SpacePoint angles) {
  if (!canChange("PVSPOS")) return false;
  turnView([&] {
    GXRSTR();
    rotateOnScreen(angles);
  });
  return true;
}

}  // namespace korvelt
