// makeframe TEXT NAME: makes the frame NAME.MOD and its results file NAME.ZUN.
#include <fstream>
#include <iostream>
#include <iterator>

#include "database/model_file.h"
#include "makeframe/make_frame.h"

int main(int count, char** words) {
  if (count != 3) {
    std::cerr << "Usage: makeframe TEXT NAME   makes NAME.MOD and NAME.ZUN\n";
    return 2;
  }
  std::ifstream file(words[1]);
  if (!file) {
    std::cerr << "Cannot read " << words[1] << '\n';
    return 1;
  }
  const std::string text{std::istreambuf_iterator<char>(file), {}};
  korvelt::DSINIT();
  const std::string problem = makeframe::makeFrame(text, words[2]);
  if (!problem.empty()) std::cerr << problem << '\n';
  return problem.empty() ? 0 : 1;
}
