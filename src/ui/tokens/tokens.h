// A typed line is cut into tokens; they wait in one queue until the command processor takes them.
//
//   line/loop.cpp        QuLineInput -> QuTokenLine (expressions/typed_line.h), then QuTtyToken
//                        (line/commands.h) for each token
//   line/command_files.h takes the file name after "@" from the same queue
// Code: tokens.cpp
#pragma once

#include <cstddef>
#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace korvelt {

// Journal entries use the same kinds; the last two exist only there.
enum class TokenKind {
  End,  // of the line
  Integer,
  Real,
  Quoted,        // 'a text'
  Name,          // a letter or digit, then letters, digits, "_" and "-"
  Word,          // any other word
  Default,       // ":" or an empty line
  Defaults,      // ";"
  Help,          // "?"
  Abort,         // ".."
  Insert,        // "#"
  Comment,       // "%"
  Expression,    // "$ ... $"
  Shell,         // "!"
  ExtendedHelp,  // "??"
  ShowInput,     // "-?"
  ShowFiles,     // "@?"
  CommandFile,   // "@"
  Loop,          // LOOP
  EndLoop,       // END
  CloseFile,     // "@.."
  Open,          // "("
  Close,         // ")"
  BackToLoop,    // "<<<"
  Failed,        // an expression that has no value; the message has been shown
  Replace,       // the words that follow stand for all before them
  NewLine
};

// A word or a value, a request for the default, a wish to give up what was entered.
constexpr bool isWord(TokenKind kind) {
  return kind >= TokenKind::Integer && kind <= TokenKind::Word;
}
constexpr bool takesDefault(TokenKind kind) {
  return kind == TokenKind::Default || kind == TokenKind::Defaults;
}
constexpr bool givesUp(TokenKind kind) {
  return kind == TokenKind::Abort || kind == TokenKind::BackToLoop;
}

struct Token {
  TokenKind kind = TokenKind::End;
  std::string text;     // the value: without quotes, without the "?" after a word
  std::string typed;    // as it was typed, for messages
  std::string journal;  // what the journal records as it stands; starts as typed, and the item that
                        // takes the token puts the full word or the quoted value here
};

// Reads the token that begins at `position` and moves that behind it.
Token QuTokenRead(std::string_view line, std::size_t& position);

std::optional<Token> QuTokenNext();
bool isTokenWaiting(TokenKind kind);
void QuTokenQueue(Token token);
void QuTokenClear();

// What is queued while this lives comes before the tokens that wait already.
class QueuedInFront {
 public:
  QueuedInFront();
  ~QueuedInFront();
  QueuedInFront(const QueuedInFront&) = delete;

 private:
  std::deque<Token> waiting_;
};

}  // namespace korvelt
