// Formulas that an engineer writes: X1 + 2.5*Sqrt(X2), over named arguments, numbers, the operators
// + - * / and **, and calls of other functions with one coordinate. A call can set options of the
// function: F(Accuracy=2, X1). Case doesn't matter, nor do blanks, and "_" also stands for the "-"
// in names of functions and options.
//
// Division binds tighter than multiplication (a*b/c is a*(b/c)), a power tighter than a sign, and
// powers are taken from the right.
//
// A formula is compiled in two steps: the scanner makes tokens of the text and checks it, the
// assembler makes operations of the tokens. Both are kept in the model as they are here.
#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/functions/function.h"

namespace korvelt {

struct FormulaToken {
  // The numbers of the operators are those that models store.
  enum class Kind {
    UnaryPlus = -111,
    UnaryMinus = -112,
    Plus = -113,
    Minus = -114,
    Times = -115,
    Divide = -116,
    Power = -117,
    Argument = 1,
    Number,
    Function,
    Option,  // of the function before it, one token for each
    OpenGroup,
    CloseGroup,
    OpenCall,
    CloseCall,
    Separator
  };
  Kind kind = Kind::Number;
  int first = 0, last = 0;  // characters of the text, from 1; 0 for options
  // argument:   its number
  // number:     its operand number, its place among the numbers
  // function:   its sub-library, how many arguments it is given, its number there
  // option:     token number of the function, place of the value, what it is: see below
  // operator:   its kind
  // group:      its depth; call and separator: token number of the function
  std::array<int, 3> words{};
};

// Where the value of an option lies: third word of its token.
namespace optionValue {
inline constexpr int text = 80;  // in `texts`, 80 characters from this position on
inline constexpr int menu = -1;  // in `integers`, as the next one is
inline constexpr int integer = -3;
inline constexpr int real = -2;  // in `numbers`
}  // namespace optionValue

// All numbers and positions in it count from 1.
struct CompiledFormula {
  std::vector<FormulaToken> tokens;
  int numberCount = 0;          // numbers in the formula: they stand first in
  std::vector<double> numbers;  // and values of options follow
  std::vector<int> integers;
  std::string texts;

  // Operands are numbered: arguments, numbers, results of operations.
  struct Operation {
    int token = 0;  // of the operator or the function
    int operandCount = 0, firstOperand = 0;
    int result = 0;
  };
  std::vector<Operation> operations;  // none when the formula is just an argument or a number
  std::vector<int> operands;
};

// How a formula calls a function: a "-" always is an operator there.
std::string nameInFormulas(std::string_view function);

// Whether formulas can call a function by its name: it has no other characters than names there,
// and no other function has a name that reads alike.
bool canBeCalledByName(int function);

// Compiles a text over arguments with these names, which are in capitals. A message shows the
// place of a fault.
Status compileFormula(std::string_view text, std::span<const std::string> arguments,
                      CompiledFormula& formula);

// The options of a call, by its token number, for a function with these rules.
FunctionOptions optionsOfCall(const CompiledFormula& formula, int call,
                              std::span<const FunctionOptionRule> rules);

// Its second step: makes operations of the tokens.
void assembleFormula(int arguments, CompiledFormula& formula);

}  // namespace korvelt
