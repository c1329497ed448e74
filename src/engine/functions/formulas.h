// Formula functions of the model. The language is told in formula_compiler.h.
//
//   if (PICRSF({{"Margin", "", {{"R", "Strength"}, {"S", "Load"}}}, {"R - S**2"}}) != 0) return -1;
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/functions/defined_functions.h"
#include "engine/functions/definition.h"
#include "engine/functions/formula_compiler.h"

namespace korvelt {

struct FormulaFunction : FunctionHeading {
  std::vector<std::string> lines;
};

// Creates a formula function, or changes one. 0; 1 after a message about the formula; otherwise a
// status of defined_functions.h. Unless it is 0, the model is as before.
[[nodiscard]] int PICRSF(const FormulaFunction& function);
[[nodiscard]] int PICHSF(const FormulaFunction& function);

// Reads it back, with the names that the called functions have now. -1 after a message: there is no
// such formula.
[[nodiscard]] int PIGESF(std::string_view name, FormulaFunction& function);

// A formula that calls a function; blank: none does.
std::string formulaThatCalls(int function);

// The compiled formula of a formulaRecord, with all its places checked; 1, without a message: it is
// damaged.
[[nodiscard]] int DBSYMF(int formula, CompiledFormula& compiled);

// Computes a formula. `callees` has the called function for each operation that is a call.
std::unique_ptr<Function> formulaFunction(int arguments, const FormulaCode& code,
                                          std::vector<std::shared_ptr<Function>> callees);

}  // namespace korvelt
