// Writes results files (docs/frame-files.md).
#pragma once

#include <bit>
#include <cstdint>
#include <fstream>
#include <span>
#include <string>
#include <string_view>

namespace makeframe {

class ResultsWriter {
 public:
  ResultsWriter() {
    bytes_ = "KORVZUN1";
    word(1);
  }

  void record(std::string_view name, std::span<const float> values) {
    std::string padded(name.substr(0, 8));
    padded.resize(8, ' ');
    bytes_ += padded;
    word(static_cast<std::uint32_t>(values.size()));
    for (const float each : values) word(std::bit_cast<std::uint32_t>(each));
  }
  void record(std::string_view name, std::initializer_list<float> values) {
    record(name, std::span(values.begin(), values.size()));
  }

  // The whole file; nothing can be added after it.
  const std::string& finish() {
    record("END", {});
    return bytes_;
  }

 private:
  void word(std::uint32_t value) {  // the lowest byte first
    for (int shift = 0; shift < 32; shift += 8) bytes_ += static_cast<char>(value >> shift & 0xff);
  }

  std::string bytes_;
};

}  // namespace makeframe
