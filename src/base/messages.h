// Messages to the user. Most have one line, made of texts and numbers, and a level:
//
//   say(0, "Selected the result:", name);
//
// Longer ones are built line by line, then issued:
//
//   line("Start time:", start, "must be smaller than end time:", end);
//   line("Cannot change the service life");
//   MSGUSE(4);                      // an error
//
// Level 0 and 1 inform, 2 and 3 warn, 4 and 5 are errors. There is one message at a time, and
// whatever is put next adds to it.
//
// Templates leave room for values as "$" characters, which are filled from left to right:
//
//   fill("Beta = $$$.$$$ at $$$$.$$", beta, time);
//
// A routine that fails may leave its message in the buffer, record a status with MSGSTS and return;
// its caller decides with MSGUST how loudly to show both. base/refusal.h does so in one statement.
#pragma once

#include <concepts>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "base/numbers.h"

namespace korvelt {

// ---- Building

// Starts a new line with texts and numbers, a blank between them. An empty text leaves no blank.
template <class First, class... More>
void line(const First& first, const More&... more);

// Starts a new line with a template and fills its "$" fields. A value that is too wide shows as
// stars; one without a field stands at the end. "$$$" takes integers and texts, "$$$.$$", "$$$E$$$"
// and "$$$G$$$" take real numbers. No field may be followed directly by a full stop.
template <class... Values>
void fill(std::string_view text, const Values&... values);

// The same in single steps, for lines that are put together in a loop or under conditions.

// Starts a new line with `text`; more than 80 characters go on in further lines, at a blank if any.
void MSGPUT(std::string_view text);

// Appends `text` to the last line after `blanks` blanks, and goes on in a new line at a blank when
// the line is full. An empty text appends nothing.
void MSGTXT(int blanks, std::string_view text);

// Appends a number in its usual form, a real one with at most `digits` significant digits (0: 11
// for double, 6 for float). For other forms: base/number_fields.h and MSGTXT.
void MSGINT(int blanks, long long value);
void MSGDBL(int blanks, double value, int digits = 0);
void MSGREA(int blanks, float value, int digits = 0);

// Starts a new line with the meaning of an input/output status.
void MSGOPR(int ioStatus);

// Starts a new line with a template: the next value goes into its first field. (After MSGPUT it
// goes into the first field of the message that is still free.)
void startTemplate(std::string_view text);

// Fill the next "$" field.
void MSGFTX(std::string_view text);
void MSGFIN(long long value);
void MSGFDB(double value);
void MSGFRE(float value);

// Takes the first line out of the message; nothing when it is empty.
std::optional<std::string> MSGGET();

// Forgets the message.
void MSGCLR();

// ---- Issuing

// Issues the message at a level from 0 to 5. 100 + level also asks for a message box, -1 takes the
// default level, 99 the default level with a box, -100 asks a question.
void MSGUSE(int level);

// Issues a message of one line, as `line` makes it, or of these lines.
template <class First, class... More>
void say(int level, const First& first, const More&... more);
void say(int level, std::initializer_list<std::string_view> lines);

// Shows the message as an internal error of `routine` and ends the program.
[[noreturn]] void MSGSYS(std::string_view routine);

// Hides the messages of level 0 to `level` while it lives. May be nested.
class HiddenMessages {
 public:
  explicit HiddenMessages(int level);
  ~HiddenMessages();
  HiddenMessages(const HiddenMessages&) = delete;
  HiddenMessages& operator=(const HiddenMessages&) = delete;

 private:
  int level_;
};

// The same by hand, where a guard object cannot reach: every `off` needs its `on`.
enum class MessageLevels { Off, On, Reset };
void MSGLVL(MessageLevels action, int level = 0);

// ---- Status of the last operation that recorded one

enum class StatusWord { Ok, Warning, Error };

struct RecordedStatus {
  StatusWord status = StatusWord::Ok;
  int code = 0;  // of the routine's own choice
  std::string module;
  std::string routine;
};

void MSGSTS(std::string_view module, std::string_view routine, int code, StatusWord status);

// Issues the message at the level of the recorded status, then clears the status. A message box
// comes for everything (0), warnings and errors (1), errors (2), nothing (3); -1 drops the message.
void MSGUST(int loudness);

// The recorded status; whether it is an error; whether its code is 1.
const RecordedStatus& MSGGST();
bool MSGERR();
bool MSGCOD();

// Clears the recorded status.
void MSGRST();

// Debugging: adds every recorded status and every MSGTRC to the message. Off unless switched on.
void MSGSOP(bool traceStatus);
bool MSGGOP();
void MSGTRC(std::string_view module, std::string_view routine, std::string_view text);

// ---- Settings

// Starts the module anew: the file unit that gets a copy of all messages (0: none), the columns for
// the stars that show the level, the highest level. Without it they are 6, 5 and 5.
void MESSAG(int logUnit, int starColumns, int highestLevel);

// The default level; the lowest levels that count as error and as warning (4 and 2).
void MSGDSU(int level);
void MSGSEV(int errorLevel, int warningLevel);

// Copies a text that was shown to the user to the log unit, unless that is the standard output.
void MSGLOG(std::string_view text);

// ---- Code of the templates above

template <class First, class... More>
void line(const First& first, const More&... more) {
  MSGPUT(asText(first));
  (MSGTXT(1, asText(more)), ...);
}

template <class First, class... More>
void say(int level, const First& first, const More&... more) {
  line(first, more...);
  MSGUSE(level);
}

inline void fillNextField(std::string_view text) { MSGFTX(text); }
inline void fillNextField(double value) { MSGFDB(value); }
inline void fillNextField(float value) { MSGFRE(value); }
void fillNextField(std::integral auto value) { MSGFIN(value); }

template <class... Values>
void fill(std::string_view text, const Values&... values) {
  startTemplate(text);
  (fillNextField(values), ...);
}

}  // namespace korvelt
