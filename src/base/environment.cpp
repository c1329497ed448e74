#include "base/environment.h"

#include <cstdlib>

#include "base/clock.h"
#include "base/files.h"
#include "base/options.h"
#include "base/text.h"
#include "platform/system_info.h"

namespace korvelt {
namespace {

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
  std::string mode;
  return UTOPTT("RUN-MODE", mode) && CsEqualNc(mode, "BATCH");
}

std::string UTTMPN() {
  static const std::string name = scratchName();
  return name;
}

std::string UTGENV(std::string_view name) {
  const char* value = std::getenv(std::string(name).c_str());
  return value ? value : "";
}

int UTPID() { return sysinfo().processId; }

}  // namespace korvelt
