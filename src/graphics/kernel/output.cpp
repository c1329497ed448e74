#include "graphics/kernel/output.h"

#include <algorithm>

#include "graphics/kernel/clipping.h"
#include "graphics/kernel/kernel.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

bool isPlace(SpacePoint p) {
  return std::isfinite(p.x) && std::isfinite(p.y) && std::isfinite(p.z);
}
bool isPlace(PagePoint p) { return std::isfinite(p.x) && std::isfinite(p.y); }

// Whether a marker or text at the pen is shown: whole, or not at all.
bool penIsInside() {
  const Kernel& k = kernel();
  return k.driver && !k.penIsLost && isInside(k.page, onPage(k.pen));
}

void drawTo(PagePoint from, PagePoint to) {
  Kernel& k = kernel();
  if (!isPlace(from) || !isPlace(to) || !clipLine(k.page, from, to)) return;
  if (k.line.empty() || k.line.back() != from) {
    endLine();
    k.line.push_back(from);
  }
  k.line.push_back(to);
}

// The characters in ISO 8859-1, which all devices write; a question mark stands for others.
std::string latin1(std::string_view utf8) {
  std::string text;
  for (std::size_t i = 0; i < utf8.size(); ++i) {
    const auto c = static_cast<unsigned char>(utf8[i]);
    if (c < 0x80)
      text += utf8[i];
    else if ((c == 0xC2 || c == 0xC3) && i + 1 < utf8.size())
      text += static_cast<char>((c & 3) << 6 | (utf8[++i] & 0x3F));
    else if (c >= 0xC0)
      text += '?';
  }
  return text;
}

// `fill` is given the driver and what can be seen of the polygon.
template <typename Fill>
void fillArea(std::span<const SpacePoint> corners, Fill&& fill) {
  static std::vector<PagePoint> area, spare;
  endLine();
  Kernel& k = kernel();
  if (!k.driver || !std::ranges::all_of(corners, [](SpacePoint p) { return isPlace(p); })) return;
  area.clear();
  for (const SpacePoint& corner : corners) area.push_back(onPage(corner));
  if (!std::ranges::all_of(area, [](PagePoint p) { return isPlace(p); })) return;
  clipArea(k.page, area, spare);
  if (area.size() < 3) return;
  fill(*k.driver, area);
  keepArea(area);
}

// One line of a text, `lines` cells below the pen.
void writeLine(std::string characters, int lines) {
  const Kernel& k = kernel();
  const double angle = k.textDegrees * degree;
  const SpacePoint along{std::cos(angle), std::sin(angle), 0}, up{-along.y, along.x, 0};
  const double length = k.cell.width * static_cast<double>(characters.size());
  const SpacePoint start =
      k.pen - k.alongShift * length * along - (k.upShift + lines) * k.cell.height * up;
  const PageText text{std::move(characters),
                      onPage(start),
                      onPage(start + length * along),
                      onPage(start + k.cell.height * up),
                      k.alongShift,
                      k.font};
  k.driver->text(text, k.look.colour);
  const PagePoint corners[] = {
      text.start,
      text.end,
      {text.end.x + text.up.x - text.start.x, text.end.y + text.up.y - text.start.y},
      text.up};
  keepArea(corners);
}

// A channel of the colour circle, where red, green and blue lie 120 degrees apart.
double channel(double low, double high, double degrees) {
  degrees = std::fmod(degrees + 720, 360);
  if (degrees < 60) return low + (high - low) * degrees / 60;
  if (degrees < 180) return high;
  if (degrees < 240) return low + (high - low) * (240 - degrees) / 60;
  return low;
}

Rgb toRgb(const Hls& c) {
  const double high = c.lightness <= 0.5 ? c.lightness * (1 + c.saturation)
                                         : c.lightness + c.saturation * (1 - c.lightness);
  const double low = 2 * c.lightness - high;
  const auto byte = [&](double degrees) {
    const double value = std::clamp(channel(low, high, degrees), 0.0, 1.0);
    return static_cast<std::uint8_t>(std::lround(255 * value));
  };
  return {byte(c.hue + 120), byte(c.hue), byte(c.hue - 120)};
}

}  // namespace

