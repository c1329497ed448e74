#include "base/programs.h"

#include <array>

#include "base/environment.h"
#include "platform/ini_file.h"

namespace korvelt {

void CbShell(std::string_view command, Wait wait) {
  run(std::array<std::string, 3>{"/bin/sh", "-c", std::string(command)}, wait);
}

std::optional<std::string> UtSuiteHome() {
  if (auto home = iniValue("morvanel.ini", "General", "MORVANEL_HOME")) return home;
  return iniValue("talvo.ini", "Talvo", "TALVO_HOME");
}

std::optional<std::string> UtSuiteProgram(std::string_view) { return std::nullopt; }

int UtStatusProgram() { return 1; }

}  // namespace korvelt
