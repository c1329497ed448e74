#include "ui/expressions/expressions.h"

namespace korvelt {

bool QuProgRun(std::string_view) { return false; }
void QuTtySymSetVar(std::string_view, std::string_view, double) {}
void QuTtySymHelp(SymbolKind) {}

}  // namespace korvelt
