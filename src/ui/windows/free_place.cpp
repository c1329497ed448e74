#include "ui/windows/free_place.h"

#include <algorithm>
#include <tuple>
#include <vector>

namespace korvelt {
namespace {

int shared(const ScreenBox& a, const ScreenBox& b) {
  const int width = std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
  const int height = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
  return std::max(0, width) * std::max(0, height);
}

}  // namespace

// The best place touches an edge of the screen or of another window.
ScreenBox freePlace(Desktop& desktop, ScreenBox frame, Prefer preferred) {
  const ScreenBox screen = desktop.screen();
  const std::vector<ScreenBox> others = desktop.frames();
  const int right = std::max(screen.x, screen.x + screen.width - frame.width);
  const int bottom = std::max(screen.y, screen.y + screen.height - frame.height);
  std::vector<int> columns{screen.x, right}, rows{screen.y, bottom};
  for (const ScreenBox& other : others) {
    columns.push_back(std::min(right, other.x + other.width));
    rows.push_back(std::min(bottom, other.y + other.height));
  }

  std::vector<std::tuple<int, int, int>> places;  // what is covered, row, column
  for (const int x : columns)
    for (const int y : rows) {
      int covered = 0;
      for (const ScreenBox& other : others)
        covered += shared({x, y, frame.width, frame.height}, other);
      places.emplace_back(covered, preferred == Prefer::Top ? y : -y, x);
    }
  const auto [covered, row, column] = *std::ranges::min_element(places);
  frame.x = column;
  frame.y = preferred == Prefer::Top ? row : -row;
  return frame;
}

}  // namespace korvelt
