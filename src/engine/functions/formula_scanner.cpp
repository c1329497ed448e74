#include <algorithm>

#include "base/messages.h"
#include "base/numbers.h"
#include "base/text.h"
#include "database/schema.h"
#include "engine/basis/finding.h"
#include "engine/functions/defined_functions.h"
#include "engine/functions/formula_compiler.h"
#include "engine/functions/formula_text.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"

namespace korvelt {
namespace {

using Kind = FormulaToken::Kind;

constexpr std::size_t longestName = 25;
constexpr std::size_t longestArgument = 12;  // to which its name has been cut

std::string formulaName(std::string_view name) { return nameInFormulas(CsUpper(name)); }

// Who has exactly this name goes before others that only read like it.
int functionCalled(const std::string& name) {
  if (name.size() > static_cast<std::size_t>(functionRecord.key.layout().length)) return noRecord;
  if (const int exact = PDFIRE(ModelObject::Function, name); exact != noRecord) return exact;
  for (const int each : recordsOf(functionRecord))
    if (formulaName(get(each, functionRecord.key)) == name) return each;
  return noRecord;
}

class Scanner : FormulaText {
 public:
  Scanner(std::string_view text, std::span<const std::string> arguments, CompiledFormula& formula)
      : FormulaText(text), arguments_(arguments), formula_(formula) {}

  void scan() {
    while (skipBlanks()) {
      const char c = text_[at_];
      if (c == '+' || c == '-')
        scanSign(c);
      else if (c == '*' || c == '/')
        scanProduct(c);
      else if (c == '(')
        scanOpening();
      else if (c == ')')
        scanClosing();
      else if (c == ',')
        scanSeparator();
      else if (isDigit(c) || c == '.')
        scanNumber();
      else if (isLetter(c))
        scanName();
      else
        refuse(std::string("Illegal character: ") + c);
    }
    checkEnd();
    joinNumbers();
    checkArgumentCounts();
  }

 private:
  // ---- The token before

  bool atStart() const { return formula_.tokens.empty(); }
  Kind previous() const { return formula_.tokens.back().kind; }
  bool afterOperator() const { return !atStart() && static_cast<int>(previous()) < 0; }
  bool afterOpening() const {
    return !atStart() && (previous() == Kind::OpenGroup || previous() == Kind::OpenCall);
  }
  bool afterSeparator() const { return !atStart() && previous() == Kind::Separator; }

  // Two operands need an operator between them.
  void refuseAfterOperand(const std::string& what, std::size_t from, std::size_t width) {
    if (atStart()) return;
    const char* before = previous() == Kind::Argument ? "a name"
                         : previous() == Kind::Number ? "a number"
                         : previous() == Kind::CloseGroup || previous() == Kind::CloseCall
                             ? "a right parenthesis"
                             : nullptr;
    if (before == nullptr) return;
    refuse("Syntax error: " + what + " cannot be preceded by " + before, from, width);
  }

  // Adds a token for the characters from `from` up to the present place.
  FormulaToken& add(Kind kind, std::size_t from, std::array<int, 3> words = {}) {
    return formula_.tokens.emplace_back(
        FormulaToken{kind, static_cast<int>(from) + 1, static_cast<int>(at_), words});
  }
  FormulaToken& tokenAt(int number) { return formula_.tokens[number - 1]; }
  int tokenCount() const { return formula_.tokens.size(); }

  void addOperator(Kind kind, std::size_t from) { add(kind, from, {static_cast<int>(kind), 0, 0}); }

  // ---- Operators

  void scanSign(char c) {
    const std::size_t from = at_;
    if (atStart() || afterOpening() || afterSeparator()) {
      ++at_;
      return addOperator(c == '+' ? Kind::UnaryPlus : Kind::UnaryMinus, from);
    }
    if (afterOperator())
      refuse(std::string("Syntax error: Operator ") + c + " cannot be preceded by an operator");
    ++at_;
    addOperator(c == '+' ? Kind::Plus : Kind::Minus, from);
  }

