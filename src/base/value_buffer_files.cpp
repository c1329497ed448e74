#include <cstdio>
#include <fstream>

#include "base/clock.h"
#include "base/messages.h"
#include "base/text.h"
#include "base/value_buffers.h"

namespace korvelt {
namespace {

template <typename Number>
std::string formatted(const char* format, Number value) {
  char text[40];
  std::snprintf(text, sizeof text, format, value);
  return text;
}

std::string shown(int value) { return std::to_string(value); }
std::string shown(float value) { return formatted("%.10g", value); }
std::string shown(double value) { return formatted("%.15g", value); }
std::string shown(const std::string& text) { return text; }

template <typename T>
std::string dataLine(const T& value) {
  return ' ' + shown(value) + '\n';
}
std::string dataLine(const std::string& text) { return ' ' + CsQuoteBl(text, '"') + '\n'; }

template <typename T>
std::string dataLine(const std::vector<T>& values) {
  std::string lines = formatted("%6zu\n", values.size());
  for (const T& value : values) {
    const std::string quote = std::is_same_v<T, std::string> ? "\"" : "";
    lines += "     " + quote + shown(value) + quote + '\n';
  }
  return lines;
}

template <typename T>
std::string listingLines(const T& value) {
  return "      " + shown(value) + '\n';
}
template <typename T>
std::string listingLines(const std::vector<T>& values) {
  std::string lines;
  for (const T& value : values) lines += listingLines(value);
  return lines;
}

// Writes the text and gives what went wrong, nothing when all is well.
std::string write(const std::string& text, std::string_view path, std::ios::openmode mode) {
  if (path.empty()) {
    std::fwrite(text.data(), 1, text.size(), stdout);
    return std::fflush(stdout) == 0 ? "" : "Cannot write all of the standard output.";
  }
  const std::string name(path);
  std::ofstream file(name, mode);
  if (!file.is_open()) return "Cannot open " + name + " for write access.";
  file << text << std::flush;
  return file ? "" : "Cannot write all of " + name;
}

bool fail(std::string_view routine, std::initializer_list<std::string_view> explanation) {
  for (std::string_view line : explanation) MSGPUT(line);
  MSGSTS("DATABUF", routine, cannotWriteFile, StatusWord::Error);
  return false;
}

}  // namespace

bool BfBufWrite(std::string_view path) {
  std::string text =
      "% Format:  TYP key value            for INT DBL REA TXT\n"
      "%     or:  TYP key nval\n"
      "%          one value per line       for IVC DVC RVC TVC\n"
      "%     or:  % Comment text, not allowed within xVC data\n"
      "%\n";
  text += "% Written " + UTDATE() + ' ' + UTTIME();
  if (!path.empty()) text.append(" to: ").append(path);
  text += "\n%\n";
  for (const BufferEntry& entry : BfEntries()) {
    text.append(" ").append(entry.typeName()).append(" ").append(CsQuoteBl(entry.key, '"'));
    text += std::visit([](const auto& value) { return dataLine(value); }, entry.value);
  }
  const std::string problem = write(text + "% End of data\n", path, std::ios::trunc);
  return problem.empty() || fail("BfBufWrite", {problem, "Cannot write buffer contents."});
}

bool BfBufDump(std::string_view path, bool append) {
  std::string text;
  for (const BufferEntry& entry : BfEntries()) {
    text += "  " + entry.key + " :\n";
    text += std::visit([](const auto& value) { return listingLines(value); }, entry.value);
  }
  const std::string problem = write(text, path, append ? std::ios::app : std::ios::trunc);
  return problem.empty() || fail("BfBufDump", {"Cannot dump buffer contents.", problem});
}

}  // namespace korvelt
