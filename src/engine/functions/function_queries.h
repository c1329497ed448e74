// What people want to know about the functions of a model: where they come from, how many arguments
// they take, how these are called.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/basis/schema.h"
#include "engine/functions/function.h"

namespace korvelt {

// Functions that the engineer defines have sub-library numbers of their own.
namespace subLibrary {
inline constexpr int formulas = -999;
inline constexpr int integrals = -998;
inline constexpr int responseSurfaces = -997;
}  // namespace subLibrary

// Where a function of a sub-library has its formulas; nullptr for the others.
const LibraryFunction* libraryFunction(int functionRecord);

// What a function looks like: with its own options, with these ones, or with those of a variable on
// it. They fail where the function or what defines it is gone.
Status describeFunction(int functionRecord, FunctionShape& shape);
Status describeFunction(int functionRecord, const FunctionOptions& options, FunctionShape& shape);
Status describeFunctionOfVariable(int variable, FunctionShape& shape);

// The function that a response surface stands for, with the options that it had when the surface
// was made. By the surfaceRecord.
Status describeApproximated(int surface, FunctionShape& shape);

// A function by its name.
struct FunctionFacts {
  int record = noRecord;
  int subLibrary = 0;
  int coordinates = 1;
  int arguments = 0;  // 0: any number
  int options = 0;
};
Status PIGEFN(std::string_view function, FunctionFacts& facts);

// A function that another one is to call with so many arguments, and with other options than its
// own if they are given. Fails where there is none, or it takes another number of arguments, or has
// several coordinates, which `demand` says.
Status findCallee(std::string_view function, int arguments, std::string_view demand, int& record,
                  const FunctionOptions* options = nullptr);

// Names of the arguments of a function, and of its coordinates. A function that takes any number
// gives as many as `count` says.
Status PIFLAR(std::string_view function, int count, std::vector<std::string>& names);
Status PIFLCN(std::string_view function, int count, std::vector<std::string>& names);

// The same for a variable on a function, with the variable's options and numbers.
std::vector<std::string> argumentNamesOf(int variable);
std::vector<std::string> coordinateNamesOf(int variable);

// The arguments that the function of a variable takes now. The variable still has as many values as
// when it was defined; the function may have changed since.
std::vector<std::string> demandedArguments(int variable);

// The functions of a sub-library by their names, in alphabetic order.
Status PIGESL(std::string_view subLibrary, std::vector<std::string>& functions);

// Selects the sub-libraries whose functions are offered in lists, and only these; all of them when
// none of the names exists. Returns how many names don't.
int PDSLSL(const std::vector<std::string>& names);

}  // namespace korvelt
