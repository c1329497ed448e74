#include "graphics/drivers/metafile/driver.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <ostream>
#include <utility>
#include <vector>

#include "graphics/drivers/device_tables.h"
#include "graphics/drivers/metafile/encoding.h"

namespace korvelt {
namespace {

class MetafileDriver final : public Driver {
 public:
  MetafileDriver(const DeviceSetup& setup, const MetafileEncoding& encoding)
      : encoding_(encoding),
        file_(*setup.file),
        width_(setup.longMm / 10),
        height_(setup.shortMm / 10) {
    side_ = std::min(width_, height_);
    beginMetafile();
    beginPicture();
  }

  Sheet sheet() const override { return {width_ / side_, height_ / side_, side_ / 100}; }

  void endSegment() override { (void)flush(); }

  void colours(int first, std::span<const Rgb> table) override {
    if (first == 0 && !table.empty()) paper_ = table.front();
    Values values{first};
    values.insert(values.end(), table.begin(), table.end());
    write(element::colourTable, values);
  }

  void polyline(std::span<const PagePoint> points, const Pen& pen) override {
    constexpr std::size_t mostPoints = 128;
    constexpr int dots = 2, types[] = {1, 1, 1, 3, 2, 4, 5};  // by pen type
    set(now_.lineColour, pen.colour, element::lineColour);
    setReal(now_.lineWidth, std::max(pen.width / 10.0, 0.1), element::lineWidth);
    set(now_.lineType,
        pen.type < 1   ? 1
        : pen.type > 6 ? -pen.type
                       : types[pen.type],
        element::lineType);
    if (pen.type == dots) {
      for (const PagePoint& point : points.subspan(1))
        writePoints(element::polyline, std::array{point, point});
      return;
    }
    for (std::size_t first = 0; first + 1 < points.size(); first += mostPoints - 1)
      writePoints(element::polyline,
                  points.subspan(first, std::min(mostPoints, points.size() - first)));
  }

  void polygon(std::span<const PagePoint> corners, int colour) override {
    setInterior({1, "SOLID"});
    set(now_.fillColour, colour, element::fillColour);
    writeArea(corners);
  }

  void pave(std::span<const PagePoint> corners, const FillPattern& pattern) override {
    constexpr int index = 1;          // the one that is in force from the start
    const double cell = side_ / 512;  // centimetres
    if (pattern != now_.pattern) {
      Values values{index, pattern.columns, pattern.rows()};
      values.insert(values.end(), encoding_.usualCells.begin(), encoding_.usualCells.end());
      values.emplace_back(pattern.cells);
      write(element::patternTable, values);
      write(element::patternSize, {0.0, cell * pattern.rows(), cell * pattern.columns, 0.0});
      now_.pattern = pattern;
    }
    setInterior({2, "PAT"});
    writeArea(corners);
  }

  void marker(PagePoint at, MarkerType type, double size, int colour) override {
    constexpr int types[] = {1, -1, -2, 2, 5, -5, -6, 4, 3};
    constexpr double smallest = 0.3 / 3.1, instead = 0.3;  // centimetres
    set(now_.markerType, types[static_cast<int>(type)], element::markerType);
    set(now_.markerColour, colour, element::markerColour);
    const double wanted = size * side_;
    setReal(now_.markerSize, wanted < smallest ? instead : wanted, element::markerSize);
    writePoints(element::polymarker, {&at, 1});
  }

  void text(const PageText& text, int colour) override {
    constexpr std::size_t mostCharacters = 254;
    const double dx = text.end.x - text.start.x, dy = text.end.y - text.start.y;
    const double upX = text.up.x - text.start.x, upY = text.up.y - text.start.y;
    const double length = std::hypot(dx, dy), upLength = std::hypot(upX, upY);
    if (text.characters.empty() || !(length > 0) || !(upLength > 0)) return;
    const double height = letterHeight * upLength * side_;
    const double pitch = length * side_ / static_cast<double>(text.characters.size());
    setReal(now_.characterHeight, height, element::characterHeight);
    setReal(now_.expansion, pitch / height, element::characterExpansion);
    const std::array<double, 4> orientation{upX / upLength, upY / upLength, dx / length,
                                            dy / length};
    const auto isSame = [](double a, double b) { return std::abs(a - b) <= 0.0001; };
    if (!std::ranges::equal(orientation, now_.orientation, isSame)) {
      now_.orientation = orientation;
      write(element::characterOrientation, {orientation.begin(), orientation.end()});
    }
    set(now_.textColour, colour, element::textColour);
    set(now_.font, text.font + 1, element::textFont);
    write(element::text, {centimetres(text.start), Keyword{1, "FINAL"},
                          printable(text.characters).substr(0, mostCharacters)});
  }

  void newPage() override {
    write(element::endPicture);
    beginPicture();
  }

  bool flush() override {
    file_.write(bytes_.data(), static_cast<std::streamsize>(bytes_.size())).flush();
    bytes_.clear();
    return file_.good();
  }

