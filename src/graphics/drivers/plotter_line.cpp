#include "graphics/drivers/plotter_line.h"

#include <chrono>
#include <sstream>
#include <thread>

namespace korvelt {

void PlotterLine::pause() {
  if (!answers_) return;
  (void)questions_.flush();
  std::this_thread::sleep_for(std::chrono::milliseconds(500));
}

std::vector<double> PlotterLine::ask(std::string_view question) {
  (void)questions_.text(question).flush();
  std::string answer;
  std::getline(*answers_, answer);
  std::istringstream fields(answer);
  std::vector<double> numbers;
  for (double number; fields >> number; fields.ignore()) numbers.push_back(number);
  return numbers;
}

int PlotterLine::number(std::string_view question) {
  const std::vector<double> numbers = ask(question);
  return numbers.empty() ? 0 : static_cast<int>(numbers.front());
}

bool PlotterLine::waitFor(std::string_view question, int bits, int others) {
  while (!isLost()) {
    const int answer = number(question);
    if ((answer & bits) == bits && (answer & others) == 0) return true;
    pause();
  }
  return false;
}

}  // namespace korvelt
