#include "graphics/drivers/postscript/driver.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <cmath>
#include <utility>
#include <vector>

#include "graphics/drivers/device_tables.h"
#include "graphics/drivers/postscript/path.h"
#include "graphics/drivers/postscript/pattern.h"
#include "graphics/drivers/postscript/prolog.h"

namespace korvelt {
namespace {

constexpr double pointsPerUnit = 0.24;  // a device unit is 1/300 inch
constexpr int marginLeft = 20, marginFoot = 25;
constexpr double usualWidth = 1.5;

int wholePoints(int millimetres) { return static_cast<int>(millimetres / 25.4 * 72); }

struct Font {
  std::string_view name, record;  // as the file knows it; what defines it
  double size;                    // makes the capitals fill their cells
  int outlineOf = -1;
};
constexpr Font fonts[] = {
    {"/GfA ", "/Courier /GfA ", 1.71526},
    {"/GfB ", "/Helvetica /GfB ", 1.37174},
    {"/GfC ", "/Times-Roman /GfC ", 1.51057},
    {"/GfD ", "/Times-Italic /GfD ", 1.51515},
    {"/GfE ", "/Helvetica-Bold /GfE ", 1.37174},
    {"/GfF ", "/Bookman-Light /GfF ", 1.46843},
    {"/GfG ", "/Times-Bold /GfG ", 1.46843},
    {"/GfH ", "", 1.37174, 4},
    {"/GfI ", "/AvantGarde-Book /GfI ", 1.35318},
    {"/GfJ ", "/NewCenturySchlbk-Roman /GfJ ", 1.38504},
    {"/GfK ", "/Palatino-Roman /GfK ", 1.44092},
    {"/GfL ", "/Bookman-Demi /GfL ", 1.46843},
    {"/GfM ", "/AvantGarde-Demi /GfM ", 1.35318},
    {"/GfN ", "/NewCenturySchlbk-Bold /GfN ", 1.38504},
    {"/GfO ", "/Palatino-Bold /GfO ", 1.46413},
    {"/GfP ", "", 1.46843, 11},
    {"/GfQ ", "", 1.35318, 12},
    {"/GfR ", "/ZapfChancery-MediumItalic /GfR ", 1.70358},
    {"/Symbol", "", 1.48588},
    {"/ZapfDingbats", "", 1.33511},
};
constexpr int fontCount = static_cast<int>(std::size(fonts));
constexpr int firstSymbolFont = 18;  // these have letters of their own

class PostScriptDriver final : public Driver {
 public:
  explicit PostScriptDriver(const DeviceSetup& setup) : out_(*setup.file), colour_(setup.colour) {
    const int across = wholePoints(setup.longMm) - 2 * marginFoot;
    const int up = wholePoints(setup.shortMm) - 2 * marginLeft;
    const int side = std::min(across, up);
    across_ = across;
    side_ = std::trunc(side / 72.0 * 300);
    sheet_ = {static_cast<double>(across) / side, static_cast<double>(up) / side,
              side_ / 300 * 0.0254};
    box_ = {10 * side_, 0, 10 * side_, 0};
    std::ranges::copy(standardColours(), table_.begin());
    writeHeader();
    beginPage();
  }

  Sheet sheet() const override { return sheet_; }

  void beginSegment() override { setLook(Pen()); }
  void endSegment() override {
    path_.close();
    (void)out_.flush();
  }

  void colours(int first, std::span<const Rgb> table) override {
    for (std::size_t i = 0; i < table.size() && first + i < table_.size(); ++i)
      table_[first + i] = table[i];
    patternNow_ = {};
    if (colourNow_ < first || colourNow_ >= first + static_cast<int>(table.size())) return;
    setColour(std::exchange(colourNow_, unknown));
  }

  void polyline(std::span<const PagePoint> points, const Pen& pen) override {
    setLook(pen);
    collect(points);
    path_.line(tenths_);
  }

  void polygon(std::span<const PagePoint> corners, int colour) override {
    setColour(colour);
    collect(corners);
    std::ranges::rotate(tenths_, tenths_.begin() + 1);  // an area begins with its first step
    path_.area(tenths_);
  }

  // The area is the window through which the pattern is seen, tile by tile.
  void pave(std::span<const PagePoint> corners, const FillPattern& pattern) override {
    constexpr double cell = 2;  // device units
    path_.close();
    if (pattern != patternNow_) writePattern(out_, pattern, table_, colour_);
    patternNow_ = pattern;
    collect(corners);
    std::ranges::rotate(tenths_, tenths_.begin() + 1);
    path_.openArea(tenths_);

    const auto [left, right] = std::ranges::minmax(corners, {}, &PagePoint::x);
    const auto [low, high] = std::ranges::minmax(corners, {}, &PagePoint::y);
    const double width = cell * pattern.columns, height = cell * pattern.rows();
    const double firstX = std::trunc(left.x * side_ / width) * width;
    const double firstY = std::trunc(high.y * side_ / height + 1) * height;
    const auto tiles = static_cast<long long>((right.x * side_ + 1 - firstX) / width) + 1;
    const auto rows = static_cast<long long>((firstY - low.y * side_) / cell) + 1;
    out_.text("ClP ").number(tiles).number(firstX, 1).number(firstY, 1).text("0 ");
    out_.number(static_cast<long long>(pattern.columns)).number(rows).text("Fudf").newLine();
  }

