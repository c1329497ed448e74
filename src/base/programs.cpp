#include "base/programs.h"

#include <array>
#include <vector>

#include "base/banners.h"
#include "base/paths.h"
#include "base/text.h"
#include "platform/ini_file.h"

namespace korvelt {
namespace {

// "/program=KORVELT/version=2.2-05"; empty when the status list needs no such hint.
std::string aboutThisProgram() {
  const Banner banner = GETBAN(0);
  const std::string_view program = trimEnd(banner.program);
  if (program.empty() || CsEqualNc(program, "TALVO MANAGER")) return "";
  std::string_view version = banner.version.substr(0, banner.version.find(' '));
  if (version.starts_with('V')) version.remove_prefix(1);
  std::string text = "/program=" + std::string(program);
  // D and M mark versions under development.
  if (!version.empty() && !version.starts_with('D') && !version.starts_with('M'))
    text += "/version=" + std::string(version);
  return text;
}

}  // namespace

void CbShell(std::string_view command, Wait wait) {
  run(std::array<std::string, 3>{"/bin/sh", "-c", std::string(command)}, wait);
}

std::optional<std::string> UtSuiteHome() {
  if (auto home = iniValue("morvanel.ini", "General", "MORVANEL_HOME")) return home;
  return iniValue("talvo.ini", "Talvo", "TALVO_HOME");
}

std::optional<std::string> UtSuiteProgram(std::string_view name) {
  const auto home = UtSuiteHome();
  if (!home) return std::nullopt;
  const std::string path = *home + "/bin/" + CsLower(name);
  for (const char* ending : {"", ".exe"})
    if (UtAccess(path + ending, Access::Read)) return path + ending;
  return std::nullopt;
}

bool UtStatusProgram() {
  auto program = UtSuiteProgram("status_motif");
  if (!program) program = UtSuiteProgram("status");
  if (!program) return false;
  std::vector<std::string> arguments{*program};
  if (std::string about = aboutThisProgram(); !about.empty()) arguments.push_back(about);
  return run(arguments, Wait::No).started;
}

}  // namespace korvelt
