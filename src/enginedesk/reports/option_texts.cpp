#include "enginedesk/reports/option_texts.h"

#include "engine/basis/number_texts.h"

namespace korvelt {

std::string textOf(const FunctionOption& option, const FunctionOptionRule& rule) {
  switch (option.kind) {
    case FunctionOption::Kind::Menu: {
      const auto entry = static_cast<std::size_t>(option.integer) - 1;
      return entry < rule.entries.size() ? rule.entries[entry] : "";
    }
    case FunctionOption::Kind::Real:
      return RPFMRL(option.real);
    case FunctionOption::Kind::Integer:
      return std::to_string(option.integer);
    default:
      return option.text;
  }
}

}  // namespace korvelt