  void scanProduct(char c) {
    const std::string subject = std::string("Syntax error: Operator ") + c;
    if (atStart()) refuse(subject + " cannot begin a formula");
    if (afterOperator()) refuse(subject + " cannot be preceded by an operator");
    if (afterOpening()) refuse(subject + " cannot be preceded by a left parenthesis");
    if (afterSeparator()) refuse(subject + " cannot be preceded by a separator");
    const std::size_t from = at_++;
    if (c == '/') return addOperator(Kind::Divide, from);
    const std::size_t end = at_;
    if (skipBlanks() && text_[at_] == '*') {
      ++at_;
      return addOperator(Kind::Power, from);
    }
    at_ = end;
    addOperator(Kind::Times, from);
  }

  // ---- Parentheses and separators

  struct Parenthesis {
    int function = 0;  // token number; 0: it groups an expression
    int arguments = 0;
  };

  void scanOpening() {
    refuseAfterOperand("A left parenthesis", at_, 1);
    const std::size_t from = at_++;
    if (!atStart() && (previous() == Kind::Function || previous() == Kind::Option)) {
      open_.push_back({calledFunction_, 1});
      add(Kind::OpenCall, from, {calledFunction_, 0, 0});
    } else {
      open_.push_back({});
      add(Kind::OpenGroup, from, {static_cast<int>(open_.size()), 0, 0});
    }
  }

  void scanClosing() {
    if (open_.empty()) refuse("Syntax error: Unmatched right parenthesis");
    const std::string subject = "Syntax error: A right parenthesis cannot be preceded by ";
    if (afterOperator()) refuse(subject + "an operator");
    if (afterSeparator()) refuse(subject + "a separator");
    const Parenthesis closed = open_.back();
    if (previous() == Kind::OpenCall) {
      refuse("Syntax error: Function " + nameOf(closed.function) +
             " corresponding to right parenthesis is given no arguments");
    }
    if (previous() == Kind::OpenGroup) refuse("Syntax error: Empty expressions are not permitted");
    const std::size_t from = at_++;
    if (closed.function == 0) {
      add(Kind::CloseGroup, from, {static_cast<int>(open_.size()), 0, 0});
    } else {
      tokenAt(closed.function).words[1] = closed.arguments;
      add(Kind::CloseCall, from, {closed.function, 0, 0});
    }
    open_.pop_back();
  }

  void scanSeparator() {
    if (atStart()) refuse("Syntax error: Cannot begin formula with a separator");
    const std::string subject = "Syntax error: A separator cannot be preceded by ";
    if (afterOperator()) refuse(subject + "an operator");
    if (afterSeparator()) refuse(subject + "a separator");
    if (afterOpening()) refuse(subject + "a left parenthesis");
    if (open_.empty() || open_.back().function == 0)
      refuse("Syntax error: Separator does not separate function arguments");
    ++open_.back().arguments;
    const std::size_t from = at_++;
    add(Kind::Separator, from, {open_.back().function, 0, 0});
  }

  void scanNumber() {
    const std::size_t from = at_;
    const double value = readNumber();
    refuseAfterOperand("A number", from, at_ - from);
    formula_.numbers.push_back(value);
    const int place = ++formula_.numberCount;
    add(Kind::Number, from, {static_cast<int>(arguments_.size()) + place, place, 0});
  }

  // ---- Names

  void scanName() {
    const Name name = readName();
    const std::size_t next = text_.find_first_not_of(' ', at_);
    const char follows = next == std::string_view::npos ? ' ' : text_[next];
    if (follows == '=') {
      at_ = next + 1;
      return scanOption(name);
    }
    if (name.text.size() > longestName)
      refuse("Error: Too long name. Maximum 25 characters.", name.from, name.width());
    if (follows == '(') return addCall(name);
    addArgument(name.text, name.from, name.width());
  }

  void addArgument(std::string_view name, std::size_t from, std::size_t width) {
    const auto found = std::ranges::find(arguments_, name.substr(0, longestArgument));
    if (found == arguments_.end()) refuse("Error: Unrecognised name", from, width);
    refuseAfterOperand("A name", from, width);
    add(Kind::Argument, from, {static_cast<int>(found - arguments_.begin()) + 1, 0, 0});
  }

  // ---- Calls

  std::string nameOf(int function) {
    const FormulaToken& token = tokenAt(function);
    const LibraryFunction* library = FUNLBR(token.words[0], token.words[2]);
    if (library != nullptr) return library->name;
    return get(token.words[2], definedKind(token.words[0])->name);
  }

