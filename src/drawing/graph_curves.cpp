// The curves of a graph and their entries in the legend.
#include <algorithm>
#include <cmath>

#include "drawing/colours.h"
#include "drawing/graph_parts.h"
#include "graphics/charts/surfaces.h"
#include "graphics/kernel/output.h"

namespace korvelt {
namespace {

constexpr std::size_t mostMarkedPoints = 20;  // beyond them a line has five markers only
constexpr int linePatterns = 4;               // that tell curves apart without colours,
constexpr int lineWidths = 3;                 // each in so many widths

std::vector<double> scaled(std::span<const double> values, Axis axis) {
  std::vector<double> result(values.begin(), values.end());
  if (scaleOf(axis).logarithmic)
    for (double& value : result)
      if (value < GCQUND()) value = std::log10(value);
  return result;
}

// What the user or the display has chosen for a curve, or the next of what tells curves apart.
int lineTypeOf(const Graph& graph, const CurveEntry& entry, std::size_t position, int m) {
  constexpr CurveLine cycle[linePatterns] = {CurveLine::Solid, CurveLine::Dashed, CurveLine::Dotted,
                                             CurveLine::DashDot};
  if (entry.line != CurveLine::Default) return static_cast<int>(entry.line);
  if (position < graph.lineStyles.size() && graph.lineStyles[position] >= 0)
    return graph.lineStyles[position];
  return static_cast<int>(drawing().hasColour ? CurveLine::Solid : cycle[(m - 1) % linePatterns]);
}

// Dots as thin as those of the grid could hardly be seen. Without colours, curves whose pattern has
// come before are wider, until only their markers tell them apart.
int lineWidthOf(int lineType, int m) {
  const int round = drawing().hasColour ? 0 : (m - 1) / linePatterns % lineWidths;
  const int width = (1 + round) * usualLineWidth;
  switch (static_cast<CurveLine>(lineType)) {
    case CurveLine::EndPoints:
      return 6 * width;  // a dot for each point, and nothing else
    case CurveLine::Dotted:
      return 3 * width;
    case CurveLine::DashDot:
      return 2 * width;
    default:
      return width;
  }
}

std::optional<MarkerType> markerOf(const Graph& graph, const CurveEntry& entry,
                                   std::size_t position, int m) {
  constexpr MarkerType cycle[] = {MarkerType::Delta, MarkerType::Plus,  MarkerType::Square,
                                  MarkerType::Nabla, MarkerType::Cross, MarkerType::Diamond,
                                  MarkerType::Circle};
  if (!graph.hasMarkers || !(graph.markerSize > 0)) return std::nullopt;
  int marker = static_cast<int>(entry.marker);
  if (marker < 0 && position < graph.markerStyles.size()) marker = graph.markerStyles[position];
  if (marker < 0 || marker > static_cast<int>(MarkerType::Asterisk)) return cycle[(m - 1) % 7];
  return marker == 0 ? std::nullopt : std::optional(static_cast<MarkerType>(marker));
}

void drawMarkers(std::span<const double> x, std::span<const double> y, MarkerType marker,
                 bool hasLine) {
  if (x.size() <= mostMarkedPoints || !hasLine) {
    GCMRKS(x, y, marker);
    return;
  }
  for (std::size_t i = 0; i < 5; ++i) {
    const std::size_t point = (2 * i + 1) * x.size() / 10 - 1;
    GCMRKS(x.subspan(point, 1), y.subspan(point, 1), marker);
  }
}

ContourLevels usualLevels(std::span<const double> values) {
  const AxisScale scale = linearScale(rangeOf(values).value_or(Range{0, 1}));
  return {scale.limits.low, scale.limits.high, scale.step};
}

void drawField(const Graph& graph, const CurveEntry& entry, const CurveData& data, int lineType,
               std::optional<MarkerType> marker) {
  constexpr std::size_t mostMarkedValues = 40;
  const std::vector<double> x = scaled(data.x, Axis::X), y = scaled(data.y, Axis::Y);
  const bool isSurface = entry.type == CurveType::Surface;
  const std::vector<double> z =
      isSurface ? scaled(data.z, Axis::Z) : std::vector(data.z.begin(), data.z.end());
  const bool isGrid = z.size() == x.size() * y.size();
  const auto side = 2 * static_cast<int>(std::lround(std::sqrt(static_cast<double>(z.size()))));
  const SurfaceGrid grid =
      isGrid ? GCSGRD(x, y, z, 2 * static_cast<int>(x.size()), 2 * static_cast<int>(y.size()))
             : GCSSCT(x, y, z, side, side);
  if (isSurface) {
    if (graph.gridLine != 0) {
      const int colour = GXQCOL();
      GXSCOL(foreground);
      GCSGLN(graph.gridLine);
      GXSCOL(colour);
    }
    GCSURF(grid);
  } else {
    GCCONT(grid, entry.contours.value_or(usualLevels(z)), lineType);
  }
  if (!marker || z.size() > mostMarkedValues) return;
  for (std::size_t i = 0; i < z.size(); ++i) {
    if (isMissing(z[i])) continue;
    const double atX = x[isGrid ? i % x.size() : i], atY = y[isGrid ? i / x.size() : i];
    if (isSurface)
      GCSMRK({atX, atY, z[i]}, *marker);
    else
      GCMRKS({&atX, 1}, {&atY, 1}, *marker);
  }
}

}  // namespace

// Without colours, solid areas would run into each other.
Fill fillOf(const CurveEntry& entry) {
  if (entry.fill == CurveFill::Hatched) return Fill::Hatched;
  return entry.fill == CurveFill::Hollow || !drawing().hasColour ? Fill::Hollow : Fill::Solid;
}

// Each bar reaches half-way to its neighbours.
std::vector<Bar> histogramBars(const CurveData& data) {
  const std::span<const double> x = data.x;
  const std::size_t n = x.size();
  std::vector<Bar> bars(n);
  for (std::size_t i = 0; i < n; ++i) {
    Bar& bar = bars[i];
    bar = {x[i], 1, 0, i < data.y.size() ? data.y[i] : 0};
    if (!data.widths.empty()) {
      bar.width = data.widths[std::min(i, data.widths.size() - 1)];
    } else if (n > 1 && (i == 0 || i == n - 1)) {
      bar.width = i == 0 ? x[1] - x[0] : x[i] - x[i - 1];
    } else if (n > 1) {
      bar.x = (x[i - 1] + 2 * x[i] + x[i + 1]) / 4;
      bar.width = (x[i + 1] - x[i - 1]) / 2;
    }
  }
  return bars;
}

void drawSurfaceBox(const Graph& graph) {
  constexpr double azimuth = 50, elevation = 40, height = 0.5;
  GCSVEW(azimuth, elevation, height);
  for (const Axis axis : {Axis::X, Axis::Y, Axis::Z}) {
    const GraphAxis& options = graph.axes[static_cast<int>(axis)];
    GCSAXS(axis, options.labels, options.title);
  }
}

void drawCurve(const Graph& graph, std::size_t position, std::optional<SpacePoint> legend) {
  const CurveEntry& entry = graph.curves[position];
  const CurveData data = curveData(entry.curve);
  int m = 1;  // its number among the curves that are drawn
  for (std::size_t i = 0; i < position; ++i) m += graph.curves[i].isDrawable;

  GXSCOL(colourOfCurve(m, entry.colour));
  GXSFNT(drawing().selected->font);
  const int lineType = lineTypeOf(graph, entry, position, m);
  const std::optional<MarkerType> marker = markerOf(graph, entry, position, m);
  GXSMKS(graph.markerSize * GCQSCL());

  if (entry.type == CurveType::Points) {
    const std::vector<double> x = scaled(data.x, Axis::X), y = scaled(data.y, Axis::Y);
    if (marker) drawMarkers(x, y, *marker, lineType > 0);
    setLineWidth(lineWidthOf(lineType, m));
    if (lineType > 0) GCPLIN(x, y, lineType);
    if (legend) GCLEGL(*legend, lineType, marker, data.name);
    setLineWidth(usualLineWidth);
  } else if (entry.type == CurveType::Histogram) {
    std::vector<Bar> bars = histogramBars(data);
    const bool hasLogX = scaleOf(Axis::X).logarithmic, hasLogY = scaleOf(Axis::Y).logarithmic;
    for (Bar& bar : bars) {
      if (hasLogX) {
        const double low = std::log10(std::max(bar.x - bar.width / 2, 1E-300));
        const double high = std::log10(bar.x + bar.width / 2);
        bar = {(low + high) / 2, high - low, bar.from, bar.to};
      }
      if (hasLogY) {
        bar.from = scaleOf(Axis::Y).limits.low;
        bar.to = std::log10(bar.to);
      }
    }
    GCBARS(bars, fillOf(entry));
    if (legend) GCLEGB(*legend, fillOf(entry), data.name);
  } else if (entry.type == CurveType::Surface || entry.type == CurveType::Contour) {
    drawField(graph, entry, data, lineType, marker);
  }
}

}  // namespace korvelt
