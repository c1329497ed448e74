#include "graphics/drivers/picture_driver.h"

#include <algorithm>
#include <array>

#include "base/hooks.h"
#include "graphics/drivers/device_tables.h"

namespace korvelt {
namespace {

class PictureDriver final : public Driver {
 public:
  PictureDriver() {
    std::ranges::copy(standardColours(), table_.begin());
    std::swap(table_[0], table_[1]);  // light on black
    newPage();
  }

  Sheet sheet() const override {
    Canvas* const canvas = hooks().canvas();
    return {1, 1, canvas ? canvas->metres() : 0.2};
  }

  void endSegment() override { (void)flush(); }

  void colours(int first, std::span<const Rgb> table) override {
    for (std::size_t i = 0; i < table.size() && first + i < table_.size(); ++i)
      table_[first + i] = table[i];
  }

  void polyline(std::span<const PagePoint> points, const Pen& pen) override {
    addPoints(Picture::Kind::Line, points, pen);
  }

  void polygon(std::span<const PagePoint> corners, int colour) override {
    addPoints(Picture::Kind::Area, corners, {.colour = colour});
  }

  void marker(PagePoint at, MarkerType type, double size, int colour) override {
    std::vector<PagePoint> stroke;
    const auto end = [&] {
      if (!stroke.empty()) addPoints(Picture::Kind::Line, stroke, {.colour = colour});
      stroke.clear();
    };
    for (const MarkerStroke& to : markerStrokes(type)) {
      if (!to.draw) end();
      stroke.push_back({at.x + (to.x - 2) * size / 4, at.y + (to.y - 2) * size / 4});
    }
    end();
  }

  void text(const PageText& text, int colour) override {
    picture_.shapes.push_back({Picture::Kind::Text, colourOf(colour), 1, 10,
                               static_cast<std::uint32_t>(picture_.texts.size()), 1});
    picture_.texts.push_back(text);
    std::ranges::transform(text.characters, picture_.texts.back().characters.begin(),
                           nationalLetter);
  }

  void newPage() override { picture_ = {.background = table_[0]}; }

  int flush() override {
    if (Canvas* const canvas = hooks().canvas()) canvas->show(picture_);
    return 0;
  }
  int close() override { return flush(); }

  std::optional<PagePoint> locate() override {
    Canvas* const canvas = hooks().canvas();
    return canvas ? canvas->locate() : std::nullopt;
  }
  std::optional<PagePoint> lastClick() override {
    Canvas* const canvas = hooks().canvas();
    return canvas ? canvas->lastClick() : std::nullopt;
  }

 private:
  Rgb colourOf(int index) const {
    return table_[index < 0 || index >= static_cast<int>(table_.size()) ? 1 : index];
  }

  void addPoints(Picture::Kind kind, std::span<const PagePoint> points, const Pen& pen) {
    picture_.shapes.push_back({kind, colourOf(pen.colour), pen.type, pen.width,
                               static_cast<std::uint32_t>(picture_.points.size()),
                               static_cast<std::uint32_t>(points.size())});
    picture_.points.insert(picture_.points.end(), points.begin(), points.end());
  }

  Picture picture_;
  std::array<Rgb, 256> table_{};
};

}  // namespace

std::unique_ptr<Driver> openScreen(const DeviceSetup&) { return std::make_unique<PictureDriver>(); }

}  // namespace korvelt
