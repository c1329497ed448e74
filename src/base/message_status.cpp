#include "base/message_buffer.h"
#include "base/messages.h"

namespace korvelt {
namespace {

RecordedStatus recorded;
bool tracing = false;

void appendOrigin(std::string_view module, std::string_view routine) {
  if (!routine.empty()) {
    MSGTXT(1, "set by");
    MSGTXT(1, routine);
  }
  if (!module.empty()) {
    MSGTXT(1, "in");
    MSGTXT(1, module);
  }
}

}  // namespace

void MSGSTS(std::string_view module, std::string_view routine, int code, StatusWord status) {
  if (tracing) {
    MSGPUT(status == StatusWord::Error     ? "ERROR (status"
           : status == StatusWord::Warning ? "WARNING(status"
                                           : "OK (status");
    MSGINT(1, code);
    MSGTXT(0, ")");
    appendOrigin(module, routine);
  }
  recorded.status = status;
  recorded.code = code;
  recorded.module.assign(module);
  recorded.routine.assign(routine);
}

const RecordedStatus& MSGGST() { return recorded; }
bool MSGERR() { return recorded.status == StatusWord::Error; }
bool MSGCOD() { return recorded.code == 1; }
void MSGRST() { recorded = {}; }

void MSGSOP(bool traceStatus) { tracing = traceStatus; }
bool MSGGOP() { return tracing; }

void MSGTRC(std::string_view module, std::string_view routine, std::string_view text) {
  if (!tracing) return;
  MSGPUT("TRACE:");
  MSGTXT(1, text);
  appendOrigin(module, routine);
}

}  // namespace korvelt
