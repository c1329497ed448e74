// A picture as plain data: what a screen or a printer paints, in page units and in the order of
// painting.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace korvelt {

// From the lower left corner of the page, whose shorter side is 1.
struct PagePoint {
  double x, y;
  bool operator==(const PagePoint&) const = default;
};

struct Rgb {
  std::uint8_t red, green, blue;
  bool operator==(const Rgb&) const = default;
};

// A line of text. Its cells fill the way from `start` to `end`, and `up` lies one cell above
// `start`; a capital is half a cell high. Whoever paints it with letters of other widths keeps the
// share `align` of the text (0 its begin, 1 its end) where the cells have it.
struct PageText {
  std::string characters;  // ISO 8859-1
  PagePoint start, end, up;
  double align;
  int font;
};

struct Picture {
  enum class Kind { Line, Area, Text };
  struct Shape {
    Kind kind;
    Rgb colour;
    int lineType, width;         // 1 solid; tenths of the usual width
    std::uint32_t first, count;  // in points, or in texts
  };

  Rgb background{255, 255, 255};
  std::vector<Shape> shapes{};
  std::vector<PagePoint> points{};
  std::vector<PageText> texts{};
};

}  // namespace korvelt
