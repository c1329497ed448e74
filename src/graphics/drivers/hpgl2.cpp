// HP-GL/2 in a PCL 5 envelope, with which a printer changes its language.
#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "graphics/drivers/device_tables.h"
#include "graphics/drivers/hpgl_writer.h"
#include "graphics/drivers/plotters.h"

namespace korvelt {
namespace {

constexpr double unitsPerMm = 40, unitsPerCm = 400;
constexpr int margins = 600;  // units that the paper has around the plot, in both directions
constexpr int dots = 2, dotted = 3;

struct UnitPoint {
  long long x = 0, y = 0;
  bool operator==(const UnitPoint&) const = default;
};

struct Typeface {
  int number, weight, style;
  bool isProportional = true;
  bool operator==(const Typeface&) const = default;
};
constexpr Typeface typefaces[] = {{48, 0, 0}, {52, 0, 0},  {5, 0, 0}, {5, 0, 1},
                                  {52, 3, 0}, {101, 0, 0}, {5, 3, 0}, {3, 0, 0, false}};

class Hpgl2Driver final : public Driver {
 public:
  explicit Hpgl2Driver(const DeviceSetup& setup) : out_(*setup.file), colour_(setup.colour) {
    const int width = static_cast<int>(unitsPerMm) * setup.longMm - margins;
    const int height = static_cast<int>(unitsPerMm) * setup.shortMm - margins;
    side_ = std::min(width, height);
    sheet_ = {width / side_, height / side_, side_ / (1000 * unitsPerMm)};
    const auto frame = [](int units) { return static_cast<int>(units * 0.709 + 0.5) + 180; };
    for (const std::string_view command : {"E", "&l26a", "&l1o", "&l1h", "&l0E", "*p0x0Y"})
      out_.text(escape).text(command);
    out_.text(escape).text("*c").number(frame(width)).text("x").number(frame(height)).text("y0T");
    out_.text(escape).text("%0BIN");
    if (colour_) out_.text("NP256");
    out_.text("TR0AC;DT").text(labelEnd);
    colours(0, standardColours().first(8));
  }

  Sheet sheet() const override { return sheet_; }

  void beginSegment() override { startsAbsolute_ = true; }
  void endSegment() override {
    endEncoded();
    if (std::exchange(penMayBeDown_, false)) out_.text("PU;");
    (void)out_.flush();
  }

  // Without colours, areas are shaded as dark as their colour.
  void colours(int first, std::span<const Rgb> table) override {
    if (colour_) endEncoded();
    for (std::size_t i = 0; i < table.size() && first + i < shades_.size(); ++i) {
      const Rgb& c = table[i];
      shades_[first + i] = 100 - (30 * c.red + 59 * c.green + 11 * c.blue) / 255;
      if (colour_)
        out_.text("PC")
            .number(static_cast<long long>(first + i))
            .text(",")
            .number(c.red)
            .text(",")
            .number(c.green)
            .text(",")
            .number(c.blue);
    }
  }

  void polyline(std::span<const PagePoint> points, const Pen& pen) override {
    setLook(pen);
    if (pen.type == dots) {
      for (const PagePoint& point : points.subspan(1)) moveTo(units(point));
      return;
    }
    moveTo(units(points.front()));
    for (const PagePoint& point : points.subspan(1)) drawTo(units(point));
  }

  void polygon(std::span<const PagePoint> corners, int colour) override {
    setLook({.colour = colour});
    endEncoded();
    const int shade = colour_ || colour <= 0 ? solid : shades_[std::min(colour, 255)];
    if (shade != fillNow_) {
      out_.text("FT").number(shade == solid ? 1 : 10);
      if (shade != solid) out_.text(",").number(shade);
      fillNow_ = shade;
    }
    fillArea(corners);
  }

