// Contours by marching squares.
#include <algorithm>
#include <cmath>
#include <map>

#include "graphics/charts/curves.h"
#include "graphics/charts/surfaces.h"

namespace korvelt {
namespace {

// Points where a contour crosses an edge of the grid, by the number of the edge: two for each grid
// point, the one to the right and the one upwards.
class Contour {
 public:
  Contour(const SurfaceGrid& grid, double level) : grid_(grid), level_(level) {
    for (int row = 0; row + 1 < grid.rows; ++row)
      for (int column = 0; column + 1 < grid.columns; ++column) crossCell(column, row);
  }

  // Pieces that meet are drawn as one line.
  void draw(int lineType) {
    for (bool closedOnes : {false, true})
      for (auto& [edge, neighbours] : links_)
        if (closedOnes ? !neighbours.empty() : neighbours.size() == 1) drawFrom(edge, lineType);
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
    const double mean = (grid_.at(column, row) + grid_.at(column + 1, row) +
                         grid_.at(column + 1, row + 1) + grid_.at(column, row + 1)) /
                        4;
    const bool firstIsJoined = (mean > level_) == corners[0];
    link(edges[0], edges[firstIsJoined ? 1 : 3]);
    link(edges[2], edges[firstIsJoined ? 3 : 1]);
  }

  void drawFrom(int edge, int lineType) {
    std::vector<double> x, y;
    const auto add = [&](int at) {
      const int point = at / 2, column = point % grid_.columns, row = point / grid_.columns;
      const bool isUp = at % 2 == 1;
      const double from = grid_.at(column, row), to = grid_.at(column + !isUp, row + isUp);
      const double share = (level_ - from) / (to - from);
      x.push_back(grid_.x.low +
                  grid_.x.width() * (column + (isUp ? 0 : share)) / (grid_.columns - 1));
      y.push_back(grid_.y.low + grid_.y.width() * (row + (isUp ? share : 0)) / (grid_.rows - 1));
    };
    add(edge);
    while (!links_[edge].empty()) {
      const int next = links_[edge].back();
      links_[edge].pop_back();
      std::erase(links_[next], edge);
      add(edge = next);
    }
    GCPLIN(x, y, lineType);
  }

  const SurfaceGrid& grid_;
  const double level_;
  std::map<int, std::vector<int>> links_;
};

}  // namespace

void GCCONT(const SurfaceGrid& grid, const ContourLevels& levels, int lineType) {
  constexpr int mostLevels = 1000;
  const double count = std::floor((levels.highest - levels.lowest) / levels.step + 1E-6);
  if (!(count >= 0 && count <= mostLevels) || lineType < 1) return;
  for (int i = 0; i <= static_cast<int>(count); ++i)
    Contour(grid, levels.lowest + i * levels.step).draw(lineType);
}

}  // namespace korvelt