void endLine() {
  Kernel& k = kernel();
  if (k.line.empty()) return;
  if (k.driver) k.driver->polyline(k.line, k.look);
  keepLine(k.line);
  k.line.clear();
}

void GXPEN3(double x, double y, double z, int pen) {
  Kernel& k = kernel();
  const SpacePoint to{x, y, z};
  if (pen == penUp || k.penIsLost || !isPlace(to)) {
    endLine();
    k.penIsLost = !isPlace(to);
    if (!k.penIsLost) k.pen = to;
    return;
  }
  if (pen != k.look.type) {
    endLine();
    k.look.type = pen;
  }
  if (k.driver) drawTo(onPage(k.pen), onPage(to));
  k.pen = to;
}

void GXPEN2(double x, double y, int pen) { GXPEN3(x, y, kernel().pen.z, pen); }

void setLineWidth(int tenths) {
  endLine();
  kernel().look.width = tenths;
}

void GXFA3D(std::span<const SpacePoint> corners) {
  fillArea(corners, [](Driver& driver, std::span<const PagePoint> area) {
    driver.polygon(area, kernel().look.colour);
  });
}

void GXFA3D(std::span<const SpacePoint> corners, const FillPattern& pattern) {
  const std::size_t cells = pattern.cells.size();
  const bool isSound = pattern.columns > 0 && cells > 0 && cells <= FillPattern::mostCells &&
                       cells % static_cast<std::size_t>(pattern.columns) == 0;
  if (!isSound) return;
  fillArea(corners,
           [&](Driver& driver, std::span<const PagePoint> area) { driver.pave(area, pattern); });
}

void GXMARK(MarkerType type) {
  endLine();
  if (!penIsInside()) return;
  const Kernel& k = kernel();
  const PagePoint at = onPage(k.pen);
  k.driver->marker(at, type, k.markerSize, k.look.colour);
  const double half = k.markerSize / 2;
  const PagePoint corners[] = {{at.x - half, at.y - half},
                               {at.x + half, at.y - half},
                               {at.x + half, at.y + half},
                               {at.x - half, at.y + half}};
  keepArea(corners);
}

void GXSMKS(double size) { kernel().markerSize = size; }

void GXTEXT(std::string_view text) {
  endLine();
  if (!penIsInside()) return;
  const char newLine[] = {kernel().escape, 'N'};
  for (int lines = 0; !text.empty(); ++lines) {
    const std::size_t end = text.find(std::string_view(newLine, 2));
    std::string line = latin1(text.substr(0, end));
    if (!line.empty()) writeLine(std::move(line), lines);
    text = end == text.npos ? std::string_view() : text.substr(end + 2);
  }
}

void GXSESC(char escape) { kernel().escape = escape; }
char GXQESC() { return kernel().escape; }

void GXSCHS(double width, double height) { kernel().cell = {width, height}; }
Cell GXQCHS() { return kernel().cell; }

void GXSTAL(double horizontal, double vertical) {
  kernel().alongShift = horizontal;
  kernel().upShift = vertical;
}

void setTextAngle(double degrees) { kernel().textDegrees = degrees; }

void GXSFNT(int font) { kernel().font = font; }

void GXSCOL(int index) {
  Kernel& k = kernel();
  if (index == k.look.colour) return;
  endLine();
  k.look.colour = index;
}

int GXQCOL() { return kernel().look.colour; }

void GXSCHL(int first, std::span<const Hls> table) {
  endLine();
  std::vector<Rgb> colours;
  std::ranges::transform(table, std::back_inserter(colours), toRgb);
  if (kernel().driver) kernel().driver->colours(first, colours);
}

}  // namespace korvelt
