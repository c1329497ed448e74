#include "graphics/drivers/neutral_file.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <ostream>
#include <utility>
#include <vector>

#include "graphics/drivers/device_tables.h"

namespace korvelt {
namespace {

// A command is a word with its number in the low byte and a parameter above it, then its operands.
// The commands for places leave out z, which bit 10 tells.
enum Command : std::int32_t {
  moveTo = 0x415,
  drawTo = 0x435,
  textEnd = 0x455,
  textUp = 0x495,
  textAlignment = 0x244,
  markerSize = 0x164,
  textCell = 0x274,
  pageWindow = 0x694,
  pageViewport = 0x6B4,
  writeText = 0x17,
  drawMarker = 0x08,
  setLineType = 0x18,
  setLineWidth = 0x2C,
  clearPage = 0x48,
  fillArea = 0xB8,
  nationalLetters = 0x2C8,
  setFont = 0xD8,
  setColour = 0x10B,
  colourTable = 0x1B,
  endOfSegment = 0x0A,
};

class NeutralFileDriver final : public Driver {
 public:
  explicit NeutralFileDriver(const DeviceSetup& setup) : file_(*setup.file) {}

  Sheet sheet() const override { return {1, 1, 0.2}; }

  void beginSegment() override {
    put(1 << 4 | endOfSegment);
    for (const Command whole : {pageWindow, pageViewport}) {
      put(whole);
      for (int axis = 0; axis < 3; ++axis) putReals({1, 0.5});  // extent and centre
    }
    now_ = {};
    fontNow_ = -1;
  }
  void endSegment() override { put(endOfSegment); }

  void colours(int first, std::span<const Rgb> table) override {
    constexpr std::size_t mostColours = 38;  // in one command
    for (std::size_t i = 0; i < table.size(); i += mostColours) {
      const auto part = table.subspan(i, std::min(mostColours, table.size() - i));
      put(colourTable, 1 + 3 * static_cast<int>(part.size()));
      put(first + static_cast<int>(i));
      for (const Rgb& c : part)
        for (const int channel : {c.red, c.green, c.blue}) put(channel);
    }
  }

  void polyline(std::span<const PagePoint> points, const Pen& pen) override {
    setLook(pen);
    putPlace(moveTo, points.front());
    for (const PagePoint& point : points.subspan(1)) putPlace(drawTo, point);
  }

  void polygon(std::span<const PagePoint> corners, int colour) override {
    constexpr int solid = 1;
    setLook({.colour = colour});
    put(fillArea, solid);
    putPlace(moveTo, corners.front());
    for (const PagePoint& corner : corners.subspan(1)) putPlace(drawTo, corner);
    putPlace(drawTo, corners.front());
    put(fillArea);
  }

  void marker(PagePoint at, MarkerType type, double size, int colour) override {
    setLook({.colour = colour});
    put(markerSize);
    putReals({size});
    putPlace(moveTo, at);
    put(drawMarker, static_cast<int>(type));
  }

  void text(const PageText& text, int colour) override {
    setLook({.colour = colour});
    if (std::exchange(fontNow_, text.font) != text.font) {
      put(nationalLetters);
      put(setFont, text.font);
      put(textCell);
      putReals({letterWidth, letterHeight});
    }
    putPlace(moveTo, text.start);
    put(textAlignment);
    putReals({text.align, 0});
    putPlace(textEnd, text.end);
    putPlace(textUp, text.up);
    // Two characters in a word.
    const std::string& characters = text.characters;
    put(writeText, static_cast<int>(characters.size()));
    for (std::size_t i = 0; i < characters.size(); i += 2) {
      const auto code = [&](std::size_t at) {
        return at < characters.size() ? static_cast<unsigned char>(characters[at]) : 0;
      };
      put(code(i) << 8 | code(i + 1));
    }
  }

  void newPage() override { put(clearPage); }

  bool flush() override { return file_.flush().good(); }
  bool close() override {
    constexpr int lastPage = 255;
    const std::vector<std::int32_t> begun = record_;
    put(clearPage, lastPage);
    record_.resize(recordWords);  // the rest holds nothing
    writeRecord();
    record_ = begun;
    return flush();
  }

 private:
  static constexpr std::size_t recordWords = 280;
  static constexpr std::int32_t fileCode = 'T' | 'V' << 8 | 'E' << 16 | 'L' << 24;

  void put(std::int32_t word) {
    record_.push_back(word);
    if (record_.size() == recordWords) writeRecord();
  }
  void put(Command command, int parameter) { put(command | parameter << 8); }
  void putReals(std::initializer_list<double> values) {
    for (const double value : values) put(std::bit_cast<std::int32_t>(static_cast<float>(value)));
  }
  void putPlace(Command command, PagePoint p) {
    put(command);
    putReals({p.x, p.y});
  }

  void setLook(const Pen& pen) {
    if (std::exchange(now_.colour, pen.colour) != pen.colour) {
      put(setColour);
      put(pen.colour);
    }
    if (std::exchange(now_.type, pen.type) != pen.type) put(setLineType, pen.type);
    if (std::exchange(now_.width, pen.width) != pen.width) put(setLineWidth, pen.width);
  }

  // Between two words that hold its length in bytes.
  void writeRecord() {
    constexpr std::int32_t length = 4 * recordWords;
    const auto write = [this](const std::int32_t* words, std::size_t count) {
      file_.write(reinterpret_cast<const char*>(words), static_cast<std::streamsize>(4 * count));
    };
    write(&length, 1);
    write(record_.data(), record_.size());
    write(&length, 1);
    record_ = {fileCode};
  }

  std::ostream& file_;
  std::vector<std::int32_t> record_{fileCode};
  Pen now_;
  int fontNow_ = -1;
};

}  // namespace

std::unique_ptr<Driver> openNeutralFile(const DeviceSetup& setup) {
  return std::make_unique<NeutralFileDriver>(setup);
}

}  // namespace korvelt
