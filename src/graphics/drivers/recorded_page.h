// A page that is kept until it is whole: only then a device gets it. One that could not be drawn
// leaves no trace.
#pragma once

#include <functional>

#include "graphics/drivers/driver.h"

namespace korvelt {

class RecordedPage final : public Driver {
 public:
  explicit RecordedPage(const Sheet& sheet) : sheet_(sheet) {}

  void playOn(Driver& device) const {
    for (const Step& step : steps_) step(device);
  }

  Sheet sheet() const override { return sheet_; }
  void beginSegment() override;
  void endSegment() override;
  void colours(int first, std::span<const Rgb> table) override;
  void polyline(std::span<const PagePoint> points, const Pen& pen) override;
  void polygon(std::span<const PagePoint> corners, int colour) override;
  void pave(std::span<const PagePoint> corners, const FillPattern& pattern) override;
  void marker(PagePoint at, MarkerType type, double size, int colour) override;
  void text(const PageText& text, int colour) override;
  void newPage() override { steps_.clear(); }
  bool flush() override { return true; }
  bool close() override { return true; }

 private:
  using Step = std::function<void(Driver&)>;
  template <class T>
  static std::vector<T> copy(std::span<const T> values) {
    return {values.begin(), values.end()};
  }

  const Sheet sheet_;
  std::vector<Step> steps_;
};

}  // namespace korvelt
