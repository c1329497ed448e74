// The open journal, for the code that writes commands to it. Code: journal.cpp
#pragma once

#include <string_view>

namespace korvelt {

// Writes whole lines, at once to the disc; nothing happens while no journal is open.
void writeJournalLines(std::string_view lines);

}  // namespace korvelt