  void pave(std::span<const PagePoint> corners, const FillPattern& pattern) override {
    constexpr int mostRows = 64;
    const int columns = std::min(pattern.columns, mostRows);
    const int rows = std::min(pattern.rows(), mostRows);
    setLook(Pen());
    endEncoded();
    out_.text("RF1,").number(columns).text(",").number(rows);
    for (int i = 0; i < rows; ++i)
      for (int k = 0; k < columns; ++k)
        out_.text(",").number(penOf(pattern.cells[i * pattern.columns + k]));
    out_.text(";FT11,1");
    fillNow_ = unknown;
    fillArea(corners);
  }

  void marker(PagePoint at, MarkerType type, double size, int colour) override {
    setLook({.colour = colour});
    constexpr double smallest = 5, instead = 80;
    const double wanted = size * side_;
    const auto half = static_cast<long long>(wanted < smallest ? instead : wanted) / 2;
    const UnitPoint centre = units(at);
    for (const MarkerStroke& to : markerStrokes(type)) {
      const UnitPoint point{centre.x - half + to.x * (half / 2),
                            centre.y - half + to.y * (half / 2)};
      to.draw ? drawTo(point) : moveTo(point);
    }
  }

  void text(const PageText& text, int colour) override {
    const TextLayout layout = layOut(text, side_);
    if (!layout.isVisible) return;
    setLook({.colour = colour});
    startsAbsolute_ = true;
    moveTo(units(text.start));
    setTypeface(typefaces[text.font < 0 || text.font > 7 ? 0 : text.font]);
    const double width = letterWidth * layout.cell / unitsPerCm,
                 height = layout.height / unitsPerCm;
    if (std::abs(width - widthNow_) > 0.0005 || std::abs(height - heightNow_) > 0.0005) {
      out_.text("SI").real(width).text(",").real(height);
      widthNow_ = width;
      heightNow_ = height;
    }
    const double scale = 127 / std::max(std::abs(layout.dx), std::abs(layout.dy));
    const UnitPoint direction{std::lround(layout.dx * scale), std::lround(layout.dy * scale)};
    if (std::abs(direction.x - directionNow_.x) > 1 ||
        std::abs(direction.y - directionNow_.y) > 1) {
      out_.text("DI").number(direction.x).text(",").number(direction.y);
      directionNow_ = direction;
    }
    if (std::abs(layout.slant - slantNow_) > 0.005) {
      out_.text("SL");
      if (std::abs(layout.slant) >= 0.01) out_.real(layout.slant);
      slantNow_ = layout.slant;
    }
    out_.label(text.characters);
    startsAbsolute_ = true;
  }

  void newPage() override { endPage("\f\x1B%0B"); }
  bool flush() override { return out_.flush(); }
  bool close() override {
    endPage(
        "\x1B"
        "E");
    return out_.flush();
  }

 private:
  static constexpr int unknown = -1, solid = -2;

  UnitPoint units(PagePoint p) const {
    return {static_cast<long long>(p.x * side_), static_cast<long long>(p.y * side_)};
  }

  void fillArea(std::span<const PagePoint> corners) {
    startsAbsolute_ = true;
    moveTo(units(corners.front()));
    out_.text("PM");
    for (const PagePoint& corner : corners.subspan(1)) drawTo(units(corner));
    drawTo(units(corners.front()));
    endEncoded();
    out_.text("PM2FP");
    startsAbsolute_ = true;
  }

  // ---- Lines: steps in a code of their own, which any other instruction ends

  void beginEncoded() {
    if (!std::exchange(isEncoded_, true)) out_.text("PE7");
    penMayBeDown_ = true;
  }
  void endEncoded() {
    if (std::exchange(isEncoded_, false)) out_.text(";");
  }

  // In base 32: the lowest digit first, the last one marked; the sign is the lowest bit.
  void encode(long long value) {
    value = 2 * std::abs(value) + (value < 0);
    std::string code;
    for (; value > 31; value /= 32) code += static_cast<char>(value % 32 + 63);
    out_.text(code += static_cast<char>(value + 95));
  }
  void encodeStep(UnitPoint to) {
    encode(to.x - last_.x);
    encode(to.y - last_.y);
    last_ = to;
  }

