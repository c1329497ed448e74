#include "ui/expressions/expressions.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "base/numbers.h"
#include "base/text.h"
#include "ui/dialogs/message_output.h"
#include "ui/expressions/symbols.h"
#include "ui/expressions/typed_line.h"
#include "ui/tokens/tokens.h"

namespace korvelt {
namespace {

constexpr std::string_view showDescription = "show  item    gives information on that item";

// Ends the text that runs; the message has been shown.
struct Failure {};

[[noreturn]] void fail(std::string_view message, std::string_view name = {}) {
  std::string text(message);
  if (!name.empty()) text.append(" ").append(name);
  QuMsgEmit(MessageKind::Error, text + "\n");
  throw Failure();
}

void inform(const std::string& text) { QuMsgEmit(MessageKind::Information, text + "\n"); }

bool isNameSign(char c) { return isLetter(c) || isDigit(c) || c == '_'; }

struct Word {
  enum class Kind { End, Number, Name, Text, Sign };
  Kind kind = Kind::End;
  std::string_view text;  // "**" counts as one sign
};

class Words {
 public:
  explicit Words(std::string_view text) : rest_(text) { advance(); }

  const Word& next() const { return next_; }
  bool isAtEnd() const { return next_.kind == Word::Kind::End; }
  bool isSign(std::string_view sign) const {
    return next_.kind == Word::Kind::Sign && next_.text == sign;
  }
  bool isShow() const {
    return isSign("?") || (next_.kind == Word::Kind::Name && CsEqualNc(next_.text, "show"));
  }
  // Whether "=" follows the next word.
  bool isAssigned() const {
    const std::size_t place = rest_.find_first_not_of(" \t");
    return place != rest_.npos && rest_[place] == '=';
  }

  Word take() {
    const Word taken = next_;
    advance();
    return taken;
  }
  bool takeSign(std::string_view sign) {
    if (!isSign(sign)) return false;
    advance();
    return true;
  }

 private:
  void advance();
  void take(Word::Kind kind, std::size_t length) {
    next_ = {kind, rest_.substr(0, length)};
    rest_.remove_prefix(length);
  }
  std::size_t numberLength() const;

  std::string_view rest_;
  Word next_;
};

// Digits with a point among them, and an exponent when it has digits; 0 when no number begins here.
std::size_t Words::numberLength() const {
  const auto skipDigits = [&](std::size_t place) {
    while (place < rest_.size() && isDigit(rest_[place])) ++place;
    return place;
  };
  std::size_t length = skipDigits(0);
  bool hasDigits = length > 0;
  if (length < rest_.size() && rest_[length] == '.') {
    const std::size_t end = skipDigits(length + 1);
    hasDigits = hasDigits || end > length + 1;
    length = end;
  }
  if (!hasDigits) return 0;
  if (length < rest_.size() && std::string_view("eEdD").find(rest_[length]) != rest_.npos) {
    std::size_t begin = length + 1;
    if (begin < rest_.size() && (rest_[begin] == '+' || rest_[begin] == '-')) ++begin;
    if (const std::size_t end = skipDigits(begin); end > begin) length = end;
  }
  return length;
}

void Words::advance() {
  rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\r\n"), rest_.size()));
  if (rest_.empty()) {
    next_ = {};
  } else if (const std::size_t length = numberLength()) {
    take(Word::Kind::Number, length);
  } else if (isLetter(rest_.front())) {
    std::size_t end = 1;
    while (end < rest_.size() && isNameSign(rest_[end])) ++end;
    take(Word::Kind::Name, end);
  } else if (const std::size_t end = rest_.find('"', 1);
             rest_.front() == '"' && end != rest_.npos) {
    take(Word::Kind::Text, end + 1);
    next_.text = next_.text.substr(1, end - 1);
  } else {
    take(Word::Kind::Sign, rest_.starts_with("**") ? 2 : 1);
  }
}

double power(double base, double exponent) {
  if (base < 0 && exponent != std::trunc(exponent))
    fail("Illegal argument value:", "exponentiation");
  return std::pow(base, exponent);
}

double call(const BuiltIn& routine, const std::vector<double>& arguments) {
  if (arguments.size() < routine.fewest || arguments.size() > routine.most)
    fail("Illegal number of arguments: ", routine.name);
  if (routine.accepts && !routine.accepts(arguments)) fail("Illegal argument value:", routine.name);
  const double value = routine.value(arguments);
  if (!std::isfinite(value)) fail("Cannot calculate function:", routine.name);
  return value;
}

// The number becomes the next token, as if it had been typed.
void enterNumber(double value) {
  if (!std::isfinite(value)) fail("The expression has no finite value");
  constexpr double largestInteger = 2147483647;
  Token token;
  const bool isInteger = value == std::trunc(value) && std::fabs(value) <= largestInteger;
  token.kind = isInteger ? TokenKind::Integer : TokenKind::Real;
  token.text = isInteger ? std::to_string(static_cast<int>(value)) : CsFromDble(value);
  token.typed = token.journal = token.text;
  QuTokenQueue(std::move(token));
}

// Reads a text from left to right and carries it out on the way. A first run only checks it, so
// that nothing is done when there is a mistake further on.
class Run {
 public:
  Run(std::string_view text, bool checksOnly) : words_(text), checksOnly_(checksOnly) {}