  // Adds the function and a token for each of its options, with the values that it has in the
  // model.
  void addCall(const Name& name) {
    const int function = functionCalled(name.text);
    if (function == noRecord) {
      refuse("Error: Not the name of an existing one dimensional function", name.from,
             name.width());
    }
    const int library = get(function, functionRecord.subLibrary);
    const int number = get(function, functionRecord.number);
    if (functionWith(library, number) == noRecord) {  // the model is damaged
      refuse(
          "The definition of function " + get(function, functionRecord.name) + " does not exist.",
          name.from, name.width());
    }
    if (get(function, functionRecord.coordinates) != 1) {
      refuse("Illegal function: " + get(function, functionRecord.name) +
                 ". Vector functions are not permitted in symbolic definition of functions",
             name.from, name.width());
    }
    refuseAfterOperand("A name", name.from, name.width());
    FunctionOptions options;
    if (PIGEFO(function, options) != Status::Ok) throw FormulaRefused();
    add(Kind::Function, name.from, {library, 0, number});
    calledFunction_ = tokenCount();
    for (const FunctionOption& option : options) addOption(option);
  }

  void addOption(const FunctionOption& option) {
    std::array<int, 3> words = {calledFunction_, 0, 0};
    switch (option.kind) {
      case FunctionOption::Kind::Text:
      case FunctionOption::Kind::File:
        words = {calledFunction_, static_cast<int>(formula_.texts.size()) + 1, optionValue::text};
        formula_.texts += padded(option.text, optionValue::text);
        break;
      case FunctionOption::Kind::Real:
        optionNumbers_.push_back(option.real);
        words = {calledFunction_, static_cast<int>(optionNumbers_.size()), optionValue::real};
        break;
      case FunctionOption::Kind::Integer:
      case FunctionOption::Kind::Menu:
        formula_.integers.push_back(option.integer);
        words = {
            calledFunction_, static_cast<int>(formula_.integers.size()),
            option.kind == FunctionOption::Kind::Menu ? optionValue::menu : optionValue::integer};
    }
    formula_.tokens.push_back({Kind::Option, 0, 0, words});
  }

  // ---- Options that a call sets itself: Name=Value

  void scanOption(const Name& name) {
    if (open_.empty() || open_.back().function == 0) {
      refuse("Syntax error: Function option is not attached to a function", name.from,
             name.width());
    }
    const int function = open_.back().function;
    const std::vector<FunctionOptionRule> rules = rulesOf(function);
    if (rules.empty()) {
      refuse("Illegal function option: " + nameOf(function) + " has no function options", name.from,
             name.width());
    }
    int option = optionCalled(name.text, rules);
    if (option == 0 && name.lastWord > 0) {  // an argument stands before it: F(X Option=1)
      option = optionCalled(name.text.substr(name.lastWord), rules);
      if (option > 0) {
        const std::size_t after = at_;
        at_ = name.end;
        addArgument(name.text.substr(0, name.lastWord), name.from, name.width());
        at_ = after;
      }
    }
    if (option == 0) {
      refuse("Illegal Function option for function: " + nameOf(function) +
                 ". Option is not recognised.",
             name.from, name.width());
    }
    setOption(tokenAt(function + option), rules[option - 1]);
    if (skipBlanks() && text_[at_] == ',') ++at_;
  }

  std::vector<FunctionOptionRule> rulesOf(int function) {
    const FormulaToken& token = tokenAt(function);
    const LibraryFunction* library = FUNLBR(token.words[0], token.words[2]);
    return library == nullptr ? std::vector<FunctionOptionRule>{} : library->describe({}).options;
  }

  // The number of the option, 0: there is none with this name. Its first 12 characters are enough.
  static int optionCalled(const std::string& name, const std::vector<FunctionOptionRule>& rules) {
    for (std::size_t i = 0; i < rules.size(); ++i) {
      const std::string own = formulaName(rules[i].name);
      if (name == own || name == own.substr(0, 12)) return i + 1;
    }
    return 0;
  }

