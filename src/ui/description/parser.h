// The grammar of the description language, and what each construct does to the item tree.
// Code: parser.cpp
#pragma once

#include <optional>
#include <string>

#include "ui/description/layout_variables.h"
#include "ui/description/references.h"
#include "ui/description/scanner.h"

namespace korvelt {

class DescriptionParser {
 public:
  DescriptionParser(DescriptionSource& source, Root& root)
      : source_(source), scanner_(source), root_(root) {}

  // Reads the whole description into the tree. Throws a DescriptionError. Returns a line for each
  // reference to a block that the description does not have.
  std::string QuDescParse();

  const std::string& caseNote() const { return scanner_.caseNote(); }

 private:
  class Depth;

  // Constructs, from the whole to its parts.
  void startup();
  void statement();
  void menuBar();
  void toolBar();
  void defineList();
  void labelledBlock(const std::string& label);
  void block(Item& parent);
  Item* element(Item& parent, Item* last);
  Item& item(const DescriptionWord& word, Item& parent);
  void copyReference(Item& parent);
  void jumpReference(Item& parent);
  void include();
  void assignment(const std::string& variable);
  void attributes(Item* target);  // nullptr: they go to the last RefCopy
  AttributeValue attributeValue(const DescriptionWord& word);
  Strings texts();
  Position position();
  std::vector<Interval> intervals();
  Interval interval();
  double expression();
  double term();

  // Signs. The next one is read only when it is needed, because #include changes what comes next.
  const Sign& peek();
  Sign take();
  bool at(char mark) { return peek().kind == SignKind::Mark && peek().mark == mark; }
  bool at(WordClass word);
  bool atAttribute();
  bool takeIf(char mark);
  void expect(char mark);
  std::string expect(SignKind kind);

  DescriptionSource& source_;
  DescriptionScanner scanner_;
  Root& root_;
  std::optional<Sign> peeked_;
  LayoutVariables variables_;
  References references_;
  Item* firstOfBlock_ = nullptr;  // the item that the labelled block being read stands for
  int depth_ = 0;
};

}  // namespace korvelt