  void statements() {
    while (!words_.isAtEnd()) statement();
  }

 private:
  [[noreturn]] void syntaxError() {
    if (callee_.empty() && !isShowing_) fail("syntax error");
    QuMsgAppend("syntax error\n");
    if (callee_.empty()) fail(showDescription);
    fail("Illegal argument in", callee_);
  }

  void statement();
  void assignment();
  void show();
  double expression();
  double product();
  double factor();
  double operand();
  double named();
  std::vector<double> arguments(std::string_view callee);

  Words words_;
  bool checksOnly_;
  std::string_view callee_;  // whose arguments are read
  bool isShowing_ = false;
  int depth_ = 0;
};

void Run::statement() {
  const bool isName = words_.next().kind == Word::Kind::Name;
  if (words_.isShow()) return show();
  if (isName && words_.isAssigned()) return assignment();
  if (words_.next().kind == Word::Kind::Text) {
    const std::string_view text = words_.take().text;
    if (!checksOnly_ && !CsIsBlank(text)) QuTokenLine(text);
    return;
  }
  if (isName) {
    const Symbol symbol = findSymbol(words_.next().text);
    if (symbol.type == Symbol::Type::Procedure) {
      const std::vector<double> values = arguments(words_.take().text);
      if (!checksOnly_) call(*symbol.routine, values);
      return;
    }
  }
  const double value = expression();
  if (!checksOnly_) enterNumber(value);
}

void Run::assignment() {
  const std::string_view name = words_.take().text;
  words_.takeSign("=");
  switch (findSymbol(name).type) {
    case Symbol::Type::Constant:
      fail(name, "is a constant");
    case Symbol::Type::Function:
      fail(name, "is a builtin function");
    case Symbol::Type::Procedure:
      fail(name, "is a builtin procedure");
    default:
      break;
  }
  const double value = expression();
  if (!checksOnly_) QuTtySymSetVar(name, value);
}

// A name alone is described, of an expression the value is shown.
void Run::show() {
  isShowing_ = true;
  words_.take();
  if (words_.isAtEnd() || words_.isShow()) {
    while (words_.isShow()) words_.take();
    if (!words_.isAtEnd()) syntaxError();
    if (!checksOnly_) inform("  " + std::string(showDescription));
    return;
  }
  Words behind = words_;
  const Word item = behind.take();
  if (item.kind == Word::Kind::Name && behind.isAtEnd()) {
    words_ = behind;
    if (!checksOnly_) inform("  " + describeSymbol(item.text));
    return;
  }
  const double value = expression();
  if (!words_.isAtEnd()) syntaxError();
  if (!checksOnly_) inform("    " + shownValue(value));
}

double Run::expression() {
  double value = product();
  for (;;)
    if (words_.takeSign("+"))
      value += product();
    else if (words_.takeSign("-"))
      value -= product();
    else
      return value;
}

double Run::product() {
  double value = factor();
  for (;;)
    if (words_.takeSign("*"))
      value *= factor();
    else if (words_.takeSign("/"))
      value /= factor();
    else
      return value;
}

// A sign binds looser than "**", but may stand in front of an exponent: -2**-2 is -(2**(-2)).
double Run::factor() {
  constexpr int deepest = 1000;
  if (++depth_ > deepest) fail("Stack overflow\nComputation is too complex");
  double value;
  if (words_.takeSign("-")) {
    value = -factor();
  } else if (words_.takeSign("+")) {
    value = factor();
  } else {
    value = operand();
    if (words_.takeSign("**")) {
      const double exponent = factor();
      if (!checksOnly_) value = power(value, exponent);
    }
  }
  --depth_;
  return value;
}

double Run::operand() {
  if (words_.next().kind == Word::Kind::Name) return named();
  if (words_.next().kind == Word::Kind::Number) {
    double value;
    if (!CsToDbl(words_.next().text, value)) syntaxError();
    words_.take();
    return value;
  }
  if (!words_.takeSign("(")) syntaxError();
  const double value = expression();
  if (!words_.takeSign(")")) syntaxError();
  return value;
}

double Run::named() {
  const std::string_view name = words_.take().text;
  const Symbol symbol = findSymbol(name);
  switch (symbol.type) {
    case Symbol::Type::Function: {
      const std::vector<double> values = arguments(name);
      return checksOnly_ ? 0 : call(*symbol.routine, values);
    }
    case Symbol::Type::Procedure:
      syntaxError();
    case Symbol::Type::Undefined:
      if (words_.isSign("(")) fail(name, "is undefined");
      if (!checksOnly_) fail("Cannot evaluate undefined variable", name);
      return 0;
    default:
      return symbol.value;
  }
}

std::vector<double> Run::arguments(std::string_view callee) {
  const std::string_view outer = std::exchange(callee_, callee);
  if (!words_.takeSign("(")) syntaxError();
  std::vector<double> values;
  if (!words_.takeSign(")")) {
    do values.push_back(expression());
    while (words_.takeSign(","));
    if (!words_.takeSign(")")) syntaxError();
  }
  callee_ = outer;
  return values;
}

}  // namespace

bool QuProgRun(std::string_view text) {
  try {
    Run(text, true).statements();
    Run(text, false).statements();
    return true;
  } catch (const Failure&) {
    return false;
  }
}

}  // namespace korvelt
