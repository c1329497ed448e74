#include "base/hooks.h"

#include <cstdio>

#include "base/messages.h"
#include "platform/interrupt.h"

namespace korvelt {
namespace {

void writeTo(std::FILE* stream, std::string_view text) {
  std::fwrite(text.data(), 1, text.size(), stream);
  std::fflush(stream);
}

void writeMessage(MessageKind kind, bool, std::string_view text) {
  writeTo(kind == MessageKind::error ? stderr : stdout, text);
  MSGLOG(text);
}

void writePrintLine(std::string_view line) { writeTo(stdout, std::string(line) + '\n'); }

}  // namespace

Hooks& hooks() {
  static Hooks all = {.showMessage = writeMessage,
                      .showPrintLine = writePrintLine,
                      .interrupted = interruptPending,
                      .emergencyEnd = [] {},
                      .displays = {{{72, "X-WINDOW"}, {1, "DUMMY"}}, 72},
                      .hardcopies = {{}, 0}};
  return all;
}

}  // namespace korvelt