  void marker(PagePoint at, MarkerType type, double size, int colour) override {
    constexpr double smallest = 3, instead = 14.7;
    setColour(colour);
    collect({&at, 1});
    path_.close();
    const double half = size * side_ / 2;
    out_.text(std::string{static_cast<char>('0' + static_cast<int>(type)), ' '});
    out_.number(half < smallest ? instead : half, 1);
    out_.tenths(tenths_[0].x).tenths(tenths_[0].y).text("Mark").newLine();
  }

  void text(const PageText& text, int colour) override {
    const TextLayout layout = layOut(text, side_);
    if (!layout.isVisible) return;
    setColour(colour);
    path_.close();
    setFont(text.font < 0 || text.font >= fontCount ? 0 : text.font, layout);
    writeString(text);
    if (text.align == 0)
      out_.number(layout.degrees, 2).number(layout.anchor.x, 1).number(layout.anchor.y, 1);
    else
      out_.number(layout.degrees, 1)
          .number(text.align, 2)
          .number(layout.anchor.x, 1)
          .number(layout.anchor.y, 1);
    out_.text(text.align == 0 ? "GtX" : "GtxJ").newLine();
    const PagePoint corner{text.end.x + text.up.x - text.start.x,
                           text.end.y + text.up.y - text.start.y};
    for (const PagePoint& p : {text.start, text.end, text.up, corner}) extendBox(p);
  }

  void newPage() override {
    endPage();
    beginPage();
  }

  bool flush() override {
    path_.close();
    return out_.flush();
  }

  bool close() override {
    endPage();
    const auto points = [](double units) { return static_cast<int>(pointsPerUnit * units); };
    out_.text("%%Trailer").newLine().text("Gp$End Gp$Ps restore").newLine();
    out_.text("%%BoundingBox: ");
    out_.number(static_cast<long long>(marginLeft + points(box_.lowY)));
    out_.number(static_cast<long long>(marginFoot + across_ - points(box_.highX) - 1));
    out_.number(static_cast<long long>(marginLeft + points(box_.highY) + 1));
    out_.text(std::to_string(marginFoot + across_ - points(box_.lowX) + 1)).newLine();
    out_.text("%%Pages: " + std::to_string(pages_)).newLine();
    return out_.flush();
  }

 private:
  void writeHeader() {
    out_.text("%!PS-Adobe-2.0 EPSF-1.2")
        .newLine()
        .text("%%Title: VELM-F PostScript file")
        .newLine();
    out_.text("%%Creator: TALVO(VELM-F)")
        .newLine()
        .text("%%CreationDate: ")
        .text(fileDate())
        .newLine();
    out_.lines("%%For: ?\n%%Pages: (atend)\n%%BoundingBox: (atend)\n%%EndComments\n");
    out_.lines(postScriptProlog(across_ + marginFoot, colour_));
  }

  // A page knows nothing of the one before it.
  void beginPage() {
    out_.text("%%Page: ? " + std::to_string(++pages_)).newLine().text("PgSta").newLine();
    out_.text("0 SlC 0 SlJ 2.613 SmL").newLine();
    colourNow_ = typeNow_ = widthNow_ = fontNow_ = unknown;
    fontDefined_.reset();
    patternNow_ = {};
    (void)out_.flush();
  }

  void endPage() {
    path_.close();
    out_.text("PgEnd").newLine();
  }

  // Texts aren't clipped: one in giant letters reaches far beyond any paper.
  void extendBox(PagePoint p) {
    constexpr double farthest = 10;
    const double x = std::clamp(p.x, -farthest, farthest) * side_;
    const double y = std::clamp(p.y, -farthest, farthest) * side_;
    box_.lowX = std::min(box_.lowX, x);
    box_.highX = std::max(box_.highX, x);
    box_.lowY = std::min(box_.lowY, y);
    box_.highY = std::max(box_.highY, y);
  }

  void collect(std::span<const PagePoint> points) {
    tenths_.clear();
    for (const PagePoint& p : points) {
      extendBox(p);
      tenths_.push_back({static_cast<long long>(10 * p.x * side_ + 0.5),
                         static_cast<long long>(10 * p.y * side_ + 0.5)});
    }
  }

  void setColour(int index) {
    if (index < 0 || index >= static_cast<int>(table_.size())) index = 1;
    if (index == colourNow_) return;
    path_.close();
    colourNow_ = index;
    const Rgb& c = table_[index];
    if (colour_)
      out_.number(c.red / 255.0, 2)
          .number(c.green / 255.0, 2)
          .number(c.blue / 255.0, 2)
          .text("RGB");
    else
      out_.number((30 * c.red + 59 * c.green + 11 * c.blue) / 25500.0, 3).text("Gv");
    out_.newLine();
  }

