#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace korvelt {

// Test programs lie in build/VARIANT/tests, beside the program itself; nothing about the checkout
// is compiled in, so that all checkouts share what was compiled.
inline std::filesystem::path testProgramFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

// A file of the project, such as "tests/ui/every_item.txt".
inline std::string projectFile(std::string_view path) {
  return testProgramFolder() / "../../.." / path;
}

}  // namespace korvelt
