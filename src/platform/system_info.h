// The machine and the user that this run belongs to.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

namespace korvelt {

struct SystemInfo {
  std::string user;       // login name
  std::string host;       // name in the network
  std::string processor;  // type number, such as "8664"
  std::string version;    // operating system, such as "Linux 6.1 [0]"
  std::optional<std::array<std::uint8_t, 6>> hardwareAddress;  // of a network adapter
  int processId = 0;
};

// Asked from the system once; what the system doesn't tell stays empty.
const SystemInfo& sysinfo();

}  // namespace korvelt
