#include "graphics/drivers/recorded_page.h"

namespace korvelt {

void RecordedPage::beginSegment() {
  steps_.emplace_back([](Driver& device) { device.beginSegment(); });
}

void RecordedPage::endSegment() {
  steps_.emplace_back([](Driver& device) { device.endSegment(); });
}

void RecordedPage::colours(int first, std::span<const Rgb> table) {
  steps_.emplace_back([=, table = copy(table)](Driver& device) { device.colours(first, table); });
}

void RecordedPage::polyline(std::span<const PagePoint> points, const Pen& pen) {
  steps_.emplace_back([=, points = copy(points)](Driver& device) { device.polyline(points, pen); });
}

void RecordedPage::polygon(std::span<const PagePoint> corners, int colour) {
  steps_.emplace_back(
      [=, corners = copy(corners)](Driver& device) { device.polygon(corners, colour); });
}

void RecordedPage::pave(std::span<const PagePoint> corners, const FillPattern& pattern) {
  steps_.emplace_back(
      [=, corners = copy(corners)](Driver& device) { device.pave(corners, pattern); });
}

void RecordedPage::marker(PagePoint at, MarkerType type, double size, int colour) {
  steps_.emplace_back([=](Driver& device) { device.marker(at, type, size, colour); });
}

void RecordedPage::text(const PageText& text, int colour) {
  steps_.emplace_back([=](Driver& device) { device.text(text, colour); });
}

}  // namespace korvelt