  void setOption(const FormulaToken& token, const FunctionOptionRule& rule) {
    const std::size_t from = at_;
    const std::string value = readValue();
    const std::size_t width = std::max<std::size_t>(at_ - from, 1);
    const auto place = static_cast<std::size_t>(token.words[1] - 1);
    switch (token.words[2]) {
      case optionValue::text:
        formula_.texts.replace(place, optionValue::text, padded(value, optionValue::text));
        break;
      case optionValue::menu: {
        const auto same = [&](const std::string& entry) { return CsEqualNc(entry, value); };
        const auto entry = std::ranges::find_if(rule.entries, same);
        if (entry == rule.entries.end()) refuse("Illegal menu selection:", from, width);
        formula_.integers[place] = entry - rule.entries.begin() + 1;
        break;
      }
      case optionValue::real:
        if (!CSTDBL(value, optionNumbers_[place])) refuse("Illegal real number:", from, width);
        break;
      default:
        if (!CSTINT(value, formula_.integers[place])) refuse("Illegal real number:", from, width);
    }
  }

  // ---- The end

  void checkEnd() {
    if (!open_.empty()) refusePlainly("Syntax error: Unmatched left parenthesis");
    if (atStart()) refusePlainly("Blank string: No formula defined");
    if (!afterOperator()) return;
    if (tokenCount() == 1) refuse("Syntax error: Operator has no operand", 0, 1);
    refusePlainly("Syntax error: Cannot end a formula with an operator");
  }

  // Values of options go behind the numbers of the formula.
  void joinNumbers() {
    for (FormulaToken& token : formula_.tokens)
      if (token.kind == Kind::Option && token.words[2] == optionValue::real)
        token.words[1] += formula_.numberCount;
    formula_.numbers.insert(formula_.numbers.end(), optionNumbers_.begin(), optionNumbers_.end());
  }

  // How many arguments a function takes may depend on its options.
  void checkArgumentCounts() {
    for (int call = 1; call <= tokenCount(); ++call) {
      const FormulaToken& token = tokenAt(call);
      if (token.kind != Kind::Function) continue;
      const LibraryFunction* library = FUNLBR(token.words[0], token.words[2]);
      const int required =
          library == nullptr
              ? get(token.words[2], definedKind(token.words[0])->arguments)
              : library->describe(optionsOfCall(formula_, call, rulesOf(call))).arguments;
      if (required == 0 || required == token.words[1]) continue;
      refuse(required < 0 ? "Illegal options for function: " + nameOf(call)
                          : "Illegal number of arguments: " + std::to_string(token.words[1]) +
                                " for function: " + nameOf(call) +
                                ". Number of arguments must be " + std::to_string(required),
             (token.first - 1), (token.last - token.first + 1));
    }
  }

  std::span<const std::string> arguments_;
  CompiledFormula& formula_;
  std::vector<Parenthesis> open_;
  int calledFunction_ = 0;             // token number of the last function
  std::vector<double> optionNumbers_;  // go behind the numbers of the formula at the end
};

}  // namespace

FunctionOptions optionsOfCall(const CompiledFormula& formula, int call,
                              std::span<const FunctionOptionRule> rules) {
  FunctionOptions options;
  for (std::size_t i = 0; i < rules.size(); ++i) {
    const auto& [function, place, value] = formula.tokens[call + i].words;
    FunctionOption& option = options.emplace_back();
    option.kind = rules[i].standard.kind;
    const auto at = static_cast<std::size_t>(place - 1);
    if (value == optionValue::text)
      option.text = trimEnd(formula.texts.substr(at, optionValue::text));
    if (value == optionValue::real) option.real = formula.numbers[at];
    if (value == optionValue::menu || value == optionValue::integer)
      option.integer = formula.integers[at];
  }
  return options;
}

std::string nameInFormulas(std::string_view function) {
  std::string name(function);
  std::ranges::replace(name, '-', '_');
  return name;
}

bool canBeCalledByName(int function) {
  const std::string name = formulaName(get(function, functionRecord.name));
  const auto isPart = [](char c) { return isLetter(c) || isDigit(c) || c == '_'; };
  return isLetter(name[0]) && std::ranges::all_of(name, isPart) && functionCalled(name) == function;
}

Status compileFormula(std::string_view text, std::span<const std::string> arguments,
                      CompiledFormula& formula) {
  CompiledFormula compiled;
  try {
    Scanner(text, arguments, compiled).scan();
  } catch (const FormulaRefused&) {
    return Status::Failed;
  }
  assembleFormula(arguments.size(), compiled);
  formula = std::move(compiled);
  return Status::Ok;
}

}  // namespace korvelt
