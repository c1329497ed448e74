// Messages to the user. Most have one line, made of texts and numbers, and a level:
//
//   say(Level::Information, "Selected the result:", name);
//
// Longer ones are built line by line, then issued:
//
//   line("Start time:", start, "must be smaller than end time:", end);
//   line("Cannot change the service life");
//   MSGUSE(Level::Error);
//
// There is one message at a time, and whatever is put next adds to it.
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

// How much a message matters: as many stars stand in front of it. In windows those "in a box" ask
// to be read before the work goes on.
enum class Level {
  Question = -100,
  Usual = -1,  // what `MSGDSU` has set: the program warns
  Information = 0,
  Note,
  Warning,
  StrongWarning,
  Error,
  SevereError,
  InformationInBox = 100,
  NoteInBox,
  WarningInBox,
  StrongWarningInBox,
  ErrorInBox,
  SevereErrorInBox,
};

// Which messages are hidden: these, and all that matter less.
enum class Hidden { Nothing = -1, Information, Notes, Warnings, StrongWarnings, Errors, All };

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

// Issues the message.
void MSGUSE(Level level);

// Issues a message of one line, as `line` makes it, or of these lines.
template <class First, class... More>
void say(Level level, const First& first, const More&... more);
void say(Level level, std::initializer_list<std::string_view> lines);

// Shows the message as an internal error of `routine` and ends the program.
[[noreturn]] void MSGSYS(std::string_view routine);

// Hides messages while it lives. May be nested.
class HiddenMessages {
 public:
  explicit HiddenMessages(Hidden hidden);
  ~HiddenMessages();
  HiddenMessages(const HiddenMessages&) = delete;
  HiddenMessages& operator=(const HiddenMessages&) = delete;

 private:
  Hidden hidden_;
};

// The same by hand, where a guard object cannot reach: every `off` needs its `on`.
enum class MessageLevels { Off, On, Reset };
void MSGLVL(MessageLevels action, Hidden hidden = Hidden::Information);

// ---- Status of the last operation that recorded one

enum class StatusWord { Ok, Warning, Error };

struct RecordedStatus {
  StatusWord status = StatusWord::Ok;
  int code = 0;  // of the routine's own choice
  std::string module;
  std::string routine;
};

void MSGSTS(std::string_view module, std::string_view routine, int code, StatusWord status);

// What comes in a message box where there are windows; everything else stands in the message
// window.
enum class BoxFor { Dropped = -1, All, Warnings, Errors, Nothing };

// Issues the message at the level of the recorded status, or drops it, then clears the status.
void MSGUST(BoxFor box);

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
void MSGDSU(Level level);
void MSGSEV(Level error, Level warning);

// Copies a text that was shown to the user to the log unit, unless that is the standard output.
void MSGLOG(std::string_view text);

// ---- Code of the templates above

template <class First, class... More>
void line(const First& first, const More&... more) {
  MSGPUT(asText(first));
  (MSGTXT(1, asText(more)), ...);
}

template <class First, class... More>
void say(Level level, const First& first, const More&... more) {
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
