#include "graphics/charts/curves.h"

#include <algorithm>
#include <cmath>

#include "graphics/charts/axes.h"
#include "graphics/kernel/clipping.h"
#include "graphics/kernel/output.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

constexpr double hatchSpacing = 0.5;  // cell heights between the lines
constexpr int ink = 1;

PagePoint place(double x, double y) {
  return {chartPosition(x, Axis::X), chartPosition(y, Axis::Y)};
}

void outline(std::span<const SpacePoint> corners) {
  GXPEN3(corners.back(), penUp);
  for (const SpacePoint& corner : corners) GXPEN3(corner, penDown);
}

// Parallel lines, where they run inside the area by the even-odd rule.
void hatch(std::span<const SpacePoint> corners, double degrees) {
  const double angle = degrees * degree;
  const SpacePoint along{std::cos(angle), std::sin(angle), 0}, up{-along.y, along.x, 0};
  const double spacing = hatchSpacing * GXQCHS().height;
  double low = HUGE_VAL, high = -HUGE_VAL;
  for (const SpacePoint& corner : corners) {
    low = std::min(low, dot(corner, up));
    high = std::max(high, dot(corner, up));
  }
  if (!(spacing > 0) || !(high - low < 10000 * spacing)) return;
  std::vector<double> crossings;
  for (double height = spacing * std::ceil(low / spacing); height < high; height += spacing) {
    crossings.clear();
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const SpacePoint &a = corners[i], &b = corners[(i + 1) % corners.size()];
      const double fromA = height - dot(a, up), fromB = height - dot(b, up);
      if ((fromA > 0) == (fromB > 0)) continue;
      const double t = fromA / (fromA - fromB);
      crossings.push_back((1 - t) * dot(a, along) + t * dot(b, along));
    }
    std::ranges::sort(crossings);
    for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
      GXPEN3(crossings[i] * along + height * up, penUp);
      GXPEN3(crossings[i + 1] * along + height * up, penDown);
    }
  }
}

std::array<SpacePoint, 4> corners(const Rectangle& r) {
  return {{{r.x.low, r.y.low}, {r.x.high, r.y.low}, {r.x.high, r.y.high}, {r.x.low, r.y.high}}};
}

void writeEntry(SpacePoint at, std::string_view text) {
  GXPEN2(at.x + legendSampleCells * GXQCHS().width, at.y, penUp);
  GXTEXT(text);
}

}  // namespace

void GCPLIN(std::span<const double> x, std::span<const double> y, int lineType) {
  const Rectangle area = plotArea();
  for (std::size_t i = 1; i < x.size(); ++i) {
    if (isMissing(x[i - 1]) || isMissing(y[i - 1]) || isMissing(x[i]) || isMissing(y[i])) continue;
    PagePoint a = place(x[i - 1], y[i - 1]), b = place(x[i], y[i]);
    const PagePoint start = a;
    if (!clipLine(area, a, b)) continue;
    const bool goesOn = i > 1 && a == start && !isMissing(x[i - 2]) && !isMissing(y[i - 2]);
    if (!goesOn) GXPEN2(a.x, a.y, penUp);
    GXPEN2(b.x, b.y, lineType);
  }
}

void GCMRKS(std::span<const double> x, std::span<const double> y, MarkerType marker) {
  constexpr double rounding = 1E-9;  // of points at the end of an axis
  Rectangle area = plotArea();
  area = {{area.x.low - rounding, area.x.high + rounding},
          {area.y.low - rounding, area.y.high + rounding}};
  for (std::size_t i = 0; i < x.size(); ++i) {
    if (isMissing(x[i]) || isMissing(y[i])) continue;
    const PagePoint at = place(x[i], y[i]);
    if (!isInside(area, at)) continue;
    GXPEN2(at.x, at.y, penUp);
    GXMARK(marker);
  }
}

void fillArea(std::span<const SpacePoint> corners, Fill fill, double degrees) {
  const int colour = GXQCOL();
  if (fill == Fill::Solid) {
    GXFA3D(corners);
    GXSCOL(ink);
  }
  if (fill == Fill::Hatched) hatch(corners, degrees);
  outline(corners);
  GXSCOL(colour);
}

void GCBARS(std::span<const Bar> bars, Fill fill) {
  const Rectangle area = plotArea();
  for (const Bar& bar : bars) {
    if (isMissing(bar.x) || isMissing(bar.width) || isMissing(bar.to)) continue;
    const auto inside = [](double a, double b, const Range& range) {
      return Range{std::clamp(std::min(a, b), range.low, range.high),
                   std::clamp(std::max(a, b), range.low, range.high)};
    };
    const Rectangle shown{
        inside(chartPosition(bar.x - bar.width / 2, Axis::X),
               chartPosition(bar.x + bar.width / 2, Axis::X), area.x),
        inside(chartPosition(bar.from, Axis::Y), chartPosition(bar.to, Axis::Y), area.y)};
    if (shown.x.width() > 0) fillArea(corners(shown), fill);
  }
}

void GCLEGL(SpacePoint at, int lineType, std::optional<MarkerType> marker, std::string_view text) {
  const Cell cell = GXQCHS();
  const double middle = at.y + cell.height / 4;  // of the capitals
  if (lineType > 0) {
    GXPEN2(at.x, middle, penUp);
    GXPEN2(at.x + 3 * cell.width, middle, lineType);
  }
  if (marker) {
    GXPEN2(at.x + 1.5 * cell.width, middle, penUp);
    GXMARK(*marker);
  }
  writeEntry(at, text);
}

void GCLEGB(SpacePoint at, Fill fill, std::string_view text) {
  const Cell cell = GXQCHS();
  fillArea(corners({{at.x, at.x + 3 * cell.width}, {at.y, at.y + cell.height / 2}}), fill);
  writeEntry(at, text);
}

}  // namespace korvelt
