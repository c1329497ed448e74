// Operators wait on a stack until one that binds less tightly follows.
#include "engine/functions/formula_compiler.h"

namespace korvelt {
namespace {

using Kind = FormulaToken::Kind;

constexpr int endOfFormula = -10, call = -2, separator = -1, group = 0, sign = 4, power = 5;

int priorityOf(Kind kind) {
  switch (kind) {
    case Kind::Plus:
    case Kind::Minus:
      return 1;
    case Kind::Times:
      return 2;
    case Kind::Divide:
      return 3;
    case Kind::UnaryPlus:
    case Kind::UnaryMinus:
      return sign;
    case Kind::Power:
      return power;
    case Kind::Separator:
      return separator;
    case Kind::Function:
    case Kind::CloseCall:
      return call;
    default:
      return group;
  }
}

class Assembler {
 public:
  Assembler(int arguments, CompiledFormula& formula)
      : formula_(formula), firstResult_(arguments + formula.numberCount + 1) {}

  void assemble() {
    for (int number = 1; number <= static_cast<int>(formula_.tokens.size()); ++number) {
      const FormulaToken& token = tokenAt(number);
      switch (token.kind) {
        case Kind::Argument:
        case Kind::Number:
          operands_.push_back(token.words[0]);
          break;
        case Kind::Option:
        case Kind::OpenCall:
          break;
        case Kind::OpenGroup:
        case Kind::Function:
          waiting_.push_back(number);
          break;
        default:
          executeBefore(priorityOf(token.kind));
          if (priorityOf(token.kind) > group) waiting_.push_back(number);
      }
    }
    executeBefore(endOfFormula);
  }

 private:
  const FormulaToken& tokenAt(int number) const { return formula_.tokens[number - 1]; }

  // Executes what waits and binds at least as tightly as what comes. A sign or power comes before
  // everything that waits; a closing parenthesis stops at its opening one.
  void executeBefore(int priority) {
    if (priority >= sign) return;
    while (!waiting_.empty()) {
      const int number = waiting_.back();
      const FormulaToken& token = tokenAt(number);
      if (priorityOf(token.kind) < priority) return;
      waiting_.pop_back();
      if (token.kind == Kind::OpenGroup) return;
      execute(number, token);
      if (token.kind == Kind::Function) return;
    }
  }

  void execute(int number, const FormulaToken& token) {
    const bool unary = token.kind == Kind::UnaryPlus || token.kind == Kind::UnaryMinus;
    const int count = token.kind == Kind::Function ? token.words[1] : unary ? 1 : 2;
    const int result = firstResult_ + formula_.operations.size();
    formula_.operations.push_back(
        {number, count, static_cast<int>(formula_.operands.size()) + 1, result});
    formula_.operands.insert(formula_.operands.end(), operands_.end() - count, operands_.end());
    operands_.resize(operands_.size() - count);
    operands_.push_back(result);
  }

  CompiledFormula& formula_;
  int firstResult_;
  std::vector<int> waiting_;   // token numbers
  std::vector<int> operands_;  // that no operation has taken yet
};

}  // namespace

void assembleFormula(int arguments, CompiledFormula& formula) {
  Assembler(arguments, formula).assemble();
}

}  // namespace korvelt
