// The character encoding, ISO 8632-2: printable bytes of 5 or 6 data bits.
#include <array>
#include <cmath>

#include "graphics/drivers/metafile/encoding.h"

namespace korvelt {
namespace {

constexpr std::string_view startOfString = "\x1BX", endOfString = "\x1B\\";

// In groups of 5 bits, the highest first; the first one gives a bit to the sign.
std::string basic(long long magnitude, bool isNegative) {
  constexpr int mark = 64, goesOn = 32, sign = 16;
  std::string bytes;
  do {
    bytes.insert(bytes.begin(), static_cast<char>(mark | goesOn | (magnitude & 31)));
    magnitude >>= 5;
  } while (magnitude > 0);
  if (bytes.front() & sign) bytes.insert(bytes.begin(), static_cast<char>(mark | goesOn));
  if (isNegative) bytes.front() = static_cast<char>(bytes.front() | sign);
  bytes.back() = static_cast<char>(bytes.back() & ~goesOn);
  return bytes;
}

struct Writer {
  std::string bytes;

  void operator()(int value) { bytes += basic(std::abs(value), value < 0); }
  void operator()(double value) {
    bytes += basic(static_cast<long long>(std::abs(value) * 65536), value < 0);
  }
  void operator()(FloatingPoint number) { (*this)(number.value); }
  void operator()(const Keyword& keyword) { (*this)(keyword.number); }
  // Two planes of the three channels in each byte.
  void operator()(const Rgb& c) {
    for (int bit = 7; bit > 0; bit -= 2) {
      const auto plane = [&](int b) {
        return (c.red >> b & 1) << 2 | (c.green >> b & 1) << 1 | (c.blue >> b & 1);
      };
      bytes += static_cast<char>(64 | plane(bit) << 3 | plane(bit - 1));
    }
  }
  void operator()(PagePoint p) {
    (*this)(p.x);
    (*this)(p.y);
  }
  void operator()(const std::string& text) {
    bytes += startOfString;
    bytes += text;
    bytes += endOfString;
  }
  void operator()(const std::vector<int>& list) {
    for (const int value : list) (*this)(value);
  }
};

std::string opcode(ElementCode code) {
  const auto [group, number] = code;
  const auto bytes = [](int first, int second) {
    return std::string{static_cast<char>(first), static_cast<char>(second)};
  };
  if (group == 4) return {static_cast<char>(0x1F + number)};
  if (group == 1 && number > 12) return bytes(0x31, 0x20 + number);
  if (group != 5 || number <= 8) return bytes(0x30 + group, 0x1F + number);
  if (number <= 20) return bytes(0x35, 0x27 + number);
  return bytes(0x36, (number < 34 ? 0x0B : 0x0E) + number);
}

std::string write(ElementCode code, const MetafileEncoding::Values& values) {
  Writer writer{opcode(code)};
  if (code == element::beginMetafile) writer.bytes += endOfString;
  if (code == element::elementList)
    return writer.bytes +
           "\x1BX"
           "A"
           "\x1B\\\n";
  // Lines and areas go from point to point by steps.
  const bool hasSteps = code == element::polyline || code == element::polygon;
  PagePoint last{0, 0};
  for (const ElementValue& value : values) {
    const PagePoint* const point = std::get_if<PagePoint>(&value);
    if (!point || !hasSteps) {
      std::visit(writer, value);
      continue;
    }
    writer(PagePoint{point->x - last.x, point->y - last.y});
    last = *point;
  }
  return writer.bytes + '\n';
}

std::string writeDefaults(const std::string& elements) { return "1+" + elements + "1,\n"; }

}  // namespace

const MetafileEncoding& characterEncoding() {
  static const MetafileEncoding encoding{
      write, writeDefaults, {16}, {16, -16, -16, 1}, {14}, {8}, {16}, {}, {0, 0}};
  return encoding;
}

}  // namespace korvelt
