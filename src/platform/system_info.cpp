#include "platform/system_info.h"

#include <pwd.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <vector>

namespace korvelt {
namespace {

std::string loginName() {
  passwd entry;
  passwd* found = nullptr;
  std::vector<char> texts(16384);
  getpwuid_r(getuid(), &entry, texts.data(), texts.size(), &found);
  return found ? found->pw_name : "";
}

// The digits of the machine's name: x86_64 is 8664, i686 is 686.
std::string processorType(const std::string& machine) {
  std::string digits;
  std::copy_if(machine.begin(), machine.end(), std::back_inserter(digits),
               [](char c) { return c >= '0' && c <= '9'; });
  return digits;
}

std::string versionText(const utsname& system) {
  unsigned major = 0, minor = 0, build = 0;
  std::sscanf(system.release, "%u.%u.%u", &major, &minor, &build);
  return std::string(system.sysname) + " " + std::to_string(major) + "." + std::to_string(minor) +
         " [" + std::to_string(build) + "]";
}

std::optional<std::array<std::uint8_t, 6>> addressOf(const std::filesystem::path& adapter) {
  std::ifstream file(adapter / "address");
  std::string text;
  file >> text;
  std::array<std::uint8_t, 6> b{};
  if (text.size() != 17 ||
      std::sscanf(text.c_str(), "%hhx:%hhx:%hhx:%hhx:%hhx:%hhx", &b[0], &b[1], &b[2], &b[3], &b[4],
                  &b[5]) != 6 ||
      b == std::array<std::uint8_t, 6>{})
    return std::nullopt;
  return b;
}

// Real adapters are preferred: the addresses of virtual ones change from one start to the next.
std::optional<std::array<std::uint8_t, 6>> findHardwareAddress() {
  namespace fs = std::filesystem;
  std::error_code error;
  std::vector<std::pair<bool, fs::path>> adapters;  // (virtual, where)
  for (const fs::directory_entry& entry : fs::directory_iterator("/sys/class/net", error))
    adapters.emplace_back(!fs::exists(entry.path() / "device", error), entry.path());
  std::sort(adapters.begin(), adapters.end());
  for (const auto& [isVirtual, path] : adapters)
    if (auto address = addressOf(path)) return address;
  return std::nullopt;
}

SystemInfo askSystem() {
  utsname system = {};
  uname(&system);
  return {.user = loginName(),
          .host = system.nodename,
          .processor = processorType(system.machine),
          .version = versionText(system),
          .hardwareAddress = findHardwareAddress(),
          .processId = getpid()};
}

}  // namespace

const SystemInfo& sysinfo() {
  static const SystemInfo info = askSystem();
  return info;
}

}  // namespace korvelt
