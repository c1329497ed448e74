#include "app/dialogs/point_display.h"

#include "base/messages.h"
#include "base/refusal.h"
#include "drawing/graph_display.h"

namespace korvelt {

Status displayPoint(DialogCall& call, std::string_view callback, LastDisplay& last,
                    FunctionRef<Status(const Weld& weld, const std::string& result)> draw) {
  if (!call.action.starts_with("Dis+")) {
    if (const Weld weld = weldAt(last.owner); weld.point != noRecord)
      return draw(weld, last.result);
    line("Unable to repeat the display.");
    line("Please use DISPLAY command instead.");
    XSCLRF("Plot");
    return failed(callback);
  }
  Weld weld;
  LastDisplay asked;
  if (!CMNGNX(call, weld)) return Status::Failed;
  if (XSTEST(Inquiry::Ident, "Result") && !call.get("Result", "Type of result", asked.result))
    return Status::Failed;
  asked.owner = weld.record();
  const Status status = draw(weld, asked.result);
  if (status == Status::Ok) last = asked;
  rememberDisplay(callback, call.action, status == Status::Ok);
  return status;
}

bool isDisplay(const DialogCall& call) {
  return call.action.starts_with("Dis+") || call.action.starts_with("Plo") ||
         call.action.starts_with("Ref");
}

}  // namespace korvelt
