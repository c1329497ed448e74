// Pie graphs: each pie in a cell of its own.
#include <algorithm>
#include <cmath>

#include "base/keywords.h"
#include "base/messages.h"
#include "base/numbers.h"
#include "drawing/colours.h"
#include "drawing/graph_parts.h"
#include "graphics/charts/pies.h"
#include "graphics/kernel/output.h"

namespace korvelt {
namespace {

constexpr std::size_t mostSegments = 30;

struct Cells {
  int columns, rows;
};

Cells cellsFor(int pies) {
  constexpr Cells few[] = {{1, 1}, {1, 1}, {2, 1}, {2, 2}, {2, 2},
                           {3, 2}, {3, 2}, {3, 3}, {3, 3}, {3, 3}};
  return pies < 10 ? few[pies] : Cells{(pies + 3) / 4, 4};
}

// The cell of the q-th of all pies. A last row that is not full stands in the middle.
Rectangle cellOf(int q, int pies, const Rectangle& room) {
  const auto [columns, rows] = cellsFor(pies);
  const double width = room.x.width() / columns, height = room.y.width() / rows;
  const int row = q / columns, column = q % columns;
  const int inRow = std::min(columns, pies - row * columns);
  const double left = room.x.low + (column + (columns - inRow) / 2.0) * width;
  const double top = room.y.high - row * height;
  return {{left, left + width}, {top - height, top}};
}

std::string numberText(const PieOptions& options, double value, double total) {
  if (!options.labels || !options.numbers) return "";
  const double percent = std::round(1000 * std::abs(value) / total) / 10;
  return options.prefix + (options.percent ? CSDBLT(percent, 3) + '%' : CSDBLT(value, 4));
}

std::string labelText(const PieOptions& options, std::string_view label, double value,
                      double total) {
  if (!options.labels) return "";
  const std::string number = numberText(options, value, total);
  const bool isApart = label.empty() || number.empty() || !options.prefix.empty();
  return std::string(label) + (isApart ? "" : std::string{PVOESC(), 'N'}) + number;
}

void drawPieOf(Graph& graph, std::size_t position, const Rectangle& cell, const Cells& cells) {
  const CurveEntry& entry = graph.curves[position];
  const CurveData data = curveData(entry.curve);
  if (!data.labels.empty() && data.labels.size() != data.x.size()) {
    leaveOut(graph, position, "Number of pie segment labels does not match number of values");
    return;
  }
  double total = 0;
  for (const double value : data.x) total += std::abs(value);
  if (!(total > 0) || !std::isfinite(total)) {
    leaveOut(graph, position, "The pie segment sizes have no sum.");
    return;
  }
  if (data.x.size() > mostSegments) {
    line("The number of segments in a pie cannot be larger than", mostSegments);
    line("Only the first", mostSegments, "segments will be drawn",
         data.name.empty() ? "" : "for pie:", data.name);
    MSGUSE(Level::Note);
  }

  const int exploded =
      graph.pie.explode.empty() ? 0 : CSABBR(graph.pie.explode, std::span(data.labels));

  std::vector<PieSegment> segments;
  for (std::size_t i = 0; i < std::min(data.x.size(), mostSegments); ++i) {
    const int number = static_cast<int>(i) + 1;
    const std::string_view label = data.labels.empty() ? std::string_view() : data.labels[i];
    segments.push_back({data.x[i], labelText(graph.pie, label, data.x[i], total),
                        colourOfCurve(number, usualColour), fillOf(entry), 30 + 15.0 * (number - 1),
                        number == exploded ? 0.04 / cells.rows : 0});
  }
  // Small pies leave more room for texts, and texts shrink with them when they need more.
  const double share = 0.75 - 0.1 * std::min(cells.columns - 1, 3);
  const double half = std::min(cell.x.width(), cell.y.width()) / 2;
  const Cell usual = GXQCHS();
  const double textWidth = pieLabelWidth(segments) * usual.width;
  const double room = cell.x.width() / 2 - share * half;
  const double shrink = std::clamp(room / textWidth, 0.6, 1.0);
  GXSCHS(shrink * usual.width, shrink * usual.height);
  const double radius =
      std::clamp(cell.x.width() / 2 - shrink * textWidth, 0.4 * half, share * half);
  const SpacePoint centre{cell.x.centre(), cell.y.centre() + 0.5 * (1 - share) * radius, 0};

  GXSCOL(foreground);
  drawPie(centre, radius, segments, graph.pie.position, graph.pie.rotated);

  // Long names are smaller.
  const double nameWidth = static_cast<double>(data.name.size()) * usual.width;
  const double size = std::min(1.0, 0.95 * cell.x.width() / nameWidth);
  GXSCHS(size * usual.width, size * usual.height);
  GXPEN2(centre.x, std::max(centre.y - radius - 3 * usual.height, cell.y.low), penUp);
  GXSTAL(0.5, 0);
  GXTEXT(data.name);
  GXSTAL(0, 0);
  GXSCHS(usual.width, usual.height);
}

}  // namespace

void drawPies(Graph& graph, const Rectangle& room) {
  const auto isPie = [](const CurveEntry& e) { return e.isDrawable && e.type == CurveType::Pie2D; };
  const auto pies = static_cast<int>(std::ranges::count_if(graph.curves, isPie));
  int q = 0;
  for (std::size_t i = 0; i < graph.curves.size(); ++i)
    if (isPie(graph.curves[i])) drawPieOf(graph, i, cellOf(q++, pies, room), cellsFor(pies));
}

}  // namespace korvelt