  void setLook(const Pen& pen) {
    setColour(pen.colour);
    const int type = pen.type < 1 || pen.type > 9 ? 1 : pen.type;
    if (type > dots) setWidth(pen.width);  // the dots of a pattern are as long as the line is wide
    setType(type);
    setWidth(pen.width);
  }

  void setType(int type) {
    constexpr int halfDash = 6;
    if (type == typeNow_) return;
    path_.close();
    if (typeNow_ == dots || type == dots) out_.text(type == dots ? "1 SlC" : "0 SlC").newLine();
    if (type > dots)
      out_.number(static_cast<long long>(type == halfDash ? 4 : type))
          .text(type == halfDash ? "15 Ldef" : "30 Ldef");
    else if (typeNow_ > dots || typeNow_ == unknown)
      out_.text("Lt1");
    out_.newLine();
    typeNow_ = type;
    path_.setLook(widthNow_ / 10.0 * usualWidth, type == dots);
  }

  void setWidth(int width) {
    constexpr double thinnest = 0.01;
    if (width == widthNow_) return;
    path_.close();
    widthNow_ = width;
    const double units = width == 0 ? thinnest : width / 10.0 * usualWidth;
    out_.number(units, 2).text("SlW").newLine();
    path_.setLook(units, typeNow_ == dots);
    if (typeNow_ > dots) typeNow_ = unknown;
  }

  void defineFont(int number) {
    if (fontDefined_[number] || number >= firstSymbolFont) return;
    fontDefined_[number] = true;
    const Font& font = fonts[number];
    if (font.outlineOf < 0) {
      out_.text(font.record).number(static_cast<long long>(number)).text("Cfont").newLine();
      return;
    }
    defineFont(font.outlineOf);
    out_.text(font.name).number(static_cast<long long>(number));
    out_.number(static_cast<long long>(font.outlineOf)).text("MfO").newLine();
  }

  void setFont(int number, const TextLayout& layout) {
    const bool isNew = number != fontNow_ || !(number >= firstSymbolFont || fontDefined_[number]);
    defineFont(number);
    fontNow_ = number;
    if (!isNew && std::abs(layout.cell - cellNow_) < 0.1 &&
        std::abs(layout.height - heightNow_) < 0.1 && std::abs(layout.slant - slantNow_) < 0.01)
      return;
    cellNow_ = layout.cell;
    heightNow_ = layout.height;
    slantNow_ = layout.slant;
    const Font& font = fonts[number];
    const bool isSymbol = number >= firstSymbolFont;
    if (isSymbol) out_.text(font.name).text(" findfont ");
    out_.text("[").number(layout.cell * font.size, 2).text("0 ");
    out_.number(layout.height * font.size * layout.slant, 2);
    out_.number(layout.height * font.size, 2).text("0 0] ");
    if (isSymbol)
      out_.text("makefont setfont");
    else
      out_.number(static_cast<long long>(number)).text("Sfont");
    out_.newLine();
  }

  void writeString(const PageText& text) {
    out_.newLineAfter(60 - static_cast<int>(text.characters.size())).text("(");
    for (const char c : text.characters) {
      if (out_.column() > 70) out_.text("\\").newLine();
      const char shown = text.font < firstSymbolFont ? nationalLetter(c) : c;
      const auto code = static_cast<unsigned char>(shown);
      if (code >= 0x7F || code < 0x20) {
        const char octal[] = {'\\', static_cast<char>('0' + code / 64),
                              static_cast<char>('0' + code / 8 % 8),
                              static_cast<char>('0' + code % 8)};
        out_.text({octal, 4});
      } else {
        if (shown == '(' || shown == ')' || shown == '\\') out_.text("\\");
        out_.text({&shown, 1});
      }
    }
    out_.text(") ").newLineAfter(44);
  }

  static constexpr int unknown = -1, dots = 2;

  PostScriptWriter out_;
  PostScriptPath path_{out_};
  const bool colour_;
  int across_ = 0;   // the plot area along the upright page, in points
  double side_ = 0;  // device units in a page unit
  Sheet sheet_;
  struct {
    double lowX, highX, lowY, highY;
  } box_{};  // of everything drawn, in device units
  std::array<Rgb, 256> table_{};
  std::vector<PostScriptPath::Point> tenths_;
  int pages_ = 0;

  // What the page has been told
  int colourNow_ = unknown, typeNow_ = unknown, widthNow_ = unknown, fontNow_ = unknown;
  double cellNow_ = 0, heightNow_ = 0, slantNow_ = 0;
  std::bitset<fontCount> fontDefined_;
  FillPattern patternNow_;
};

}  // namespace

std::unique_ptr<Driver> openPostScript(const DeviceSetup& setup) {
  return std::make_unique<PostScriptDriver>(setup);
}

}  // namespace korvelt
