#include "graphics/charts/pies.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "graphics/kernel/output.h"

namespace korvelt {
namespace {

constexpr double fullTurn = 2 * std::numbers::pi;
constexpr double labelDistance = 2.5;          // cells between a pie and its labels
constexpr double smoothStep = fullTurn / 120;  // 3 degrees

struct Slice {
  SpacePoint centre;
  double radius, from, to;  // angles from the top, clockwise
  double middle() const { return (from + to) / 2; }
};

SpacePoint towards(double angle) { return {std::sin(angle), std::cos(angle), 0}; }

std::vector<SpacePoint> outline(const Slice& slice) {
  const bool isWhole = slice.to - slice.from > fullTurn * (1 - 1E-9);
  const int steps = std::max(1, static_cast<int>(std::ceil((slice.to - slice.from) / smoothStep)));
  std::vector<SpacePoint> corners;
  if (!isWhole) corners.push_back(slice.centre);
  for (int i = 0; i <= steps; ++i)
    corners.push_back(slice.centre +
                      slice.radius * towards(slice.from + (slice.to - slice.from) * i / steps));
  return corners;
}

struct TextSize {
  double width, height;
};

TextSize sizeOf(const std::vector<std::string>& lines) {
  std::size_t longest = 0;
  for (const std::string& line : lines) longest = std::max(longest, line.size());
  return {static_cast<double>(longest) * GXQCHS().width,
          static_cast<double>(lines.size()) * GXQCHS().height};
}

// Writes lines whose middle lies at the point's height. `share` of each lies left of it.
void writeLines(const std::vector<std::string>& lines, SpacePoint at, double share) {
  const double height = GXQCHS().height;
  at.y += (static_cast<double>(lines.size()) / 2 - 0.75) * height;
  GXSTAL(share, 0);
  for (const std::string& line : lines) {
    GXPEN2(at.x, at.y, penUp);
    GXTEXT(line);
    at.y -= height;
  }
  GXSTAL(0, 0);
}

SpacePoint placeInside(const Slice& slice) {
  return slice.centre + 0.62 * slice.radius * towards(slice.middle());
}

bool fitsInside(const Slice& slice, TextSize size) {
  const SpacePoint at = placeInside(slice) - slice.centre;
  for (const double x : {at.x - size.width / 2, at.x + size.width / 2})
    for (const double y : {at.y - size.height / 2, at.y + size.height / 2}) {
      double angle = std::atan2(x, y);
      while (angle < slice.from) angle += fullTurn;
      if (angle > slice.to || std::hypot(x, y) > slice.radius) return false;
    }
  return true;
}

// On paper of its own, so that it can be read on any colour.
void writeInside(const Slice& slice, const std::vector<std::string>& lines, Fill fill) {
  const SpacePoint at = placeInside(slice);
  if (fill != Fill::Hollow) {
    const double width = sizeOf(lines).width + GXQCHS().width, height = sizeOf(lines).height;
    const int ink = GXQCOL();
    GXSCOL(0);
    GXFA3D(std::array<SpacePoint, 4>{{{at.x - width / 2, at.y - height / 2},
                                      {at.x + width / 2, at.y - height / 2},
                                      {at.x + width / 2, at.y + height / 2},
                                      {at.x - width / 2, at.y + height / 2}}});
    GXSCOL(ink);
  }
  writeLines(lines, at, 0.5);
}

void writeAlongRadius(const Slice& slice, const std::vector<std::string>& lines) {
  const bool isRight = towards(slice.middle()).x >= 0;
  const double degrees = 90 - slice.middle() * 360 / fullTurn;
  std::string text;
  for (const std::string& line : lines) text += text.empty() ? line : ' ' + line;
  GXPEN3(slice.centre + (slice.radius + GXQCHS().height / 2) * towards(slice.middle()), penUp);
  setTextAngle(isRight ? degrees : degrees + 180);
  GXSTAL(isRight ? 0 : 1, 0.25);
  GXTEXT(text);
  GXSTAL(0, 0);
  setTextAngle(0);
}

struct OutsideLabel {
  SpacePoint from;  // the middle of the segment's arc
  double y;
  double share;
  std::vector<std::string> lines;
};

double halfHeight(const OutsideLabel& label) {
  return (static_cast<double>(label.lines.size()) + 0.3) * GXQCHS().height / 2;
}

// How far above and below its middle a pie may have labels.
double labelReach(const Slice& pie) { return pie.radius + 2 * GXQCHS().height; }

// Where a column has no room for all of its labels, the smallest shares go without.
void leaveOutSmallest(std::vector<OutsideLabel>& labels, const Slice& pie) {
  double height = 0;
  for (const OutsideLabel& label : labels) height += 2 * halfHeight(label);
  while (labels.size() > 1 && height > 2 * labelReach(pie)) {
    const auto smallest = std::ranges::min_element(labels, {}, &OutsideLabel::share);
    height -= 2 * halfHeight(*smallest);
    labels.erase(smallest);
  }
}

// Moves labels apart that touch, from the highest to the lowest: as little as possible, half of the
// way up and half of the way down, and within the height of the pie.
void moveApart(std::vector<OutsideLabel>& labels, const Slice& pie) {
  const double reach = labelReach(pie);
  const auto distance = [&](std::size_t i) {
    return halfHeight(labels[i - 1]) + halfHeight(labels[i]);
  };
  const auto push = [&](std::vector<double>& y, bool down) {
    for (std::size_t i = 1; i < y.size(); ++i) {
      const std::size_t lower = down ? i : y.size() - i;
      if (down)
        y[lower] = std::min(y[lower], y[lower - 1] - distance(lower));
      else
        y[lower - 1] = std::max(y[lower - 1], y[lower] + distance(lower));
    }
  };
  std::vector<double> up, down;
  for (const OutsideLabel& label : labels) up.push_back(label.y);
  down = up;
  push(up, false);
  push(down, true);
  for (std::size_t i = 0; i < up.size(); ++i) up[i] = (up[i] + down[i]) / 2;
  up.front() = std::min(up.front(), pie.centre.y + reach);
  push(up, true);
  up.back() = std::max(up.back(), pie.centre.y - reach);
  push(up, false);
  for (std::size_t i = 0; i < up.size(); ++i) labels[i].y = up[i];
}

// Labels beside the pie, one above the other, each with a line to its segment.
void writeColumn(std::vector<OutsideLabel> labels, const Slice& pie, bool isRight) {
  if (labels.empty()) return;
  leaveOutSmallest(labels, pie);
  std::ranges::stable_sort(labels, std::greater(), &OutsideLabel::y);
  moveApart(labels, pie);
  const double width = GXQCHS().width, side = isRight ? 1 : -1;
  const double column = pie.centre.x + side * (pie.radius + labelDistance * width);
  for (const OutsideLabel& label : labels) {
    GXPEN3(label.from, penUp);
    GXPEN2(column, label.y, penDown);
    writeLines(label.lines, {column + side * width / 2, label.y, 0}, isRight ? 0 : 1);
  }
}

std::vector<std::string> linesOf(std::string_view text) {
  std::vector<std::string> lines;
  const char newLine[] = {GXQESC(), 'N'};
  while (!text.empty()) {
    const std::size_t end = text.find(std::string_view(newLine, 2));
    lines.emplace_back(text.substr(0, end));
    text = end == text.npos ? std::string_view() : text.substr(end + 2);
  }
  std::erase(lines, "");
  return lines;
}

}  // namespace

double pieLabelWidth(std::span<const PieSegment> segments) {
  std::size_t longest = 0;
  for (const PieSegment& segment : segments)
    for (const std::string& line : linesOf(segment.label)) longest = std::max(longest, line.size());
  return static_cast<double>(longest) + labelDistance + 1;
}

void drawPie(SpacePoint centre, double radius, std::span<const PieSegment> segments,
             PieLabelPlace place, bool rotated) {
  double total = 0, pulledOut = 0;
  for (const PieSegment& segment : segments) {
    total += std::abs(segment.value);
    pulledOut = std::max(pulledOut, segment.pulledOut);
  }
  const int ink = GXQCOL();
  std::vector<OutsideLabel> left, right;
  double angle = 0;
  for (const PieSegment& segment : segments) {
    const double next = angle + fullTurn * std::abs(segment.value) / total;
    Slice slice{centre, radius, angle, next};
    slice.centre = centre + segment.pulledOut * towards(slice.middle());
    angle = next;
    GXSCOL(segment.colour);
    if (slice.to > slice.from) fillArea(outline(slice), segment.fill, segment.hatchDegrees);
    GXSCOL(ink);

    const std::vector<std::string> lines = linesOf(segment.label);
    if (lines.empty()) continue;
    const bool isInside = place == PieLabelPlace::Inside ||
                          (place == PieLabelPlace::Automatic && fitsInside(slice, sizeOf(lines)));
    const SpacePoint from = slice.centre + slice.radius * towards(slice.middle());
    if (isInside)
      writeInside(slice, lines, segment.fill);
    else if (rotated)
      writeAlongRadius(slice, lines);
    else
      (from.x >= centre.x ? right : left)
          .push_back({from, centre.y + 1.1 * (from.y - centre.y), std::abs(segment.value), lines});
  }
  const Slice pie{centre, radius + pulledOut, 0, fullTurn};
  writeColumn(std::move(left), pie, false);
  writeColumn(std::move(right), pie, true);
}

}  // namespace korvelt
