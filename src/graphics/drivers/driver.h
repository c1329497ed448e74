// What every output device offers to the graphics kernel. Points come in page units, mapped and
// clipped. Making a driver opens the device; a driver that writes a file is given the open stream.
#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "platform/canvas.h"

namespace korvelt {

struct Pen {
  int colour = 1;  // index in the colour table; 0 is the background
  int type = 1;    // 1 solid, others are patterns
  int width = 10;  // tenths of the usual width
};

// The surface: its sides in page units (the shorter one is 1) and the length of that unit.
struct Sheet {
  double width = 1, height = 1, metres = 0.2;
};

// Small cells of colours that pave an area again and again, row by row from the top.
struct FillPattern {
  static constexpr std::size_t mostCells = 1024;
  int columns = 0;
  std::vector<int> cells{};  // at least one; all rows are full
  int rows() const { return static_cast<int>(cells.size()) / columns; }
  bool operator==(const FillPattern&) const = default;
};

struct DeviceSetup {
  std::ostream* file = nullptr;
  std::istream* answers = nullptr;  // of a plotter that `file` leads to; none: it is not asked
  bool colour = true;
  int pageSize = 4;                 // 0 to 5, as A0 to A5
  int longMm = 282, shortMm = 195;  // the sides that may be drawn on
};

enum class MarkerType { Dot, Delta, Nabla, Plus, Cross, Square, Diamond, Circle, Asterisk };

class Driver {
 public:
  virtual ~Driver() = default;

  virtual Sheet sheet() const = 0;

  // Around each part of a picture. A segment begins with the standard colour, type and width.
  virtual void beginSegment() {}
  virtual void endSegment() {}

  // Sets the colours from index `first` on.
  virtual void colours(int first, std::span<const Rgb> table) = 0;

  virtual void polyline(std::span<const PagePoint> points, const Pen& pen) = 0;
  virtual void polygon(std::span<const PagePoint> corners, int colour) = 0;
  // The same with a pattern. A device without patterns takes the colour of the first cell.
  virtual void pave(std::span<const PagePoint> corners, const FillPattern& pattern) {
    polygon(corners, pattern.cells.front());
  }
  virtual void marker(PagePoint at, MarkerType type, double size, int colour) = 0;
  virtual void text(const PageText& text, int colour) = 0;

  virtual void newPage() = 0;

  // Bring out what was drawn; close() writes the end of a file, too. False once a write has failed.
  // Drawing can go on after close(): the next page takes the place of that end.
  [[nodiscard]] virtual bool flush() = 0;
  [[nodiscard]] virtual bool close() = 0;

  // Where the user points: waits for a click, nothing when it is cancelled or there is no pointer;
  // the last click, without waiting.
  virtual std::optional<PagePoint> locate(const std::optional<RubberBand>& = {}) { return {}; }
  virtual std::optional<PagePoint> lastClick() { return {}; }
};

}  // namespace korvelt
