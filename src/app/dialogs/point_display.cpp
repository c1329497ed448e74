#include "app/dialogs/point_display.h"

#include "base/messages.h"
#include "drawing/graph_display.h"

namespace korvelt {

int displayPoint(DialogCall& call, std::string_view callback, LastDisplay& last,
                 FunctionRef<int(int owner, const std::string& result)> draw) {
  if (!call.action.starts_with("Dis+")) {
    if (ownerKind(last.owner) != OwnerKind::None) return draw(last.owner, last.result);
    line("Unable to repeat the display.");
    line("Please use DISPLAY command instead.");
    XSCLRF("Plot");
    return failed(callback);
  }
  ChosenOwner owner;
  LastDisplay asked;
  if (!CMNGNX(call, owner)) return 1;
  if (XSTEST(Inquiry::Ident, "Result") && !call.get("Result", "Type of result", asked.result))
    return 1;
  asked.owner = owner.record;
  const int status = draw(asked.owner, asked.result);
  if (status == 0) last = asked;
  rememberDisplay(callback, call.action, status == 0);
  return status;
}

bool isDisplay(const DialogCall& call) {
  return call.action.starts_with("Dis+") || call.action.starts_with("Plo") ||
         call.action.starts_with("Ref");
}

}  // namespace korvelt
