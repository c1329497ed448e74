#pragma once

#include <string>
#include <vector>

namespace korvelt {

// A record of the table RES. A combination has basic cases, with a factor and a phase for each.
struct ResultCase {
  std::string name;
  int file = 0, number = 0;  // its results file, and its number there
  int type = 0, complexKind = 0;
  std::vector<int> basics;
  std::vector<float> factors, phases;
};
ResultCase readResultCase(int record);

// All of them.
std::vector<int> resultCasesOfFrame();

}  // namespace korvelt
