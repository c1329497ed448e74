#include "enginedesk/reports/function_parts.h"

#include "engine/functions/defined_functions.h"

namespace korvelt {

std::string libraryOf(int number) {
  if (const DefinedKind* kind = definedKind(number)) return std::string(kind->library);
  const SubLibrary* library = functionLibrary(number);
  return library ? library->name : "";
}

std::string_view textOfDerivatives(int derivatives) {
  if (derivatives < 1) return "Gradients must be calculated numerically";
  return derivatives == 1 ? "First order derivatives are implemented"
                          : "First and second order derivatives are implemented";
}

void RPFMLN(ReportTable& table, const std::vector<std::string>& lines) {
  constexpr std::size_t inRow = 63;
  std::string_view label = "Formula:";
  std::string row;
  const auto write = [&] {
    PTPCVA(1, label);
    PTPFTX(2, row, TextRoom::RestOfLine);
    label = "";
    row.clear();
    return table.record();
  };
  bool isQuoted = false;
  for (const std::string& text : lines) {
    for (const char c : text) {
      if (c == '\'') isQuoted = !isQuoted;
      if (c == ' ' && !isQuoted) continue;
      row += c;
      if (row.size() == inRow && !write()) return;
    }
    if (!row.empty() && !write()) return;
  }
}

}  // namespace korvelt
