// The person's printer.
#pragma once

#include <QPrinter>
#include <memory>

#include "platform/desktop.h"

namespace korvelt {

class PagePrinter {
 public:
  void choose();
  bool isThere();
  bool print(const std::string& title, const Picture& picture);
  bool print(const std::string& title, std::string_view lines);
  void printInto(const std::string& pdf);

 private:
  QPrinter& printer();
  bool paint(const std::string& title, const std::function<void(QPainter&)>& pages);

  std::unique_ptr<QPrinter> printer_;  // looked for when it is first needed
};

}  // namespace korvelt
