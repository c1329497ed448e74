// A plotter that is connected by a line and answers questions.
#pragma once

#include <istream>
#include <vector>

#include "graphics/drivers/hpgl_writer.h"

namespace korvelt {

class PlotterLine {
 public:
  // Without a stream for the answers there is no plotter: nothing is asked or waited for.
  PlotterLine(HpglWriter& questions, std::istream* answers)
      : questions_(questions), answers_(answers) {}

  explicit operator bool() const { return answers_ != nullptr; }
  bool isLost() const { return answers_ && !*answers_; }

  // Sends what has been written, and gives the plotter time for it.
  void pause();

  // The numbers of the answer.
  std::vector<double> ask(std::string_view question);
  int number(std::string_view question);  // the first one; 0 without any

  // Asks until the answer has these bits and none of the others. False when the line is lost.
  bool waitFor(std::string_view question, int bits, int others = 0);

 private:
  HpglWriter& questions_;
  std::istream* const answers_;
};

}  // namespace korvelt
