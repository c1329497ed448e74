// The layout of graphs: titles at the top, then the plot area, the legend and the plot texts below
// it or to its right.
#include "drawing/graph.h"

#include <algorithm>

#include "base/refusal.h"
#include "drawing/graph_parts.h"
#include "graphics/charts/surfaces.h"
#include "graphics/kernel/output.h"

namespace korvelt {
namespace {

constexpr double titleSize = 1.25;      // of other texts
constexpr double legendSpacing = 1.05;  // cell heights from line to line
constexpr std::size_t mostBelow = 8;    // lines of texts that stand below the plot area
constexpr double leastShare = 0.33;     // of the page for the plot area; texts shrink before it

// The texts around the plot area, in cells.
struct Surroundings {
  std::vector<std::string> titles;
  std::size_t legendLines = 0, legendWidth = 0, textWidth = 0;
  bool isBelow = false;  // legend and texts; otherwise to the right
};

struct Layout {
  Rectangle plotArea;
  SpacePoint legend, texts;  // lower left corners of their first lines
};

bool isField(const Graph& graph) {
  const CurveType type = graph.curves.front().type;
  return type == CurveType::Surface || type == CurveType::Contour;
}

bool hasLegend(const CurveEntry& entry) {
  return entry.isDrawable && !curveData(entry.curve).name.empty();
}

std::vector<std::string> titleBlock() {
  std::vector<std::string> titles;
  for (const std::string& title : drawing().titles)
    if (!title.empty()) titles.push_back(title);
  return titles;
}

Surroundings measure(const Graph& graph) {
  Surroundings s{.titles = titleBlock()};
  if (!graph.legendTitle.empty() && !isField(graph)) s.legendLines = 1;
  s.legendWidth = s.legendLines * graph.legendTitle.size();
  for (const CurveEntry& entry : graph.curves) {
    if (isField(graph) || !hasLegend(entry)) continue;
    ++s.legendLines;
    s.legendWidth = std::max(s.legendWidth, curveData(entry.curve).name.size() + legendSampleCells);
  }
  for (const std::string& text : graph.texts) s.textWidth = std::max(s.textWidth, text.size());
  s.isBelow = s.legendLines < mostBelow && graph.texts.size() <= mostBelow;
  return s;
}

double titleHeight(const Surroundings& s, double cellHeight) {
  if (s.titles.empty()) return 0;
  return titleSize * (static_cast<double>(s.titles.size()) + 1.5) * cellHeight;
}

// Where everything stands with the present size of texts; nothing when they leave too little room.
std::optional<Layout> layOut(const Graph& graph, const Surroundings& s) {
  const auto [width, height] = GXQCHS();
  const Box& page = drawing().shown;
  const bool adjusts = graph.margins == Margins::Adjust;
  const double texts = static_cast<double>(std::max(s.legendWidth, s.textWidth)) * width;
  const auto legendLines = static_cast<double>(s.legendLines);
  const auto textLines = static_cast<double>(graph.texts.size());
  const double lines = std::max(legendLines, textLines);
  const bool hasTexts = lines > 0;
  const double xTitle = adjusts && graph.axes[0].title.empty() ? 0 : height;

  Layout l;
  l.plotArea.x.low = page.x.low + (adjusts && graph.axes[1].title.empty() ? 2 : 4) * height;
  l.plotArea.x.high = page.x.high - 5 * width;
  if (hasTexts && !s.isBelow)
    l.plotArea.x.high = adjusts ? l.plotArea.x.high - texts - 4 * width : page.x.high - 26 * width;
  l.plotArea.y.high = page.y.high - 2 * height - titleHeight(s, height);
  l.plotArea.y.low = page.y.low + 2 * height + xTitle;
  if (hasTexts && s.isBelow) l.plotArea.y.low += adjusts ? (lines + 2) * height : 9 * height;

  const double textWidth = static_cast<double>(s.textWidth) * width;
  if (s.isBelow) {
    l.legend = {page.x.low + 3 * width, l.plotArea.y.low - 3.5 * height - xTitle};
    l.texts = {page.x.high - textWidth - 3 * width, l.legend.y};
    const double legendEnd = l.legend.x + static_cast<double>(s.legendWidth + 3) * width;
    if (s.legendLines > 0 && s.textWidth > 0 && legendEnd > l.texts.x) return std::nullopt;
  } else {
    l.legend = l.texts = {l.plotArea.x.high + 3 * width, l.plotArea.y.high - height};
    if (s.legendLines > 0) l.texts.y -= (legendLines + 1) * 1.1 * height;
  }
  const double lastLine = s.isBelow              ? page.y.low
                          : !graph.texts.empty() ? l.texts.y - textLines * height
                                                 : l.legend.y - legendLines * height;
  const bool hasRoom = l.plotArea.x.width() >= leastShare * page.x.width() &&
                       l.plotArea.y.width() >= leastShare * page.y.width() &&
                       lastLine >= page.y.low;
  return hasRoom ? std::optional(l) : std::nullopt;
}

// The layout with texts as large as they can be. In a small window they shrink.
std::optional<Layout> layOutWithRoom(const Graph& graph, const Surroundings& s) {
  constexpr int mostAttempts = 10;
  const double factor = drawing().selected->characterFactor;
  double tried = factor;
  for (int attempt = 0; attempt <= mostAttempts; ++attempt) {
    if (const std::optional<Layout> layout = layOut(graph, s)) return layout;
    if (attempt == 0) say(Level::Note, "Viewport is too small - adjusting character size.");
    setTextSize(tried *= 0.8);
  }
  say(Level::Warning, "Viewport is too small - adjustment of character size failed.");
  setTextSize(factor);
  return std::nullopt;
}

// The lines stand one below the other, in the middle; long ones are smaller.
void drawTitles(const std::vector<std::string>& titles, double firstBaseline) {
  const Cell usual = GXQCHS();
  const double widest = static_cast<double>(CsArrMaxLen(titles)) * usual.width;
  const double size = std::min(titleSize, 0.95 * drawing().shown.x.width() / widest);
  GXSCHS(size * usual.width, size * usual.height);
  GXSTAL(0.5, 0);
  for (const std::string& title : titles) {
    GXPEN2(drawing().shown.x.centre(), firstBaseline, penUp);
    GXTEXT(title);
    firstBaseline -= titleSize * usual.height;
  }
  GXSTAL(0, 0);
  GXSCHS(usual.width, usual.height);
}

void drawFrame(SpacePoint firstLine, std::size_t widthInCells, double lines) {
  const auto [width, height] = GXQCHS();
  const double texts = wideLetters * static_cast<double>(widthInCells) * width;
  GCFRAM({{firstLine.x - width, firstLine.x + texts + width},
          {firstLine.y - (lines - 0.5) * height, firstLine.y + height}});
}

void drawTexts(const std::vector<std::string>& texts, std::size_t width, SpacePoint firstLine) {
  if (texts.empty()) return;
  drawFrame(firstLine, width, static_cast<double>(texts.size()));
  for (const std::string& text : texts) {
    GXPEN3(firstLine, penUp);
    GXTEXT(text);
    firstLine.y -= GXQCHS().height;
  }
}

void drawAxes(const Graph& graph) {
  for (const Axis axis : {Axis::X, Axis::Y}) {
    const GraphAxis& options = graph.axes[static_cast<int>(axis)];
    GCAXIS(axis);
    GCLINL(options.labels);
    if (graph.gridLine != 0) GCLING(graph.gridLine);
    GCATIT(options.title);
  }
}

void drawCurves(const Graph& graph, const Surroundings& s, SpacePoint legend) {
  const SpacePoint firstLine = legend;
  const double spacing = legendSpacing * GXQCHS().height;
  if (!graph.legendTitle.empty() && s.legendLines > 0) {
    GXPEN3(legend, penUp);
    GXTEXT(graph.legendTitle);
    legend.y -= spacing;
  }
  for (std::size_t i = 0; i < graph.curves.size(); ++i) {
    if (!graph.curves[i].isDrawable) continue;
    const bool isInLegend = s.legendLines > 0 && hasLegend(graph.curves[i]);
    drawCurve(graph, i, isInLegend ? std::optional(legend) : std::nullopt);
    if (isInLegend) legend.y -= spacing;
  }
  GXSCOL(foreground);
  if (s.legendLines > 0)
    drawFrame(firstLine, s.legendWidth,
              (static_cast<double>(s.legendLines) - 0.5) * legendSpacing + 0.5);
}

void drawPieGraph(Graph& graph) {
  const Box& page = drawing().shown;
  const Surroundings s{.titles = titleBlock()};
  // Large titles shrink to half of the page.
  const double excess = 2 * titleHeight(s, GXQCHS().height) / page.y.width();
  if (excess > 1) setTextSize(drawing().selected->characterFactor / excess);
  const auto [width, height] = GXQCHS();
  drawTitles(s.titles, page.y.high - 2 * height);
  drawPies(graph, {{page.x.low + 2 * width, page.x.high - 2 * width},
                   {page.y.low + height, page.y.high - height - titleHeight(s, height)}});
}

}  // namespace

Status PVDGRA() {
  if (lacks(Need::GraphDrawn, "PVDGRA")) return Status::Failed;
  Graph& graph = selectedGraph();
  GXSCOL(foreground);
  GXSFNT(drawing().selected->font);

  checkCurves(graph);
  if (std::ranges::none_of(graph.curves, &CurveEntry::isDrawable))
    return refuseNow("There is no graph with legal data. No display has been performed.");
  if (graph.curves.front().type == CurveType::Pie2D) {
    drawPieGraph(graph);
    return Status::Ok;
  }

  const bool isSurface = graph.curves.front().type == CurveType::Surface;
  for (const Axis axis : {Axis::X, Axis::Y, Axis::Z}) {
    if (axis == Axis::Z && !isSurface) continue;
    const std::optional<AxisScale> scale = graphScale(graph, axis);
    if (!scale) return Status::Failed;
    GCSCAL(*scale, axis);
  }
  if (!hasCurvesInside(graph)) return Status::Failed;
  const Surroundings surroundings = measure(graph);
  const std::optional<Layout> layout = layOutWithRoom(graph, surroundings);
  if (!layout) return Status::Failed;

  GCAREA(layout->plotArea.x, Axis::X);
  GCAREA(layout->plotArea.y, Axis::Y);
  drawTitles(surroundings.titles, drawing().shown.y.high - 3 * GXQCHS().height);
  drawTexts(graph.texts, surroundings.textWidth, layout->texts);
  if (isSurface)
    drawSurfaceBox(graph);
  else
    drawAxes(graph);
  drawCurves(graph, surroundings, layout->legend);
  return Status::Ok;
}

}  // namespace korvelt
