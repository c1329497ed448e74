#include "ui/description/source.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "base/environment.h"

namespace korvelt {
namespace {

// The folders of the suite where include files stand: an environment variable and a folder below.
struct IncludeFolder {
  std::string_view variable;
  std::string_view below;
};
constexpr IncludeFolder includeFolders[] = {
    {"TALVO_WRK", "/"}, {"TALVO_MAIN", "/inc/"}, {"TALVO_OFF", "/inc/"}};

}  // namespace

void DescriptionSource::openText(std::string_view builtIn) {
  files_.push_back({"", std::string(builtIn)});
}

bool DescriptionSource::open(const std::string& path) {
  std::error_code ignored;
  std::ifstream file(path, std::ios::binary);
  if (!file || std::filesystem::is_directory(path, ignored)) return false;
  files_.push_back({path, std::string(std::istreambuf_iterator<char>(file), {})});
  return true;
}

void DescriptionSource::include(std::string_view name) {
  // A file that includes itself would never end.
  constexpr std::size_t deepest = 50;
  if (files_.size() >= deepest)
    throw DescriptionError{"Too many menu files include each other: " + std::string(name)};
  std::string path(name);
  std::replace(path.begin(), path.end(), '\\', '/');
  for (const IncludeFolder& folder : includeFolders) {
    const std::string root = UTGENV(folder.variable);
    if (!root.empty() && open(root + std::string(folder.below) + path)) return;
  }
  throw DescriptionError{"Cannot open menu file: " + std::string(name)};
}

char DescriptionSource::peek(std::size_t ahead) const {
  const File& file = files_.back();
  return file.position + ahead < file.text.size() ? file.text[file.position + ahead] : '\0';
}

char DescriptionSource::next() {
  File& file = files_.back();
  if (file.position >= file.text.size()) return '\0';
  const char c = file.text[file.position++];
  if (c == '\n') ++file.line;
  return c;
}

bool DescriptionSource::skip(std::string_view text) {
  File& file = files_.back();
  if (file.text.compare(file.position, text.size(), text) != 0) return false;
  file.position += text.size();
  return true;
}

bool DescriptionSource::closeFile() {
  if (files_.size() == 1) return false;
  files_.pop_back();
  return true;
}

std::string DescriptionSource::place() const {
  std::string text;
  for (std::size_t i = files_.size(); i-- > 0;) {
    const File& file = files_[i];
    text += (text.empty() ? "Error near line " : "Included at line ") + std::to_string(file.line);
    text += " in " + (file.path.empty() ? "menu description (C source)" : file.path) + "\n";
  }
  return text;
}

}  // namespace korvelt
