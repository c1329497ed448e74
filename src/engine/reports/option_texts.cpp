#include "engine/reports/option_texts.h"

#include "engine/basis/number_texts.h"

namespace korvelt {

std::string textOf(const FunctionOption& option) {
  switch (option.kind) {
    case FunctionOption::Kind::Real:
      return RPFMRL(option.real);
    case FunctionOption::Kind::Integer:
      return std::to_string(option.integer);
    default:  // menus keep the text of the chosen entry
      return option.text;
  }
}

}  // namespace korvelt
