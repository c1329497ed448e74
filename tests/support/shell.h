// For tests: a command line of the shell, and what it shows.
#pragma once

#include <cstdio>
#include <stdexcept>
#include <string>

namespace korvelt {

struct ShellResult {
  std::string output;
  int status;  // 0: all went well
};

inline ShellResult runInShell(const std::string& command) {
  std::FILE* const program = popen(command.c_str(), "r");
  if (!program) throw std::runtime_error("can't start " + command);
  std::string output;
  for (int c; (c = std::fgetc(program)) != EOF;) output += static_cast<char>(c);
  return {output, pclose(program)};
}

}  // namespace korvelt
