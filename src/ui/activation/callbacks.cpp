#include "base/call_registry.h"
#include "ui/activation/activation.h"
#include "ui/dialogs/message_output.h"

namespace korvelt {
namespace {

int traceLevel = 0;

void trace(MessageKind kind, std::string_view what, std::string_view name, std::string_view action,
           const std::string& rest) {
  QuMsgEmit(kind, std::string(what) + std::string(name) + "(" + std::string(action) + ")" + rest);
}

void show(MessageKind kind, std::string_view action) {
  QuMsgEmit(kind, "Action text: " + std::string(action) + "\n");
}

}  // namespace

Answer QuCbkCall(std::string_view name, std::string_view action) {
  if (traceLevel > 1) trace(MessageKind::Information, "Calling: ", name, action, "\n");
  const Callback routine = CbAddress(name);
  if (!routine) {
    trace(MessageKind::Warning, "Unknown: ", name, action, ". Not installed.\n");
    return Answer::Done;
  }
  const Answer answer = routine(action);
  if (answer != Answer::Done && traceLevel > 0)
    trace(MessageKind::Error, "Call of: ", name, action,
          " returned status = " + std::to_string(static_cast<int>(answer)) + "\n");
  return answer;
}

void traceCallbacks(int level) { traceLevel = level; }
int callbackTrace() { return traceLevel; }

void QuCbkInstall() {
  CbRegister("CBKMsgErr", [](std::string_view action) {
    show(MessageKind::Warning, action);
    return Answer::Refused;
  });
  CbRegister("CBKMsgOK", [](std::string_view action) {
    show(MessageKind::Information, action);
    return Answer::Done;
  });
  CbRegister("CBKDumErr", [](std::string_view) { return Answer::Refused; });
  CbRegister("CBKDumOK", [](std::string_view) { return Answer::Done; });
}

}  // namespace korvelt
