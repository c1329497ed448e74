#include "graphics/drivers/cgm.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <ostream>
#include <utility>
#include <vector>

#include "graphics/drivers/device_tables.h"

namespace korvelt {
namespace {

// The parameters of an element.
class Parameters {
 public:
  explicit Parameters(std::string bytes = "") : bytes_(std::move(bytes)) {}

  Parameters& integer(int value) {
    bytes_ += static_cast<char>(value >> 8);
    bytes_ += static_cast<char>(value);
    return *this;
  }
  Parameters& integers(std::initializer_list<int> values) {
    for (const int value : values) integer(value);
    return *this;
  }
  // Fixed point: a whole part and 65536ths.
  Parameters& real(double value) {
    value = std::clamp(value, -32768.0, 32767.99999);
    const double whole = std::floor(value);
    return integer(static_cast<int>(whole)).integer(static_cast<int>((value - whole) * 65536));
  }
  Parameters& colour(const Rgb& c) {
    for (const std::uint8_t channel : {c.red, c.green, c.blue})
      bytes_ += static_cast<char>(channel);
    return *this;
  }
  Parameters& text(std::string_view characters) {
    bytes_ += static_cast<char>(characters.size());
    bytes_ += characters;
    return *this;
  }
  const std::string& bytes() const { return bytes_; }

 private:
  std::string bytes_;
};

struct ElementCode {
  int group, number;
};
namespace element {
constexpr ElementCode beginMetafile{0, 1}, endMetafile{0, 2}, beginPicture{0, 3},
    beginPictureBody{0, 4}, endPicture{0, 5}, version{1, 1}, description{1, 2}, vdcType{1, 3},
    integerPrecision{1, 4}, realPrecision{1, 5}, indexPrecision{1, 6}, colourPrecision{1, 7},
    colourIndexPrecision{1, 8}, maximumColourIndex{1, 9}, colourValueExtent{1, 10},
    elementList{1, 11}, defaultsReplacement{1, 12}, characterSetList{1, 14}, scalingMode{2, 1},
    markerSizeMode{2, 4}, vdcExtent{2, 6}, backgroundColour{2, 7}, vdcRealPrecision{3, 2},
    polyline{4, 1}, polymarker{4, 3}, text{4, 4}, polygon{4, 7}, lineType{5, 2}, lineWidth{5, 3},
    lineColour{5, 4}, markerType{5, 6}, markerSize{5, 7}, markerColour{5, 8}, textFont{5, 10},
    textPrecision{5, 11}, characterExpansion{5, 12}, textColour{5, 14}, characterHeight{5, 15},
    characterOrientation{5, 16}, characterSet{5, 19}, interiorStyle{5, 22}, fillColour{5, 23},
    colourTable{5, 34};
}  // namespace element

// A short element follows one that does nothing, as if a longer header had been kept free for it.
void append(std::string& bytes, ElementCode code, const Parameters& parameters = Parameters()) {
  constexpr int longForm = 31;
  const auto length = static_cast<int>(parameters.bytes().size());
  const int header = code.group << 12 | code.number << 5;
  Parameters frame;
  if (length < longForm)
    frame.integers({0, header | length});
  else
    frame.integers({header | longForm, length});
  bytes += frame.bytes() + parameters.bytes();
  if (length % 2 == 1) bytes += '\0';
}

class CgmDriver final : public Driver {
 public:
  explicit CgmDriver(const DeviceSetup& setup)
      : file_(*setup.file), width_(setup.longMm / 10), height_(setup.shortMm / 10) {
    side_ = std::min(width_, height_);
    beginMetafile();
    beginPicture();
  }

  Sheet sheet() const override { return {width_ / side_, height_ / side_, side_ / 100}; }

  void endSegment() override { (void)flush(); }

  void colours(int first, std::span<const Rgb> table) override {
    if (first == 0 && !table.empty()) paper_ = table.front();
    Parameters parameters;
    parameters.integer(first);
    for (const Rgb& colour : table) parameters.colour(colour);
    append(bytes_, element::colourTable, parameters);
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
    constexpr std::size_t mostPoints = 4095;  // that an element can hold
    set(now_.interior, 1, element::interiorStyle);
    set(now_.fillColour, colour, element::fillColour);
    std::vector<PagePoint> points(corners.begin(), corners.end());
    std::ranges::rotate(points, points.begin() + 1);
    points.resize(std::min(points.size(), mostPoints));
    writePoints(element::polygon, points);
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
      Parameters parameters;
      for (const double component : orientation) parameters.real(component);
      append(bytes_, element::characterOrientation, parameters);
    }
    set(now_.textColour, colour, element::textColour);
    set(now_.font, text.font + 1, element::textFont);
    std::string characters = text.characters.substr(0, mostCharacters);
    for (char& c : characters) c = static_cast<char>(c & 0x7F);
    constexpr int isFinal = 1;
    Parameters parameters;
    append(bytes_, element::text, point(parameters, text.start).integer(isFinal).text(characters));
  }

