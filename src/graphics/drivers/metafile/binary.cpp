// The binary encoding, ISO 8632-3: integers of 16 bits, real numbers in fixed point.
#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>

#include "graphics/drivers/metafile/encoding.h"

namespace korvelt {
namespace {

struct Writer {
  std::string bytes;

  void operator()(int value) {
    bytes += static_cast<char>(value >> 8);
    bytes += static_cast<char>(value);
  }
  // A whole part and 65536ths.
  void operator()(double value) {
    value = std::clamp(value, -32768.0, 32767.99999);
    const double whole = std::floor(value);
    (*this)(static_cast<int>(whole));
    (*this)(static_cast<int>((value - whole) * 65536));
  }
  void operator()(FloatingPoint number) {
    const auto bits = std::bit_cast<std::uint32_t>(static_cast<float>(number.value));
    (*this)(static_cast<int>(bits >> 16));
    (*this)(static_cast<int>(bits & 0xFFFF));
  }
  void operator()(const Keyword& keyword) { (*this)(keyword.number); }
  void operator()(const Rgb& c) {
    for (const std::uint8_t channel : {c.red, c.green, c.blue}) bytes += static_cast<char>(channel);
  }
  void operator()(PagePoint p) {
    (*this)(p.x);
    (*this)(p.y);
  }
  void operator()(const std::string& text) {
    bytes += static_cast<char>(text.size());
    bytes += text;
  }
  void operator()(const std::vector<int>& list) {
    for (const int value : list) (*this)(value);
  }
};

// A short element follows one that does nothing, as if a longer header had been kept free for it.
std::string framed(ElementCode code, const std::string& parameters) {
  constexpr int longForm = 31;
  const auto length = static_cast<int>(parameters.size());
  const int header = code.group << 12 | code.number << 5;
  Writer writer;
  writer(length < longForm ? 0 : header | longForm);
  writer(length < longForm ? header | length : length);
  return writer.bytes + parameters + (length % 2 == 1 ? std::string(1, '\0') : "");
}

std::string write(ElementCode code, const MetafileEncoding::Values& values) {
  Writer writer;
  for (const ElementValue& value : values) std::visit(writer, value);
  return framed(code, writer.bytes);
}

std::string writeDefaults(const std::string& elements) {
  return framed(element::defaultsReplacement, elements);
}

}  // namespace

const MetafileEncoding& binaryEncoding() {
  static const MetafileEncoding encoding{write, writeDefaults, {16},       {1, 16, 16}, {16},
                                         {8},   {16},          {1, -1, 1}, {0}};
  return encoding;
}

}  // namespace korvelt
