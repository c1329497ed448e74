// Sets the words of commands in lines of the journal's width. Lines that continue a command are
// indented; their words are read as if they stood in one line. Code: journal_layout.cpp
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

class JournalLayout {
 public:
  // Begins a command; one that goes on inside parentheses is indented by a level.
  void beginCommand(bool insideGroup = false);
  // The "#" in front of a command that is carried out in the middle of another one.
  void insertMark();
  void word(std::string_view text);
  void comment(std::string_view text);  // a line of its own
  void newLine();

  // All lines so far, each with its line end.
  std::string take();

 private:
  std::string text_;
  std::size_t column_ = 0;
  bool insideGroup_ = false;
  bool inserted_ = false;
  bool continues_ = false;  // the command has words already
};

}  // namespace korvelt
