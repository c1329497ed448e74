#include "graphics/drivers/hpgl_writer.h"

#include <cmath>
#include <ostream>

#include "graphics/drivers/device_tables.h"

namespace korvelt {

HpglWriter& HpglWriter::text(std::string_view text) {
  buffer_ += text;
  return *this;
}

HpglWriter& HpglWriter::number(long long value) { return text(std::to_string(value)); }

HpglWriter& HpglWriter::real(double value) {
  const auto thousandths = static_cast<long long>(std::abs(value) * 1000 + 0.5);
  if (value < 0) buffer_ += '-';
  if (thousandths >= 1000) number(thousandths / 1000);
  std::string decimals = std::to_string(1000 + thousandths % 1000).substr(1);
  while (decimals.size() > 1 && decimals.back() == '0') decimals.pop_back();
  return text(".").text(decimals);
}

HpglWriter& HpglWriter::label(std::string_view label) {
  return text("LB").text(printable(label)).text(labelEnd);
}

bool HpglWriter::flush() {
  file_.write(buffer_.data(), static_cast<std::streamsize>(buffer_.size())).flush();
  buffer_.clear();
  return file_.good();
}

}  // namespace korvelt
