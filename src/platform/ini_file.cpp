#include "platform/ini_file.h"

#include <strings.h>

#include <cstdlib>
#include <fstream>

namespace korvelt {
namespace {

std::string trimmed(std::string_view text) {
  constexpr std::string_view blanks = " \t\r";
  std::size_t first = text.find_first_not_of(blanks);
  if (first == std::string_view::npos) return "";
  return std::string(text.substr(first, text.find_last_not_of(blanks) - first + 1));
}

bool sameWord(const std::string& a, const std::string& b) {
  return strcasecmp(a.c_str(), b.c_str()) == 0;
}

std::ifstream openIniFile(const std::string& name) {
  if (name.find('/') != std::string::npos) return std::ifstream(name);
  if (const char* home = std::getenv("HOME"))
    if (std::ifstream file(std::string(home) + "/" + name); file) return file;
  return std::ifstream("/etc/" + name);
}

}  // namespace

std::optional<std::string> iniValue(std::string_view file, std::string_view section,
                                    std::string_view key) {
  std::ifstream input = openIniFile(std::string(file));
  const std::string wantedSection(section), wantedKey(key);
  bool inSection = false;
  for (std::string line; std::getline(input, line);) {
    line = trimmed(line);
    if (line.empty() || line[0] == ';') continue;
    if (line[0] == '[') {
      inSection = sameWord(trimmed(line.substr(1, line.find(']') - 1)), wantedSection);
      continue;
    }
    std::size_t equals = line.find('=');
    if (!inSection || equals == std::string::npos) continue;
    if (!sameWord(trimmed(line.substr(0, equals)), wantedKey)) continue;
    std::string value = trimmed(line.substr(equals + 1));
    bool quoted = value.size() >= 2 && value.front() == value.back() &&
                  (value.front() == '"' || value.front() == '\'');
    return quoted ? value.substr(1, value.size() - 2) : value;
  }
  return std::nullopt;
}

}  // namespace korvelt
