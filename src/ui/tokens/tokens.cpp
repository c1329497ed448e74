#include "ui/tokens/tokens.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/numbers.h"
#include "base/text.h"
#include "ui/dialogs/message_output.h"
#include "ui/dialogs/value_checks.h"
#include "ui/tokens/quote_token.h"

namespace korvelt {
namespace {

std::deque<Token> queue;

TokenKind kindOfNumberOrWord(std::string_view word) {
  int integer;
  double real;
  if (CsToInt(word, integer)) return TokenKind::Integer;
  if (CsToDbl(word, real)) return TokenKind::Real;
  return QuCheckName(word) ? TokenKind::Name : TokenKind::Word;
}

TokenKind kindOfWord(std::string_view word) {
  if (word == "..") return TokenKind::Abort;
  if (word == "<<<") return TokenKind::BackToLoop;
  if (CsEqualNc(word, "LOOP")) return TokenKind::Loop;
  if (CsEqualNc(word, "END")) return TokenKind::EndLoop;
  if (word.ends_with("??")) return TokenKind::ExtendedHelp;
  if (word == "-?") return TokenKind::ShowInput;
  if (word == "@?") return TokenKind::ShowFiles;
  if (word == "@..") return TokenKind::CloseFile;
  if (word.front() == '?' || word.back() == '?') return TokenKind::Help;
  if (word.front() == '#') return TokenKind::Insert;
  if (word.front() == '@') return TokenKind::CommandFile;
  return kindOfNumberOrWord(word);
}

std::string_view withoutQuestionMarks(std::string_view word) {
  while (word.starts_with('?')) word.remove_prefix(1);
  while (word.ends_with('?')) word.remove_suffix(1);
  return word;
}

Token readWord(std::string_view line, std::size_t& position) {
  std::string_view word = line.substr(position);
  word = word.substr(0, word.find_first_of(whiteSpace));
  word = word.substr(0, word.find_last_not_of(')') + 1);

  Token token;
  token.kind = kindOfWord(word);
  // What follows these signs is read on its own.
  if (token.kind == TokenKind::Insert || token.kind == TokenKind::CommandFile)
    word = word.substr(0, 1);
  position += word.size();

  const bool asksHelp = token.kind == TokenKind::Help || token.kind == TokenKind::ExtendedHelp;
  token.text = asksHelp ? withoutQuestionMarks(word) : word;
  token.typed = word;
  if (token.kind == TokenKind::Loop || token.kind == TokenKind::EndLoop)
    token.typed = CsUpper(word);
  // Quoted, a backslash at the end of a line does not join it with the next one.
  token.journal = word.ends_with('\\') ? quoteAlways(word) : token.typed;
  return token;
}

Token readQuoted(std::string_view line, std::size_t& position) {
  Token token;
  token.kind = TokenKind::Quoted;
  std::size_t end = position;
  if (CsUnquote(line, '\'', end, token.text)) {
    token.typed = line.substr(position, end - position);
  } else {
    token.typed = line.substr(position, line.find_last_not_of("\r\n") + 1 - position);
    QuMsgEmit(MessageKind::Error, "Warning: Added missing ' at end of: " + token.typed + "\n");
    token.typed += '\'';
    end = 0;
    (void)CsUnquote(token.typed, '\'', end, token.text);
    end = line.size();
  }
  position = end;
  token.journal = token.typed;
  return token;
}

Token readExpression(std::string_view line, std::size_t& position) {
  const std::size_t begin = position + 1;
  const std::size_t end = std::min(line.find('$', begin), line.size());
  Token token;
  token.kind = TokenKind::Expression;
  token.text = line.substr(begin, end - begin);
  token.typed = "$" + token.text + "$";
  token.journal = token.typed;
  position = std::min(end + 1, line.size());
  return token;
}

// A token of one sign.
Token readSign(TokenKind kind, char sign, std::size_t& position) {
  Token token;
  token.kind = kind;
  token.typed = sign;
  if (kind == TokenKind::Open || kind == TokenKind::Close) token.text = token.journal = token.typed;
  ++position;
  return token;
}

Token readRest(TokenKind kind, std::string_view line, std::size_t& position) {
  Token token;
  token.kind = kind;
  token.typed = CsTrim(line.substr(position));
  token.text = CsTrim(std::string_view(token.typed).substr(1));
  // At the end of a line a backslash would join it with the next one.
  token.journal = token.typed + (token.typed.ends_with('\\') ? " " : "");
  position = line.size();
  return token;
}

}  // namespace

Token QuTokenRead(std::string_view line, std::size_t& position) {
  position = std::min(line.find_first_not_of(whiteSpace, position), line.size());
  if (position == line.size()) return {};
  switch (line[position]) {
    case '!':
      return readRest(TokenKind::Shell, line, position);
    case '%':
      return readRest(TokenKind::Comment, line, position);
    case '$':
      return readExpression(line, position);
    case '\'':
      return readQuoted(line, position);
    case '(':
      return readSign(TokenKind::Open, '(', position);
    case ')':
      return readSign(TokenKind::Close, ')', position);
    case ':':
      return readSign(TokenKind::Default, ':', position);
    case ';':
      return readSign(TokenKind::Defaults, ';', position);
    default:
      return readWord(line, position);
  }
}

std::optional<Token> QuTokenNext() {
  if (queue.empty()) return std::nullopt;
  Token token = std::move(queue.front());
  queue.pop_front();
  return token;
}

bool isTokenWaiting(TokenKind kind) {
  return std::ranges::find(queue, kind, &Token::kind) != queue.end();
}

void QuTokenQueue(Token token) { queue.push_back(std::move(token)); }

void QuTokenClear() { queue.clear(); }

QueuedInFront::QueuedInFront() { waiting_.swap(queue); }
QueuedInFront::~QueuedInFront() { std::ranges::move(waiting_, std::back_inserter(queue)); }

}  // namespace korvelt