  bool close() override {
    write(element::endPicture);
    write(element::endMetafile);
    return flush();
  }

 private:
  using Values = MetafileEncoding::Values;

  // What is in force; every picture begins with these values.
  struct Attributes {
    int lineColour = 1, lineType = 1, markerType = 3, markerColour = 1, textColour = 1, font = 1;
    int fillColour = 1, interior = 0;
    FillPattern pattern{};
    double lineWidth = 1, markerSize = -1, characterHeight = -1, expansion = 1;
    std::array<double, 4> orientation{0, 1, 1, 0};
  };

  void write(ElementCode code, const Values& values = {}) {
    bytes_ += encoding_.write(code, values);
  }
  void set(int& now, int value, ElementCode code) {
    if (std::exchange(now, value) != value) write(code, {value});
  }
  void setReal(double& now, double value, ElementCode code) {
    if (std::abs(now - value) <= 0.00001) return;
    now = value;
    write(code, {value});
  }

  void setInterior(const Keyword& style) {
    if (std::exchange(now_.interior, style.number) != style.number)
      write(element::interiorStyle, {style});
  }
  void writeArea(std::span<const PagePoint> corners) {
    constexpr std::size_t mostPoints = 4095;  // that an element can hold
    std::vector<PagePoint> points(corners.begin(), corners.end());
    std::ranges::rotate(points, points.begin() + 1);
    points.resize(std::min(points.size(), mostPoints));
    writePoints(element::polygon, points);
  }

  PagePoint centimetres(PagePoint p) const { return {p.x * side_, p.y * side_}; }
  void writePoints(ElementCode code, std::span<const PagePoint> points) {
    Values values;
    for (const PagePoint& p : points) values.emplace_back(centimetres(p));
    write(code, values);
  }

  void beginMetafile() {
    write(element::beginMetafile, {"CGM " + fileDate()});
    write(element::version, {1});
    write(element::description, {std::string("VELM-F: CGM driver 1994-06")});
    write(element::vdcType, {Keyword{1, "REAL"}});
    write(element::integerPrecision, encoding_.integerPrecision);
    write(element::realPrecision, encoding_.realPrecision);
    write(element::indexPrecision, encoding_.indexPrecision);
    write(element::colourPrecision, encoding_.colourPrecision);
    write(element::colourIndexPrecision, encoding_.colourIndexPrecision);
    write(element::maximumColourIndex, {32767});
    write(element::colourValueExtent, {Rgb{0, 0, 0}, Rgb{255, 255, 255}});
    write(element::elementList, encoding_.elementList);
    Values characterSets;  // ISO 646 and its national forms, by their registered letters
    for (const char c : std::string_view("B`GKfAYZL`H")) {
      characterSets.emplace_back(Keyword{0, "STD94"});
      characterSets.emplace_back(std::string(1, c));
    }
    write(element::characterSetList, characterSets);
    writeDefaults();
  }

  void writeDefaults() {
    constexpr int nationalLetters = 2;
    const std::string before = std::exchange(bytes_, "");
    write(element::vdcRealPrecision, encoding_.realPrecision);
    write(element::markerSizeMode, {Keyword{0, "ABSOLUTE"}});
    write(element::vdcExtent, {PagePoint{0, 0}, PagePoint{width_, height_}});
    write(element::textPrecision, {Keyword{2, "STROKE"}});
    write(element::characterSet, {nationalLetters});
    colours(0, standardColours().first(8));
    bytes_ = before + encoding_.writeDefaults(bytes_);
  }

  void beginPicture() {
    char name[16];
    const int number = ++pictures_;
    std::snprintf(name, sizeof name, number > 999 ? "PICTURE ***" : "PICTURE %03d", number);
    write(element::beginPicture, {std::string(name)});
    write(element::backgroundColour, {paper_});
    write(element::scalingMode, {Keyword{1, "METRIC"}, FloatingPoint{10}});  // a unit is 10 mm
    write(element::beginPictureBody);
    now_ = {};
  }

  const MetafileEncoding& encoding_;
  std::ostream& file_;
  std::string bytes_;
  const double width_, height_;  // centimetres, which are the units of the metafile
  double side_ = 0;              // of a page unit
  Rgb paper_{255, 255, 255};
  int pictures_ = 0;
  Attributes now_;
};

}  // namespace

std::unique_ptr<Driver> openBinaryMetafile(const DeviceSetup& setup) {
  return std::make_unique<MetafileDriver>(setup, binaryEncoding());
}
std::unique_ptr<Driver> openCharacterMetafile(const DeviceSetup& setup) {
  return std::make_unique<MetafileDriver>(setup, characterEncoding());
}
std::unique_ptr<Driver> openClearTextMetafile(const DeviceSetup& setup) {
  return std::make_unique<MetafileDriver>(setup, clearTextEncoding());
}

}  // namespace korvelt
