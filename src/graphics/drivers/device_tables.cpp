#include "graphics/drivers/device_tables.h"
#include "numerics/angles.h"

#include <cmath>
#include <ctime>

namespace korvelt {
namespace {

constexpr Rgb colours[] = {{255, 255, 255}, {0, 0, 0},      {255, 0, 0},    {0, 255, 0},
                           {0, 0, 255},     {0, 255, 255},  {255, 0, 255},  {255, 255, 0},
                           {219, 147, 112}, {35, 107, 142}, {255, 127, 0},  {219, 112, 219},
                           {204, 127, 50},  {204, 50, 50},  {142, 35, 107}, {165, 42, 42}};

constexpr MarkerStroke dot[] = {{1, 1, 0}, {1, 3, 1}, {3, 3, 1}, {3, 1, 1}, {1, 1, 1}};
constexpr MarkerStroke delta[] = {{0, 0, 0}, {4, 0, 1}, {2, 4, 1}, {0, 0, 1}};
constexpr MarkerStroke nabla[] = {{2, 0, 0}, {4, 4, 1}, {0, 4, 1}, {2, 0, 1}};
constexpr MarkerStroke plusAndCross[] = {{2, 0, 0}, {2, 4, 1}, {0, 2, 0}, {4, 2, 1},
                                         {0, 0, 0}, {4, 4, 1}, {0, 4, 0}, {4, 0, 1}};
constexpr MarkerStroke square[] = {{0, 0, 0}, {4, 0, 1}, {4, 4, 1}, {0, 4, 1}, {0, 0, 1}};
constexpr MarkerStroke diamond[] = {{2, 0, 0}, {4, 2, 1}, {2, 4, 1}, {0, 2, 1}, {2, 0, 1}};
constexpr MarkerStroke circle[] = {{1, 0, 0}, {3, 0, 1}, {4, 1, 1}, {4, 3, 1}, {3, 4, 1},
                                   {1, 4, 1}, {0, 3, 1}, {0, 1, 1}, {1, 0, 1}};

}  // namespace

std::span<const Rgb> standardColours() { return colours; }

std::span<const MarkerStroke> markerStrokes(MarkerType type) {
  const std::span<const MarkerStroke> both = plusAndCross;
  switch (type) {
    case MarkerType::Dot:
      return dot;
    case MarkerType::Delta:
      return delta;
    case MarkerType::Nabla:
      return nabla;
    case MarkerType::Plus:
      return both.first(4);
    case MarkerType::Cross:
      return both.last(4);
    case MarkerType::Square:
      return square;
    case MarkerType::Diamond:
      return diamond;
    case MarkerType::Circle:
      return circle;
    case MarkerType::Asterisk:
      break;
  }
  return both;
}

char nationalLetter(char c) {
  constexpr std::string_view written = "[\\]{|}~", shown = "\xC6\xD8\xC5\xE6\xF8\xE5\xAF";
  const std::size_t position = written.find(c);
  return position == written.npos ? c : shown[position];
}

std::string printable(std::string_view text) {
  std::string characters;
  for (const char c : text)
    if (const char sevenBits = static_cast<char>(c & 0x7F); sevenBits >= ' ' && sevenBits != 0x7F)
      characters += sevenBits;
  return characters;
}

TextLayout layOut(const PageText& text, double unitsPerPage) {
  TextLayout t{};
  t.dx = unitsPerPage * (text.end.x - text.start.x);
  t.dy = unitsPerPage * (text.end.y - text.start.y);
  const double upX = unitsPerPage * (text.up.x - text.start.x);
  const double upY = unitsPerPage * (text.up.y - text.start.y);
  t.length = std::hypot(t.dx, t.dy);
  const double area = t.dx * upY - t.dy * upX;
  if (text.characters.empty() || !(t.length > 0) || !(area > 0)) return t;

  t.cell = t.length / static_cast<double>(text.characters.size());
  t.height = letterHeight * area / t.length;
  t.slant = (t.dx * upX + t.dy * upY) / area;
  t.isVisible = t.height >= 1 && letterWidth * t.cell >= 1;
  t.degrees = std::atan2(t.dy, t.dx) * degreesPerRadian;
  if (t.degrees < 0) t.degrees += 360;
  if (t.degrees > 359.995) t.degrees = 0;
  // The last character leaves a gap in its cell, which doesn't belong to the text.
  const double share = text.align * (1 - (1 - letterWidth) * t.cell / t.length);
  t.anchor = {unitsPerPage * text.start.x + share * t.dx,
              unitsPerPage * text.start.y + share * t.dy};
  return t;
}

std::string fileDate() {
  const std::time_t now = std::time(nullptr);
  char date[32];
  return {date, std::strftime(date, sizeof date, "%a %b %d %H:%M:%S %Y", std::localtime(&now))};
}

}  // namespace korvelt
