#include "base/environment.h"

#include <cstdlib>
#include <filesystem>

#include "base/clock.h"
#include "base/files.h"
#include "base/options.h"
#include "base/text.h"
#include "platform/system_info.h"

namespace korvelt {
namespace {

constexpr std::string_view separators = "/\\";

int cpuId() {
  const auto& address = sysinfo().hardwareAddress;
  if (!address) return std::atoi(UTDTRW().c_str());
  const auto& b = *address;
  return (b[3] & 0x7f) << 24 | b[2] << 16 | b[5] << 8 | b[4];
}

std::string scratchName() {
  std::string folder = UTGENV("TMPDIR");
  if (!folder.empty()) folder += '/';
  std::string user = UTUSER().empty() ? "TMP" : UTUSER();
  std::string process = "000" + std::to_string(UTPID());
  return UTFNAM(folder, user, process.substr(process.size() - 4));
}

}  // namespace

std::string UTUSER() { return sysinfo().user; }

const Installation& UTINST() {
  static const Installation installation{.name = " " + sysinfo().host,
                                         .processor = sysinfo().processor,
                                         .system = sysinfo().version,
                                         .cpuId = cpuId()};
  return installation;
}

bool UTBTCH() {
  static const bool batch = [] {
    std::string mode;
    return UTOPTT("RUN-MODE", mode) == 0 && CsEqualNc(mode, "BATCH");
  }();
  return batch;
}

int UTMSIZ(std::string_view) { return 0; }

std::string UTTMPN() {
  static const std::string name = scratchName();
  return name;
}

std::string UTGENV(std::string_view name) {
  const char* value = std::getenv(std::string(name).c_str());
  return value ? value : "";
}

int UTPID() { return sysinfo().processId; }

int UtLastSep(std::string_view path) { return static_cast<int>(path.find_last_of(separators)); }

int UtExtPos(std::string_view path) {
  return static_cast<int>(path.find('.', static_cast<std::size_t>(UtLastSep(path) + 1)));
}

std::optional<std::string> UtDirPart(std::string_view path) {
  int separator = UtLastSep(path);
  if (separator < 0) return std::nullopt;
  return std::string(path.substr(0, static_cast<std::size_t>(separator + 1)));
}

std::optional<std::string> UtBaseName(std::string_view path) {
  std::string_view name = path.substr(static_cast<std::size_t>(UtLastSep(path) + 1));
  if (name.starts_with('.')) return std::nullopt;
  return std::string(name.substr(0, name.find('.')));
}

bool UtAccess(std::string_view path, Access access) { return mayAccess(std::string(path), access); }

std::optional<std::string> UtCwd() {
  std::error_code error;
  std::string folder = std::filesystem::current_path(error).string();
  if (error) return std::nullopt;
  return folder;
}

}  // namespace korvelt
