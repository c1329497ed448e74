// The text of a description: a stack of files, of which an include file stands on top until its
// end. The built-in text is a file without a path. Code: source.cpp
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

// An error in a description. description.cpp adds the place and shows it.
struct DescriptionError {
  std::string text;
};

class DescriptionSource {
 public:
  // Begins with the built-in text or with a file; false when that cannot be read.
  void openText(std::string_view builtIn);
  [[nodiscard]] bool open(const std::string& path);

  // Puts an include file on top. It is looked for in the folders of the suite.
  void include(std::string_view name);

  // The next character of the top file, or a later one; 0 behind its end.
  char peek(std::size_t ahead = 0) const;
  char next();

  // Passes over this text when it comes next.
  bool skip(std::string_view text);

  // At its end an include file is left; false when no file stands below it.
  bool atFileEnd() const { return files_.back().position >= files_.back().text.size(); }
  bool closeFile();

  // The line being read, from 1.
  int line() const { return files_.back().line; }

  // Where that line is: "Error near line 12 in menus.txt" and one line for each including file.
  std::string place() const;

 private:
  struct File {
    std::string path;
    std::string text;
    std::size_t position = 0;
    int line = 1;
  };
  std::vector<File> files_;
};

}  // namespace korvelt
