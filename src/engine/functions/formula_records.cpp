// How models keep formulas. A formulaRecord has three arrays. The integers begin with a header of
// 19 words, which tells how much there is of everything and where it begins. The texts are one long
// text in pieces of 80 characters: the formula in lines of the same length, a word of five
// characters for the kind of each token, the texts of options.
#include <algorithm>
#include <array>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/functions/formulas.h"

namespace korvelt {
namespace {

using Kind = FormulaToken::Kind;

// Words of the header; positions count from 1.
namespace header {
enum : std::size_t {
  lines,
  linesAt,
  lineLength,
  numbers,  // in the formula
  tokens,
  kindsAt,
  tokensAt,
  kindLength,
  tokenWords,
  textLength,
  textsAt,
  operations,
  operationWords,
  operationsAt,
  operands,
  operandsAt,
  allNumbers,  // with those of options
  integers,
  integersAt,
  end
};
}  // namespace header

constexpr int kindLength = 5, tokenWords = 5, operationWords = 4;
constexpr std::size_t pieceLength = 80;

struct KindWord {
  Kind kind;
  std::string_view word;
};
constexpr KindWord kindWords[] = {
    {Kind::Argument, "AName"},   {Kind::Number, "Num"},     {Kind::Function, "FName"},
    {Kind::Option, "FOptn"},     {Kind::UnaryPlus, "OU+"},  {Kind::UnaryMinus, "OU-"},
    {Kind::Plus, "OB+"},         {Kind::Minus, "OB-"},      {Kind::Times, "OB*"},
    {Kind::Divide, "OB/"},       {Kind::Power, "OB**"},     {Kind::OpenGroup, "DeFo("},
    {Kind::CloseGroup, "DeFo)"}, {Kind::OpenCall, "DeFu("}, {Kind::CloseCall, "DeFu)"},
    {Kind::Separator, "De,"},
};

// ---- Writing

Status write(const FormulaFunction& function, const CompiledFormula& formula, int definition) {
  std::size_t lineLength = 0;
  for (const std::string& each : function.lines) lineLength = std::max(lineLength, each.size());

  std::vector<int> integers(header::end);
  integers[header::lines] = function.lines.size();
  integers[header::lineLength] = lineLength;
  integers[header::numbers] = formula.numberCount;
  integers[header::tokens] = formula.tokens.size();
  integers[header::kindLength] = kindLength;
  integers[header::tokenWords] = tokenWords;
  integers[header::textLength] = formula.texts.size();
  integers[header::operations] = formula.operations.size();
  integers[header::operationWords] = operationWords;
  integers[header::operands] = formula.operands.size();
  integers[header::allNumbers] = formula.numbers.size();
  integers[header::integers] = formula.integers.size();

  std::string text;
  const auto beginsHere = [](const auto& section) { return static_cast<int>(section.size()) + 1; };
  integers[header::linesAt] = beginsHere(text);
  for (const std::string& each : function.lines) text += padded(each, lineLength);
  integers[header::kindsAt] = beginsHere(text);
  integers[header::tokensAt] = beginsHere(integers);
  for (const FormulaToken& token : formula.tokens) {
    text += padded(std::ranges::find(kindWords, token.kind, &KindWord::kind)->word, kindLength);
    integers.insert(integers.end(), {token.first, token.last});
    integers.insert(integers.end(), token.words.begin(), token.words.end());
  }
  integers[header::textsAt] = beginsHere(text);
  text += formula.texts;

  integers[header::operationsAt] = beginsHere(integers);
  for (const auto& [token, count, first, result] : formula.operations)
    integers.insert(integers.end(), {token, count, first, result});
  integers[header::operandsAt] = beginsHere(integers);
  integers.insert(integers.end(), formula.operands.begin(), formula.operands.end());
  if (!formula.integers.empty()) integers[header::integersAt] = beginsHere(integers);
  integers.insert(integers.end(), formula.integers.begin(), formula.integers.end());

  std::vector<std::string> pieces;
  for (std::size_t at = 0; at < text.size(); at += pieceLength)
    pieces.push_back(text.substr(at, pieceLength));
  return put(definition, formulaRecord.integers, integers) == Status::Ok &&
                 put(definition, formulaRecord.texts, pieces) == Status::Ok &&
                 put(definition, formulaRecord.numbers, formula.numbers) == Status::Ok
             ? Status::Ok
             : Status::Failed;
}

// The lines of the formula are one text, each as long as the longest.
Status compile(const FormulaFunction& function, CompiledFormula& formula) {
  std::vector<std::string> names;
  const Status status = checkArgumentNames(
      function.arguments, names, {"Error in argument name: ", ". Blanks are illegal in names."});
  if (status != Status::Ok) return status;
  std::size_t length = 0;
  for (const std::string& each : function.lines) length = std::max(length, each.size());
  std::string text;
  for (const std::string& each : function.lines) text += padded(each, length);
  return compileFormula(text, names, formula);
}

// ---- Reading

std::string joined(const std::vector<std::string>& pieces) {
  std::string text;
  for (const std::string& piece : pieces) text += padded(piece, pieceLength);
  return text;
}

// Takes sections out of stored arrays. What does not lie within them makes it fail.
class StoredFormula {
 public:
  explicit StoredFormula(int definition)
      : integers_(get(definition, formulaRecord.integers)),
        text_(joined(get(definition, formulaRecord.texts))) {
    sound_ = integers_.size() >= header::end;
  }

