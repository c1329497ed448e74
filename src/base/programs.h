// Other programs: shell commands, and the sibling programs of the suite that KORVELT belongs to.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/processes.h"

namespace korvelt {

// Runs a command line that the user typed through the system's shell.
void CbShell(std::string_view command, Wait wait = Wait::UntilEnd);

// The suite's home directory, from morvanel.ini or talvo.ini.
std::optional<std::string> UtSuiteHome();
// The path of a sibling program that exists.
std::optional<std::string> UtSuiteProgram(std::string_view name);

// Starts the suite's status list for this program. False when it is not found or cannot be started.
[[nodiscard]] bool UtStatusProgram();

}  // namespace korvelt
