// Built-in functions with one value that a few plain formulas tell. A row of a sub-library's table:
//
//   scalarFunction("Difference", "Difference X1 - X2", {{"X1", "Minuend"}, {"X2", "Subtrahend"}},
//                  {.value = [](Numbers x, std::string&) { return x[0] - x[1]; },
//                   .slope = [](Numbers, int by, std::string&) { return by == 0 ? 1.0 : -1.0; },
//                   .curvature = noCurvature})
#pragma once

#include <string>
#include <vector>

#include "engine/functions/function.h"

namespace korvelt {

// Each formula returns its result, or says in `fault` why there is none. Arguments count from 0.
// Without the last formula, or the last two, the derivatives come from differences.
struct ScalarFormulas {
  double (*value)(Numbers x, std::string& fault) = nullptr;
  double (*slope)(Numbers x, int by, std::string& fault) = nullptr;
  double (*curvature)(Numbers x, int by, int with, std::string& fault) = nullptr;
};

// Of functions that are linear.
inline double noCurvature(Numbers, int, int, std::string&) { return 0; }

// With these arguments.
LibraryFunction scalarFunction(std::string name, std::string description,
                               std::vector<FunctionLabel> arguments, const ScalarFormulas& formulas,
                               Smoothness smoothness = Smoothness::Smooth);

// With any number of arguments, which are named by their number, from 1.
LibraryFunction scalarFunction(std::string name, std::string description,
                               FunctionLabel (*argument)(int), const ScalarFormulas& formulas,
                               Smoothness smoothness = Smoothness::Smooth);

// A number as the texts about faults show it: 1.234567890E+02.
std::string faultyNumber(double value);

}  // namespace korvelt
