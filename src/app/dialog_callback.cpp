#include "app/dialog_callback.h"

#include "app/trace.h"
#include "base/messages.h"

namespace korvelt {

void KRVXST(std::string_view routine, std::string_view ident, std::string_view label, int status) {
  if (label.empty()) label = ident;
  if (status == 1) {
    MSGPUT("No");
    MSGTXT(1, label);
    MSGTXT(1, "specified");
  } else if (status < 0 && XSGPSW() != 0) {
    MSGPUT("Error in data transfer of");
    MSGTXT(1, label);
    if (label != ident) MSGTXT(1, "(" + std::string(ident) + ")");
    MSGPUT("XS routine reports status");
    MSGINT(1, status);
    MSGTXT(1, ". Called from");
    MSGTXT(1, routine);
  } else {
    return;
  }
  MSGSTS("", routine, 1, StatusWord::Error);
}

bool DialogCall::isRead(std::string_view ident, std::string_view label, int status) {
  if (status == 0) return true;
  KRVXST(routine_, ident, label, status);
  programmingError_ = status < 0;
  return false;
}

int DialogCall::unknownAction() {
  MSGPUT(routine_);
  MSGTXT(1, "cannot handle action text:");
  MSGTXT(1, action);
  MSGSTS("", routine_, 1, StatusWord::Error);
  programmingError_ = true;
  return 1;
}

int dialogCallback(std::string_view routine, std::string_view action,
                   FunctionRef<int(DialogCall&)> body) {
  constexpr int errorsInBox = 2, noBox = 9;
  KRVTRX(Trace::Call, routine, action);
  DialogCall call(routine, action);
  const int status = body(call);
  MSGUST(call.programmingError_ ? noBox : errorsInBox);
  KRVTRX(Trace::Exit, routine, action, status);
  return status;
}

}  // namespace korvelt