  bool isSound() const { return sound_; }
  int word(std::size_t place) const { return sound_ ? integers_[place] : 0; }

  std::span<const int> integers(std::size_t positionWord, std::size_t countWord, int each) {
    return section(std::span<const int>(integers_), positionWord, countWord, each);
  }
  std::string_view text(std::size_t positionWord, std::size_t countWord, int each) {
    const auto part = section(std::span<const char>(text_), positionWord, countWord, each);
    return {part.data(), part.size()};
  }

 private:
  template <class T>
  std::span<const T> section(std::span<const T> all, std::size_t positionWord,
                             std::size_t countWord, int each) {
    const long long count = static_cast<long long>(word(countWord)) * each;
    const long long first = static_cast<long long>(word(positionWord)) - 1;
    if (count == 0) return {};
    if (count < 0 || first < 0 || first + count > static_cast<long long>(all.size())) {
      sound_ = false;
      return {};
    }
    return all.subspan(first, count);
  }

  std::vector<int> integers_;
  std::string text_;
  bool sound_ = false;
};

bool isPlace(int place, std::size_t size, int length = 1) {
  return place >= 1 && place <= static_cast<long long>(size) - length + 1;
}

bool isOperatorOrCall(Kind kind) { return static_cast<int>(kind) < 0 || kind == Kind::Function; }

// Every number in the formula that is a place in it.
bool hasSoundPlaces(const CompiledFormula& formula) {
  const auto sound = [&](const FormulaToken& token) {
    if (token.kind != Kind::Option) return true;
    const auto& [function, place, value] = token.words;
    switch (value) {
      case optionValue::text:
        return isPlace(place, formula.texts.size(), optionValue::text);
      case optionValue::real:
        return isPlace(place, formula.numbers.size());
      default:
        return isPlace(place, formula.integers.size());
    }
  };
  return !formula.tokens.empty() && std::ranges::all_of(formula.tokens, sound) &&
         std::ranges::all_of(formula.operations, [&](const CompiledFormula::Operation& operation) {
           return isPlace(operation.token, formula.tokens.size()) && operation.operandCount >= 0 &&
                  isPlace(operation.firstOperand, formula.operands.size(),
                          operation.operandCount) &&
                  isOperatorOrCall(formula.tokens[operation.token - 1].kind);
         });
}

// The function that a token calls; noRecord: none, or one that is gone.
int calledFunction(const FormulaToken& token) {
  return token.kind == Kind::Function ? functionWith(token.words[0], token.words[2]) : noRecord;
}

// The lines of a formula, each of the same length in its text. Functions that have been renamed
// since are called by the names that they have now.
std::vector<std::string> linesOf(std::string_view text, std::size_t length,
                                 const std::vector<FormulaToken>& tokens) {
  std::vector<std::string> lines;
  for (std::size_t at = 0; at < text.size(); at += length)
    lines.emplace_back(text.substr(at, length));
  for (auto token = tokens.rbegin(); token != tokens.rend(); ++token) {  // places before it stay
    const int function = calledFunction(*token);
    if (function == noRecord) continue;
    const auto from = static_cast<std::size_t>(token->first - 1);
    const auto end = static_cast<std::size_t>(token->last);
    if (end <= from || end > text.size()) continue;
    std::string typed(text.substr(from, end - from));
    std::erase(typed, ' ');
    const std::string name = nameInFormulas(get(function, functionRecord.name));
    if (CsEqualNc(typed, name)) continue;
    const std::size_t first = from / length, last = (end - 1) / length;
    for (std::size_t i = first + 1; i <= last; ++i) {  // a name may go on in the next line
      const std::size_t width = std::min(length, end - i * length);
      lines[i].replace(0, width, width, ' ');
    }
    lines[first].replace(from % length, std::min(end, (first + 1) * length) - from, name);
  }
  for (std::string& each : lines) each = trimEnd(each);
  return lines;
}

}  // namespace

Status PICRSF(const FormulaFunction& function) {
  CompiledFormula formula;
  int record = noRecord, definition = noRecord;
  if (checkNewFunction(function.name) != Status::Ok) return Status::Failed;
  if (compile(function, formula) != Status::Ok) return Status::Failed;
  if (createFunction(formulaKind, function, record, definition) != Status::Ok)
    return Status::Failed;
  const Status status = write(function, formula, definition);
  if (status != Status::Ok) deleteFunction(record);
  return status;
}

Status PICHSF(const FormulaFunction& function) {
  CompiledFormula formula;
  int record = noRecord, definition = noRecord;
  if (findFunction(formulaKind, function.name, FindTo::Change, record, definition) != Status::Ok)
    return Status::Failed;
  if (compile(function, formula) != Status::Ok) return Status::Failed;
  std::vector<int> callees;
  for (const FormulaToken& token : formula.tokens)
    if (token.kind == Kind::Function) callees.push_back(calledFunction(token));
  if (checkCallees(record, callees) != Status::Ok) return Status::Failed;
  if (writeHeading(formulaKind, function, record, definition) != Status::Ok) return Status::Failed;
  return write(function, formula, definition);
}

Status PIGESF(std::string_view name, FormulaFunction& function) {
  int record = noRecord, definition = noRecord;
  if (findFunction(formulaKind, name, FindTo::Read, record, definition) != Status::Ok)
    return Status::Failed;
  StoredFormula stored(definition);
  const int lineLength = stored.word(header::lineLength);
  const std::string_view text = stored.text(header::linesAt, header::lines, lineLength);
  if (!stored.isSound()) return refuseNow("The formula of function", name, "is damaged");
  static_cast<FunctionHeading&>(function) = headingOf(formulaKind, definition);
  CompiledFormula compiled;  // without tokens when it is damaged
  (void)DBSYMF(definition, compiled);
  function.lines = linesOf(text, static_cast<std::size_t>(lineLength), compiled.tokens);
  return Status::Ok;
}

std::string formulaThatCalls(int function) {
  for (const int definition : recordsOf(formulaRecord)) {
    CompiledFormula formula;
    if (!DBSYMF(definition, formula)) continue;
    for (const FormulaToken& token : formula.tokens)
      if (calledFunction(token) == function) return get(definition, formulaRecord.name);
  }
  return {};
}

bool DBSYMF(int formulaRecordAddress, CompiledFormula& compiled) {
  StoredFormula stored(formulaRecordAddress);
  CompiledFormula formula;
  const auto tokens = stored.integers(header::tokensAt, header::tokens, tokenWords);
  const auto kinds = stored.text(header::kindsAt, header::tokens, kindLength);
  const auto operations = stored.integers(header::operationsAt, header::operations, operationWords);
  const auto operands = stored.integers(header::operandsAt, header::operands, 1);
  const auto integers = stored.integers(header::integersAt, header::integers, 1);
  formula.texts = stored.text(header::textsAt, header::textLength, 1);
  if (!stored.isSound()) return false;

  for (std::size_t i = 0; i * tokenWords < tokens.size(); ++i) {
    const std::string_view word = trimEnd(kinds.substr(i * kindLength, kindLength));
    const auto kind = std::ranges::find(kindWords, word, &KindWord::word);
    if (kind == std::end(kindWords)) return false;
    const auto words = tokens.subspan(i * tokenWords, tokenWords);
    formula.tokens.push_back({kind->kind, words[0], words[1], {words[2], words[3], words[4]}});
  }
  for (std::size_t i = 0; i < operations.size(); i += operationWords) {
    const auto words = operations.subspan(i, operationWords);
    formula.operations.push_back({words[0], words[1], words[2], words[3]});
  }
  formula.operands.assign(operands.begin(), operands.end());
  formula.integers.assign(integers.begin(), integers.end());
  formula.numbers = get(formulaRecordAddress, formulaRecord.numbers);
  formula.numberCount = stored.word(header::numbers);
  if (formula.numberCount < 0 ||
      formula.numbers.size() != static_cast<std::size_t>(stored.word(header::allNumbers)) ||
      formula.numberCount > stored.word(header::allNumbers) || !hasSoundPlaces(formula))
    return false;
  compiled = std::move(formula);
  return true;
}

}  // namespace korvelt
