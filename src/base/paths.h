// Paths: their pieces, what may be done with the file, and the current folder. "/" and "\" both
// separate the pieces. Positions count from 0; -1: there is none.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/disc_file.h"

namespace korvelt {

int UtLastSep(std::string_view path);                          // last separator
int UtExtPos(std::string_view path);                           // first "." of the last component
std::optional<std::string> UtDirPart(std::string_view path);   // up to and with the last separator
std::optional<std::string> UtBaseName(std::string_view path);  // last component up to its first "."

// One name for a file, whichever way a person writes it: "a.PS", "./a.PS", the whole path.
std::string fullFileName(std::string_view name);

bool UtAccess(std::string_view path, Access access);

std::optional<std::string> UtCwd();

}  // namespace korvelt
