// Surfaces in a box that is seen from above and from the side.
#include "graphics/charts/surfaces.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "graphics/charts/curves.h"
#include "graphics/kernel/output.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

// The box has sides from -0.5 to 0.5 and a height; it is turned, tilted and fitted to the plot
// area.
struct BoxView {
  SpacePoint towardsViewer{1, 0, 0}, right{0, 1, 0};  // on the floor
  double sine = 0, cosine = 1;                        // of the elevation
  double height = 0.5;
  double scale = 1, shiftX = 0, shiftY = 0;
};
BoxView view;

// A point of the box on the page, before and after it is fitted.
PagePoint seen(SpacePoint p) {
  return {dot(view.right, p), view.cosine * p.z - view.sine * dot(view.towardsViewer, p)};
}
SpacePoint fitted(SpacePoint p) {
  const PagePoint at = seen(p);
  return {view.shiftX + view.scale * at.x, view.shiftY + view.scale * at.y, 0};
}

// A value of an axis as a place along the side of the box.
double along(double value, Axis axis) {
  const Range& limits = scaleOf(axis).limits;
  const double share = (std::clamp(value, limits.low, limits.high) - limits.low) / limits.width();
  return (share - 0.5) * (axis == Axis::Z ? view.height : 1);
}

SpacePoint inBox(SpacePoint values) {
  return {along(values.x, Axis::X), along(values.y, Axis::Y), along(values.z, Axis::Z)};
}

void line(SpacePoint from, SpacePoint to, int lineType) {
  GXPEN3(fitted(from), penUp);
  GXPEN3(fitted(to), lineType);
}

// The sides of the box that are nearer to the viewer.
double nearX() { return view.towardsViewer.x >= 0 ? 0.5 : -0.5; }
double nearY() { return view.towardsViewer.y >= 0 ? 0.5 : -0.5; }

double& coordinate(SpacePoint& p, Axis axis) {
  return axis == Axis::X ? p.x : axis == Axis::Y ? p.y : p.z;
}

// A point at this value of an axis, on the edge of the box where the axis is drawn: the front edges
// of the floor, and the upright edge at the left.
SpacePoint onAxis(double at, Axis axis) {
  SpacePoint p{nearX(), nearY(), -view.height / 2};
  if (axis == Axis::Z) {
    const bool leftIsAtNearX = view.right.x * nearX() < 0;
    (leftIsAtNearX ? p.y : p.x) *= -1;
  }
  coordinate(p, axis) = at;
  return p;
}

struct Label {
  SpacePoint at;
  std::string text;
};

}  // namespace

void GCSVEW(double azimuth, double elevation, double height) {
  const double a = azimuth * degree, e = elevation * degree;
  view = {{std::cos(a), std::sin(a), 0},
          {-std::sin(a), std::cos(a), 0},
          std::sin(e),
          std::cos(e),
          height};
  Rectangle extent{{HUGE_VAL, -HUGE_VAL}, {HUGE_VAL, -HUGE_VAL}};
  for (const double x : {-0.5, 0.5})
    for (const double y : {-0.5, 0.5})
      for (const double z : {-height / 2, height / 2}) {
        const PagePoint p = seen({x, y, z});
        extent.x = {std::min(extent.x.low, p.x), std::max(extent.x.high, p.x)};
        extent.y = {std::min(extent.y.low, p.y), std::max(extent.y.high, p.y)};
      }
  // The labels of the axes need room around the box.
  Rectangle area = plotArea();
  const auto [width, letterHeight] = GXQCHS();
  area.x = {area.x.low + 8 * width, area.x.high - 8 * width};
  area.y = {area.y.low + 3 * letterHeight, area.y.high};
  view.scale = std::min(area.x.width() / extent.x.width(), area.y.width() / extent.y.width());
  view.shiftX = area.x.centre() - view.scale * extent.x.centre();
  view.shiftY = area.y.centre() - view.scale * extent.y.centre();
}

