// Formula functions of the model. The language is told in formula_compiler.h.
//
//   if (PICRSF({{"Margin", "", {{"R", "Strength"}, {"S", "Load"}}}, {"R - S**2"}}) != Status::Ok)
//     return;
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

// Creates a formula function, or changes one. When one fails, the model is as before.
Status PICRSF(const FormulaFunction& function);
Status PICHSF(const FormulaFunction& function);

// Reads it back, with the names that the called functions have now.
Status PIGESF(std::string_view name, FormulaFunction& function);

// A formula that calls a function; blank: none does.
std::string formulaThatCalls(int function);

// The compiled formula of a formulaRecord, with all its places checked. False: it is damaged.
[[nodiscard]] bool DBSYMF(int formula, CompiledFormula& compiled);

// Computes a formula. `callees` has the called function for each operation that is a call.
std::unique_ptr<Function> formulaFunction(int arguments, const FormulaCode& code,
                                          std::vector<std::shared_ptr<Function>> callees);

}  // namespace korvelt
