#include "base/messages.h"

#include <algorithm>
#include <array>
#include <set>

#include "base/end_process.h"
#include "base/files.h"
#include "base/hooks.h"
#include "base/io_status.h"
#include "base/message_buffer.h"
#include "base/numbers.h"
#include "base/text.h"
#include "base/warnings_once.h"

namespace korvelt {
namespace {

constexpr int topLevel = 10;

struct Settings {
  int logUnit = 6;
  int starColumns = 5;
  int highestLevel = 5;
  int defaultLevel = 0;
  int errorLevel = 4;
  int warningLevel = 2;
  std::array<int, topLevel + 1> hidden = {};  // how often each level is switched off
};
Settings settings;

// The warnings and errors that have been shown since the first of all WarningsOnce.
struct ShownWarnings {
  int guards = 0;
  std::set<std::string> texts = {};
};
ShownWarnings shownWarnings;

// The buffered lines below each other, the first one behind `front`.
std::string linesBehind(std::string front) {
  const std::string margin(settings.starColumns + 1, ' ');
  std::string text;
  for (const std::string& line : messageBuffer().lines()) {
    text += trimEnd(front + line);
    text += '\n';
    front = margin;
  }
  return text;
}

// With the stars in front, a line still has its 80 characters.
std::size_t usableWidth() { return MessageBuffer::lineLength - 2 - settings.starColumns; }

}  // namespace

void MSGPUT(std::string_view text) { messageBuffer().startLine(text, usableWidth()); }

void MSGTXT(int blanks, std::string_view text) {
  messageBuffer().append(blanks, text, usableWidth());
}

void MSGINT(int blanks, long long value) { MSGTXT(blanks, std::to_string(value)); }

void MSGDBL(int blanks, double value, int digits) { MSGTXT(blanks, CSDBLT(value, digits)); }
void MSGREA(int blanks, float value, int digits) { MSGTXT(blanks, CSREAT(value, digits)); }

void MSGOPR(int ioStatus) { MSGPUT(UTIOER(ioStatus)); }

std::optional<std::string> MSGGET() {
  if (messageBuffer().empty()) return std::nullopt;
  return messageBuffer().takeFirstLine();
}

void MSGCLR() { messageBuffer().clear(); }

void MSGUSE(Level wanted) {
  const bool question = wanted == Level::Question;
  const bool inBox = question || wanted >= Level::InformationInBox;
  int level = wanted == Level::Usual ? settings.defaultLevel : static_cast<int>(wanted) % 100;
  level = std::min(level, settings.highestLevel);

  if (settings.hidden[level] > 0 || messageBuffer().empty()) return MSGCLR();

  const MessageKind kind = question                         ? MessageKind::Question
                           : level >= settings.errorLevel   ? MessageKind::Error
                           : level >= settings.warningLevel ? MessageKind::Warning
                                                            : MessageKind::Information;
  const std::string text =
      linesBehind(std::string(settings.starColumns - level, ' ') + std::string(level, '*') + ' ');
  // Cleared first: whoever shows the message may itself have something to say.
  MSGCLR();
  const bool isWarning = kind == MessageKind::Warning || kind == MessageKind::Error;
  if (isWarning && shownWarnings.guards > 0 && !shownWarnings.texts.insert(text).second) return;
  hooks().showMessage(kind, inBox, text);
}

void say(Level level, std::initializer_list<std::string_view> lines) {
  for (std::string_view line : lines) MSGPUT(line);
  MSGUSE(level);
}

void MSGSYS(std::string_view routine) {
  const std::string stars(settings.starColumns, '*');
  std::string text = stars + " SYSTEM ERROR IN ROUTINE: " + std::string(routine) + ' ' + stars;
  text += '\n' + linesBehind(std::string(settings.starColumns + 1, ' ')) + '\n';
  MSGCLR();
  hooks().showMessage(MessageKind::Error, true, text);
  fatalEnd();
}

void MSGUST(BoxFor box) {
  constexpr int inBox = 100;
  const auto use = [&](int level, BoxFor last) {
    MSGUSE(static_cast<Level>(level + (box <= last ? inBox : 0)));
  };
  const StatusWord status = MSGGST().status;
  if (box == BoxFor::Dropped)
    MSGCLR();
  else if (status == StatusWord::Error)
    use(settings.errorLevel, BoxFor::Errors);
  else if (status == StatusWord::Warning)
    use(settings.warningLevel, BoxFor::Warnings);
  else
    use(0, BoxFor::All);
  MSGRST();
}

void MSGLVL(MessageLevels action, Hidden hidden) {
  const int highest = static_cast<int>(hidden);
  if (action == MessageLevels::Reset) {
    settings.hidden = {};
  } else if (action == MessageLevels::Off) {
    for (int l = 0; l <= highest; ++l) ++settings.hidden[l];
  } else {
    for (int l = 0; l <= highest; ++l) {
      if (settings.hidden[l] == 0)
        return reportMisuse("MSGLVL", "ILLEGAL \"ON: CALL. LEVEL=", highest);
      --settings.hidden[l];
    }
  }
}

HiddenMessages::HiddenMessages(Hidden hidden) : hidden_(hidden) {
  MSGLVL(MessageLevels::Off, hidden);
}
HiddenMessages::~HiddenMessages() { MSGLVL(MessageLevels::On, hidden_); }

WarningsOnce::WarningsOnce() { ++shownWarnings.guards; }
WarningsOnce::~WarningsOnce() {
  if (--shownWarnings.guards == 0) shownWarnings.texts.clear();
}

void MESSAG(int logUnit, int starColumns, int highestLevel) {
  settings = {};
  settings.logUnit = logUnit;
  settings.highestLevel = std::clamp(highestLevel, 0, topLevel);
  if (highestLevel > topLevel)
    reportMisuse("MESSAG", "MSTARU TOO LARGE. MAX VALUE USED:", topLevel);
  settings.starColumns = std::clamp(starColumns, settings.highestLevel, topLevel);
  if (starColumns < settings.highestLevel)
    reportMisuse("MESSAG", "NSTARS AND MSTARU INCOMPATIBLE. USING NSTARS:", settings.starColumns);
  MSGCLR();
}

void MSGDSU(Level level) {
  settings.defaultLevel = std::clamp(static_cast<int>(level), 0, settings.highestLevel);
  if (settings.defaultLevel != static_cast<int>(level))
    reportMisuse("MSGDSU", "ILLEGAL VALUE OF LSTARU. USING:", settings.defaultLevel);
}

void MSGSEV(Level error, Level warning) {
  if (warning >= error)
    return reportMisuse("MSGSEV",
                        "CALL IGNORED: IWAR MUST BE < IERR. IERR:", static_cast<int>(error));
  settings.errorLevel = static_cast<int>(error);
  settings.warningLevel = static_cast<int>(warning);
}

void MSGLOG(std::string_view text) {
  const int unit = settings.logUnit;
  // The standard output has shown the text already.
  if (unit <= 0 || unit == UTUNIT().output || !unitIsOpen(unit)) return;
  if (text.ends_with('\n')) text.remove_suffix(1);
  for (;;) {
    const std::size_t end = text.find('\n');
    writeRecord(unit, ' ' + std::string(text.substr(0, end)));
    if (end == std::string_view::npos) return;
    text.remove_prefix(end + 1);
  }
}

}  // namespace korvelt