void GCSAXS(Axis axis, LabelForm form, std::string_view title) {
  const double end = axis == Axis::Z ? view.height / 2 : 0.5;
  const SpacePoint from = fitted(onAxis(-end, axis)), to = fitted(onAxis(end, axis));
  line(onAxis(-end, axis), onAxis(end, axis), penDown);

  // Texts stand on the side of the axis that looks away from the box.
  SpacePoint outward = unit({from.y - to.y, to.x - from.x, 0});
  const SpacePoint middle = 0.5 * (from + to);
  if (dot(outward, middle - fitted({})) < 0) outward = -1 * outward;
  const auto [width, height] = GXQCHS();
  const auto write = [&, h = height](SpacePoint at, double cells, double share,
                                     std::string_view text) {
    const SpacePoint place = at + cells * h * outward;
    GXPEN2(place.x, place.y + (outward.y - 1) * h / 4, penUp);
    GXSTAL(share, 0);
    GXTEXT(text);
    GXSTAL(0, 0);
  };
  const double share = outward.x > 0.3 ? 0 : outward.x < -0.3 ? 1 : 0.5;

  for (const double value : ticks(scaleOf(axis))) {
    const SpacePoint at = fitted(onAxis(along(value, axis), axis));
    GXPEN3(at, penUp);
    GXPEN3(at + 0.3 * height * outward, penDown);
  }
  const std::vector<double> all = labelledTicks(scaleOf(axis), form);
  const double step = length(to - from) / std::max<double>(1, static_cast<double>(all.size()) - 1);
  int every = 1;
  for (const int more : {2, 5, 10, 20, 50, 100})
    if (every * step < 1.2 * height) every = more;
  const std::vector<double> some = everyTick(scaleOf(axis), all, every);
  const std::vector<std::string> texts = tickLabels(scaleOf(axis), some, form);
  std::size_t longest = 0;
  for (std::size_t i = 0; i < some.size(); ++i) {
    write(fitted(onAxis(along(some[i], axis), axis)), 0.8, share, texts[i]);
    longest = std::max(longest, texts[i].size());
  }
  const double labels = static_cast<double>(longest) * width / height;
  if (axis == Axis::Z) setTextAngle(90);
  write(middle, 1.8 + labels * std::abs(outward.x), axis == Axis::Z ? 0.5 : share, title);
  setTextAngle(0);
}

void GCSGLN(int lineType) {
  const double floor = -view.height / 2, farX = -nearX(), farY = -nearY();
  for (const double value : ticks(scaleOf(Axis::X))) {
    const double x = along(value, Axis::X);
    line({x, nearY(), floor}, {x, farY, floor}, lineType);
    line({x, farY, floor}, {x, farY, -floor}, lineType);
  }
  for (const double value : ticks(scaleOf(Axis::Y))) {
    const double y = along(value, Axis::Y);
    line({nearX(), y, floor}, {farX, y, floor}, lineType);
    line({farX, y, floor}, {farX, y, -floor}, lineType);
  }
  for (const double value : ticks(scaleOf(Axis::Z))) {
    const double z = along(value, Axis::Z);
    line({nearX(), farY, z}, {farX, farY, z}, lineType);
    line({farX, nearY(), z}, {farX, farY, z}, lineType);
  }
}

// Cells are painted from the far side to the near one, each over those behind it.
void GCSURF(const SurfaceGrid& grid) {
  const int ink = GXQCOL();
  const auto point = [&](int column, int row) {
    const double x = grid.x.low + grid.x.width() * column / (grid.columns - 1);
    const double y = grid.y.low + grid.y.width() * row / (grid.rows - 1);
    return fitted(inBox({x, y, grid.at(column, row)}));
  };
  const int columns = grid.columns - 1, rows = grid.rows - 1;
  for (int i = 0; i < columns; ++i)
    for (int j = 0; j < rows; ++j) {
      const int column = nearX() > 0 ? i : columns - 1 - i, row = nearY() > 0 ? j : rows - 1 - j;
      const std::array<SpacePoint, 4> corners{point(column, row), point(column + 1, row),
                                              point(column + 1, row + 1), point(column, row + 1)};
      if (!std::isfinite(corners[0].y + corners[1].y + corners[2].y + corners[3].y))
        continue;  // a value is missing
      GXSCOL(0);
      GXFA3D(corners);
      GXSCOL(ink);
      fillArea(corners, Fill::Hollow);
    }
}

void GCSMRK(SpacePoint at, MarkerType marker) {
  GXPEN3(fitted(inBox(at)), penUp);
  GXMARK(marker);
}

}  // namespace korvelt
