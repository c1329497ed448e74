#include "graphics/drivers/picture_driver.h"

#include <algorithm>
#include <array>

#include "base/hooks.h"
#include "graphics/drivers/device_tables.h"

namespace korvelt {
namespace {

class PictureDriver : public Driver {
 public:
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

  bool flush() override { return true; }

 protected:
  explicit PictureDriver(std::span<const Rgb> colours) {
    std::ranges::copy(colours, table_.begin());
    picture_.background = table_[0];
  }

  const Picture& picture() const { return picture_; }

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

class ScreenDriver final : public PictureDriver {
 public:
  ScreenDriver() : PictureDriver(lightOnBlack()) {}

  Sheet sheet() const override {
    Canvas* const canvas = hooks().canvas();
    return {1, 1, canvas ? canvas->metres() : 0.2};
  }

  void endSegment() override { (void)flush(); }
  bool flush() override {
    if (Canvas* const canvas = hooks().canvas()) canvas->show(picture());
    return true;
  }
  bool close() override { return flush(); }

  std::optional<PagePoint> locate(const std::optional<RubberBand>& band) override {
    Canvas* const canvas = hooks().canvas();
    return canvas ? canvas->locate(band) : std::nullopt;
  }
  std::optional<PagePoint> lastClick() override {
    Canvas* const canvas = hooks().canvas();
    return canvas ? canvas->lastClick() : std::nullopt;
  }

 private:
  static std::vector<Rgb> lightOnBlack() {
    std::vector<Rgb> colours(standardColours().begin(), standardColours().end());
    std::swap(colours[0], colours[1]);
    return colours;
  }
};

class PrinterDriver final : public PictureDriver {
 public:
  explicit PrinterDriver(const DeviceSetup& setup)
      : PictureDriver(standardColours()),
        sheet_{1, static_cast<double>(setup.longMm) / setup.shortMm, setup.shortMm / 1000.0} {}

  Sheet sheet() const override { return sheet_; }

  void newPage() override {
    printPage();
    PictureDriver::newPage();
  }
  bool close() override {
    printPage();
    return !hasFailed_;
  }

 private:
  void printPage() {
    if (picture().shapes.empty()) return;
    hasFailed_ |= !hooks().printPicture || !hooks().printPicture(picture());
  }

  const Sheet sheet_;
  bool hasFailed_ = false;
};

}  // namespace

std::unique_ptr<Driver> openScreen(const DeviceSetup&) { return std::make_unique<ScreenDriver>(); }

std::unique_ptr<Driver> openPrinter(const DeviceSetup& setup) {
  return std::make_unique<PrinterDriver>(setup);
}

}  // namespace korvelt