  void moveTo(UnitPoint to) {
    if (std::exchange(startsAbsolute_, false)) {
      endEncoded();
      if (std::exchange(penMayBeDown_, false)) out_.text("PU");
      out_.text("PA").number(to.x).text(",").number(to.y);
      last_ = to;
    } else if (to != last_) {
      beginEncoded();
      out_.text("<");
      encodeStep(to);
      out_.text("__");
    }
  }
  void drawTo(UnitPoint to) {
    if (to == last_) return;
    beginEncoded();
    encodeStep(to);
  }

  // ---- What lines and texts look like

  int penOf(int colour) const {
    const int mostPens = colour_ ? 255 : 1;
    return colour < 0 || colour > mostPens ? 1 : colour;
  }

  void setLook(const Pen& look) {
    const int pen = penOf(look.colour);
    if (pen != penNow_) {
      endEncoded();
      out_.text("SP").number(pen);
      penNow_ = pen;
    }
    const int type = look.type % 10;
    const bool isRound = type == dots || type == dotted;
    if (type != typeNow_) {
      endEncoded();
      const bool wasRound = typeNow_ == dots || typeNow_ == dotted;
      if (isRound != wasRound) out_.text(isRound ? "LA1,4" : "LA");
      setPattern(type);
      typeNow_ = type;
    }
    constexpr double usualWidth = 0.2, widest = 5, widthOfDots = 0.36;  // millimetres
    double width = look.width == 0 ? usualWidth : std::min(usualWidth * look.width / 10, widest);
    if (isRound) width = std::max(width, widthOfDots);
    if (width != penWidthNow_) {
      endEncoded();
      out_.text("PW").real(width);
      penWidthNow_ = width;
    }
  }

  void setPattern(int type) {
    constexpr int patterns[] = {1, 2, 5, 3, 4, 6, 8};  // of the types from 3 on
    out_.text("LT");
    if (type < dotted) return;
    const int pattern = patterns[type - dotted];
    const double length = pattern == 1 ? 2.5 : pattern == 6 || pattern == 8 ? 10 : 5;
    out_.number(pattern).text(",").real(length).text(",1");
  }

  void setTypeface(const Typeface& face) {
    if (face == typefaceNow_) return;
    constexpr int nationalLetters = 4;
    out_.text("SD1,").number(nationalLetters).text(",2,").number(face.isProportional);
    out_.text(",5,").number(face.style).text(",6,").number(face.weight);
    out_.text(",7,").number(face.number).text("SS");
    typefaceNow_ = face;
  }

  void endPage(std::string_view then) {
    endEncoded();
    out_.text(escape).text("%0A").text(then).text("\r\n");
    penNow_ = typeNow_ = fillNow_ = unknown;
    penWidthNow_ = unknown;
    startsAbsolute_ = true;
    (void)out_.flush();
  }

  HpglWriter out_;
  const bool colour_;
  double side_ = 0;  // plotter units in a page unit
  Sheet sheet_;
  std::array<int, 256> shades_{};

  UnitPoint last_;
  bool isEncoded_ = false, startsAbsolute_ = false, penMayBeDown_ = false;

  // What the printer has been told
  int penNow_ = unknown, typeNow_ = unknown, fillNow_ = unknown;
  double penWidthNow_ = unknown, widthNow_ = unknown, heightNow_ = unknown, slantNow_ = 0;
  UnitPoint directionNow_;
  Typeface typefaceNow_{unknown, 0, 0};
};

}  // namespace

std::unique_ptr<Driver> openHpgl2(const DeviceSetup& setup) {
  return std::make_unique<Hpgl2Driver>(setup);
}

}  // namespace korvelt
