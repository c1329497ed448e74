// Cuts a description into words, texts, numbers and signs. "%" begins a comment.
// Code: scanner.cpp
#pragma once

#include <string>

#include "ui/description/keywords.h"
#include "ui/description/source.h"

namespace korvelt {

enum class SignKind {
  End,
  Text,     // "..."; two quotes inside stand for one
  Name,     // a letter, then letters and digits
  Keyword,  // a reserved name
  Integer,
  Real,
  Include,  // #include
  Mark      // one of { } ( ) , = : + - * [ ] < >
};

struct Sign {
  SignKind kind = SignKind::End;
  std::string text = {};                     // of a text or name
  const DescriptionWord* keyword = nullptr;  // of a keyword
  int integer = 0;
  double real = 0;  // of an integer too
  char mark = 0;
};

class DescriptionScanner {
 public:
  explicit DescriptionScanner(DescriptionSource& source) : source_(source) {}

  Sign next();

  // Says so when the last name that is no keyword looks like one.
  const std::string& caseNote() const { return caseNote_; }

 private:
  void skipBlanks();
  Sign readText();
  Sign readName();
  Sign readNumber();

  DescriptionSource& source_;
  std::string caseNote_;
};

}  // namespace korvelt
