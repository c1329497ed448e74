// What the program says about itself and its machine, in the head of the journal. Empty: unknown.
// Code: startup_info.cpp
#pragma once

#include <string>

namespace korvelt {

struct StartupInfo {
  std::string module;
  std::string version;
  std::string versionDate;
  std::string subtitle;
  std::string userName;
  std::string computer;
  std::string operatingSystem;
  std::string installation;
};
StartupInfo QuStartupInfo();

}  // namespace korvelt
