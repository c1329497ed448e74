// The variables with which a description places its items: "y = y + 1.4". Case is ignored.
// Code: layout_variables.cpp
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace korvelt {

class LayoutVariables {
 public:
  // With the sizes of the usual items in the dialog font.
  LayoutVariables();

  // The value; nothing when there is no such variable.
  const double* find(std::string_view name) const;

  // Sets or makes a variable; false when there are too many.
  [[nodiscard]] bool set(std::string_view name, double value);

 private:
  std::vector<std::pair<std::string, double>> variables_;
};

}  // namespace korvelt
