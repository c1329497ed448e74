#include "graphics/drivers/postscript/writer.h"

#include <charconv>
#include <cmath>
#include <ostream>

namespace korvelt {
namespace {

constexpr std::size_t largeBuffer = 1 << 16;

}  // namespace

PostScriptWriter& PostScriptWriter::text(std::string_view text) {
  buffer_ += text;
  return *this;
}

PostScriptWriter& PostScriptWriter::number(long long value) {
  char digits[24];
  buffer_.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
  buffer_ += ' ';
  return *this;
}

PostScriptWriter& PostScriptWriter::number(double value, int decimals) {
  constexpr long long powers[] = {1, 10, 100, 1000};
  const auto scaled =
      static_cast<long long>(std::abs(value) * static_cast<double>(powers[decimals]) + 0.5);
  if (value < 0) buffer_ += '-';
  number(scaled / powers[decimals]);
  long long fraction = scaled % powers[decimals];
  if (fraction == 0) return *this;
  buffer_.back() = '.';
  for (int left = decimals; fraction != 0; fraction %= powers[left])
    buffer_ += static_cast<char>('0' + fraction / powers[--left]);
  buffer_ += ' ';
  return *this;
}

PostScriptWriter& PostScriptWriter::tenths(long long value) {
  if (value < 0) buffer_ += '-';
  value = std::abs(value);
  number(value / 10);
  if (value % 10 == 0) return *this;
  buffer_.back() = '.';
  buffer_ += static_cast<char>('0' + value % 10);
  buffer_ += ' ';
  return *this;
}

PostScriptWriter& PostScriptWriter::newLine() {
  if (column() == 0) return *this;
  buffer_ += '\n';
  lineStart_ = buffer_.size();
  if (buffer_.size() >= largeBuffer) (void)flush();
  return *this;
}

PostScriptWriter& PostScriptWriter::newLineAfter(int characters) {
  return column() > characters ? newLine() : *this;
}

void PostScriptWriter::lines(std::string_view text) {
  newLine();
  buffer_ += text;
  lineStart_ = buffer_.size();
}

bool PostScriptWriter::flush() {
  file_.write(buffer_.data(), static_cast<std::streamsize>(buffer_.size())).flush();
  buffer_.clear();
  lineStart_ = 0;
  return file_.good();
}

}  // namespace korvelt
