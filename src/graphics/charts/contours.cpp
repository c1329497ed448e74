// Contours by marching squares.
#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "base/messages.h"
#include "graphics/charts/curves.h"
#include "graphics/charts/surfaces.h"
#include "graphics/kernel/output.h"

namespace korvelt {
namespace {

struct Line {
  std::vector<double> x, y;
};

// Points where a contour crosses an edge of the grid, by the number of the edge: two for each grid
// point, the one to the right and the one upwards.
class Contour {
 public:
  Contour(const SurfaceGrid& grid, double level) : grid_(grid), level_(level) {
    for (int row = 0; row + 1 < grid.rows; ++row)
      for (int column = 0; column + 1 < grid.columns; ++column) crossCell(column, row);
  }

  // Pieces that meet are one line.
  std::vector<Line> lines() {
    std::vector<Line> all;
    for (const bool closedOnes : {false, true})
      for (auto& [edge, neighbours] : links_)
        if (closedOnes ? !neighbours.empty() : neighbours.size() == 1)
          all.push_back(lineFrom(edge));
    return all;
  }

 private:
  int edgeRight(int column, int row) const { return 2 * (row * grid_.columns + column); }
  int edgeUp(int column, int row) const { return edgeRight(column, row) + 1; }
  bool isAbove(int column, int row) const { return grid_.at(column, row) > level_; }

  void link(int a, int b) {
    links_[a].push_back(b);
    links_[b].push_back(a);
  }

  void crossCell(int column, int row) {
    const double mean = (grid_.at(column, row) + grid_.at(column + 1, row) +
                         grid_.at(column + 1, row + 1) + grid_.at(column, row + 1)) /
                        4;
    if (!std::isfinite(mean)) return;  // a value is missing
    const bool corners[] = {isAbove(column, row), isAbove(column + 1, row),
                            isAbove(column + 1, row + 1), isAbove(column, row + 1)};
    const int edges[] = {edgeRight(column, row), edgeUp(column + 1, row),
                         edgeRight(column, row + 1), edgeUp(column, row)};
    int crossed[4], count = 0;
    for (int i = 0; i < 4; ++i)
      if (corners[i] != corners[(i + 1) % 4]) crossed[count++] = edges[i];
    if (count == 2) link(crossed[0], crossed[1]);
    if (count < 4) return;
    // A saddle: the corners that are on the side of the mean are joined.
    const bool firstIsJoined = (mean > level_) == corners[0];
    link(edges[0], edges[firstIsJoined ? 1 : 3]);
    link(edges[2], edges[firstIsJoined ? 3 : 1]);
  }

  Line lineFrom(int edge) {
    Line line;
    const auto add = [&](int at) {
      const int point = at / 2, column = point % grid_.columns, row = point / grid_.columns;
      const bool isUp = at % 2 == 1;
      const double from = grid_.at(column, row), to = grid_.at(column + !isUp, row + isUp);
      const double share = (level_ - from) / (to - from);
      line.x.push_back(grid_.x.low +
                       grid_.x.width() * (column + (isUp ? 0 : share)) / (grid_.columns - 1));
      line.y.push_back(grid_.y.low +
                       grid_.y.width() * (row + (isUp ? share : 0)) / (grid_.rows - 1));
    };
    add(edge);
    while (!links_[edge].empty()) {
      const int next = links_[edge].back();
      links_[edge].pop_back();
      std::erase(links_[next], edge);
      add(edge = next);
    }
    return line;
  }

  const SurfaceGrid& grid_;
  const double level_;
  std::map<int, std::vector<int>> links_;
};

// Writes the level on a line where there is room, over the line and away from other labels.
void labelLine(const Line& line, const std::string& level, std::vector<Rectangle>& labels) {
  const auto [cellWidth, cellHeight] = GXQCHS();
  const double halfWidth = cellWidth * (static_cast<double>(level.size()) + 1) / 2;
  const double halfHeight = 0.4 * cellHeight;
  const Rectangle area = plotArea();
  const auto isFree = [&](const Rectangle& box) {
    const auto overlaps = [&](const Rectangle& other) {
      return box.x.low < other.x.high && other.x.low < box.x.high && box.y.low < other.y.high &&
             other.y.low < box.y.high;
    };
    return box.x.low > area.x.low && box.x.high < area.x.high && box.y.low > area.y.low &&
           box.y.high < area.y.high && std::ranges::none_of(labels, overlaps);
  };
  for (const double share : {0.5, 0.35, 0.65, 0.2, 0.8}) {
    const auto i = static_cast<std::size_t>(share * static_cast<double>(line.x.size()));
    const SpacePoint at{chartPosition(line.x[i], Axis::X), chartPosition(line.y[i], Axis::Y), 0};
    const Rectangle box{{at.x - halfWidth, at.x + halfWidth},
                        {at.y - halfHeight, at.y + halfHeight}};
    if (!isFree(box)) continue;
    labels.push_back(box);
    const int colour = GXQCOL();
    GXSCOL(0);
    GXFA3D(std::array<SpacePoint, 4>{{{box.x.low, box.y.low},
                                      {box.x.high, box.y.low},
                                      {box.x.high, box.y.high},
                                      {box.x.low, box.y.high}}});
    GXSCOL(colour);
    GXPEN2(at.x, at.y - cellHeight / 4, penUp);
    GXSTAL(0.5, 0);
    GXTEXT(level);
    GXSTAL(0, 0);
    return;
  }
}

}  // namespace

void GCCONT(const SurfaceGrid& grid, const ContourLevels& levels, int lineType) {
  constexpr int mostLevels = 1000;
  const double count = std::floor((levels.highest - levels.lowest) / levels.step + 1E-6);
  if (lineType < 1) return;
  if (!(count >= 0 && count <= mostLevels) || !std::isfinite(levels.step)) {
    say(Level::Note, "Contours can be drawn at", mostLevels, "levels at the most. None are shown.");
    return;
  }
  std::vector<double> values;
  for (int i = 0; i <= static_cast<int>(count); ++i)
    values.push_back(levels.lowest + i * levels.step);
  const std::vector<std::string> texts =
      tickLabels({{}, std::abs(levels.step)}, values, LabelForm::Automatic);

  std::vector<std::vector<Line>> lines;
  for (const double value : values) {
    lines.push_back(Contour(grid, value).lines());
    for (const Line& line : lines.back()) GCPLIN(line.x, line.y, lineType);
  }
  if (std::ranges::all_of(lines, &std::vector<Line>::empty))
    say(Level::Note, "No value lies at one of the levels for which contours were asked.");
  // The texts come last, so that no line crosses them.
  std::vector<Rectangle> labels;
  for (std::size_t i = 0; i < lines.size(); ++i)
    for (const Line& line : lines[i]) {
      constexpr std::size_t shortLine = 6;
      if (line.x.size() >= shortLine) labelLine(line, texts[i], labels);
    }
}

}  // namespace korvelt