  void newPage() override {
    append(bytes_, element::endPicture);
    beginPicture();
  }

  int flush() override {
    file_.write(bytes_.data(), static_cast<std::streamsize>(bytes_.size())).flush();
    bytes_.clear();
    return file_.good() ? 0 : 1;
  }

  int close() override {
    append(bytes_, element::endPicture);
    append(bytes_, element::endMetafile);
    return flush();
  }

 private:
  static constexpr int nationalLetters = 2;

  // What is in force; every picture begins with these values.
  struct Attributes {
    int lineColour = 1, lineType = 1, markerType = 3, markerColour = 1, textColour = 1, font = 1;
    int interior = 0, fillColour = 1;
    double lineWidth = 1, markerSize = -1, characterHeight = -1, expansion = 1;
    std::array<double, 4> orientation{0, 1, 1, 0};
  };

  void set(int& now, int value, ElementCode code) {
    if (std::exchange(now, value) != value) append(bytes_, code, Parameters().integer(value));
  }
  void setReal(double& now, double value, ElementCode code) {
    if (std::abs(now - value) <= 0.00001) return;
    now = value;
    append(bytes_, code, Parameters().real(value));
  }

  Parameters& point(Parameters& parameters, PagePoint p) const {
    return parameters.real(p.x * side_).real(p.y * side_);
  }
  void writePoints(ElementCode code, std::span<const PagePoint> points) {
    Parameters parameters;
    for (const PagePoint& p : points) point(parameters, p);
    append(bytes_, code, parameters);
  }

  void beginMetafile() {
    const auto write = [this](ElementCode code, std::initializer_list<int> values) {
      append(bytes_, code, Parameters().integers(values));
    };
    append(bytes_, element::beginMetafile, Parameters().text("CGM " + fileDate()));
    write(element::version, {1});
    append(bytes_, element::description, Parameters().text("VELM-F: CGM driver 1994-06"));
    write(element::vdcType, {1});
    write(element::integerPrecision, {16});
    write(element::realPrecision, {1, 16, 16});
    write(element::indexPrecision, {16});
    write(element::colourPrecision, {8});
    write(element::colourIndexPrecision, {16});
    write(element::maximumColourIndex, {32767});
    append(bytes_, element::colourValueExtent,
           Parameters().colour({0, 0, 0}).colour({255, 255, 255}));
    write(element::elementList, {1, -1, 1});
    Parameters characterSets;  // ISO 646 and its national forms, by their registered letters
    for (const char c : std::string_view("B`GKfAYZL`H")) characterSets.integer(0).text({&c, 1});
    append(bytes_, element::characterSetList, characterSets);
    append(bytes_, element::defaultsReplacement, defaults());
  }

  Parameters defaults() {
    constexpr int strokePrecision = 2;
    std::string all = std::exchange(bytes_, "");
    append(bytes_, element::vdcRealPrecision, Parameters().integers({1, 16, 16}));
    append(bytes_, element::markerSizeMode, Parameters().integer(0));
    append(bytes_, element::vdcExtent, Parameters().real(0).real(0).real(width_).real(height_));
    append(bytes_, element::textPrecision, Parameters().integer(strokePrecision));
    append(bytes_, element::characterSet, Parameters().integer(nationalLetters));
    colours(0, standardColours().first(8));
    return Parameters(std::exchange(bytes_, std::move(all)));
  }

  void beginPicture() {
    char name[16];
    const int number = ++pictures_;
    std::snprintf(name, sizeof name, number > 999 ? "PICTURE ***" : "PICTURE %03d", number);
    append(bytes_, element::beginPicture, Parameters().text(name));
    append(bytes_, element::backgroundColour, Parameters().colour(paper_));
    // Metric: a unit is 10 mm. The factor alone is in floating point.
    constexpr int metric = 1, tenHigh = 0x4120, tenLow = 0;
    append(bytes_, element::scalingMode, Parameters().integers({metric, tenHigh, tenLow}));
    append(bytes_, element::beginPictureBody);
    now_ = {};
  }

  std::ostream& file_;
  std::string bytes_;
  const double width_, height_;  // centimetres, which are the units of the metafile
  double side_ = 0;              // of a page unit
  Rgb paper_{255, 255, 255};
  int pictures_ = 0;
  Attributes now_;
};

}  // namespace

std::unique_ptr<Driver> openCgm(const DeviceSetup& setup) {
  return std::make_unique<CgmDriver>(setup);
}

}  // namespace korvelt
