#include "base/paths.h"

#include <filesystem>

namespace korvelt {

int UtLastSep(std::string_view path) { return static_cast<int>(path.find_last_of("/\\")); }

int UtExtPos(std::string_view path) {
  return static_cast<int>(path.find('.', UtLastSep(path) + 1));
}

std::optional<std::string> UtDirPart(std::string_view path) {
  const int separator = UtLastSep(path);
  if (separator < 0) return std::nullopt;
  return std::string(path.substr(0, separator + 1));
}

std::optional<std::string> UtBaseName(std::string_view path) {
  const std::string_view name = path.substr(UtLastSep(path) + 1);
  if (name.starts_with('.')) return std::nullopt;
  return std::string(name.substr(0, name.find('.')));
}

std::string fullFileName(std::string_view name) {
  std::error_code error;
  const std::filesystem::path path = std::filesystem::absolute(name, error);
  const std::filesystem::path folder = std::filesystem::weakly_canonical(path.parent_path(), error);
  return error ? std::string(name) : (folder / path.filename()).string();
}

bool UtAccess(std::string_view path, Access access) { return mayAccess(std::string(path), access); }

std::optional<std::string> UtCwd() {
  std::error_code error;
  std::string folder = std::filesystem::current_path(error).string();
  if (error) return std::nullopt;
  return folder;
}

}  // namespace korvelt
