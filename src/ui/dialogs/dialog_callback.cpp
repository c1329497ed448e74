#include "ui/dialogs/dialog_callback.h"

#include "base/refusal.h"
#include "base/trace.h"
#include "database/model_changes.h"

namespace korvelt {

void KRVXST(std::string_view routine, std::string_view ident, std::string_view label,
            ValueRead read) {
  if (label.empty()) label = ident;
  if (read.isMissing()) {
    line("No", label, "specified");
  } else if (read.isError() && XSGPSW() != 0) {
    line("Error in data transfer of", label, label == ident ? "" : "(" + std::string(ident) + ")");
    line("XS routine reports status", static_cast<int>(read.reason), ". Called from", routine);
  } else {
    return;
  }
  (void)failed(routine);
}

bool DialogCall::isRead(std::string_view ident, std::string_view label, ValueRead read) {
  if (read) return true;
  KRVXST(routine_, ident, label, read);
  programmingError_ = read.isError();
  return false;
}

Status DialogCall::unknownAction() {
  line(routine_, "cannot handle action text:", action);
  programmingError_ = true;
  return failed(routine_);
}

Status fillIn(std::string_view ident, std::string_view text) {
  showText(ident, text);
  return Status::Ok;
}

Status fillIn(std::string_view ident, const std::vector<std::string>& texts) {
  showTexts(ident, texts);
  return Status::Ok;
}

Status leaveEmpty(std::string_view ident) {
  XSUNDF(ident);
  return Status::Ok;
}

Status partlyDone() {
  keepChanges();
  return Status::Failed;
}

Answer dialogCallback(std::string_view routine, std::string_view action,
                      FunctionRef<Status(DialogCall&)> body) {
  const bool traced = KRVTRQ(routine);
  const std::string shown = traced ? std::string(routine) + "('" + std::string(action) + "')" : "";
  if (traced) writeTrace("CALL " + shown);
  DialogCall call(routine, action);
  const Answer answer = body(call) == Status::Ok ? Answer::Done : Answer::Refused;
  MSGUST(call.programmingError_ ? BoxFor::Nothing : BoxFor::Errors);
  if (traced) {
    const std::string end = answer == Answer::Done ? "" : " with ISTAT 1";
    writeTrace(std::vector<std::string>{"EXIT " + shown + end, ""});
  }
  return answer;
}

}  // namespace korvelt
