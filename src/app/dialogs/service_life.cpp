#include "app/parameters/service_life.h"

#include "app/dialogs/common.h"
#include "app/tables/inspections.h"
#include "base/messages.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {

Answer CMNDFX(std::string_view action) {
  return dialogCallback("CMNDFX", action, [](DialogCall& call) {
    if (!call.has("+CMN+Lif+")) return call.unknownAction();
    if (call.has("+Upd")) {
      ServiceLife life;
      if (CMNLIF(life) != Status::Ok) return Status::Failed;
      XSPREA("StrT", static_cast<float>(life.start));
      XSPREA("EndT", static_cast<float>(life.end));
      return Status::Ok;
    }
    float start = 0, end = 0;
    if (!call.get("StrT", "Start of service life", start) ||
        !call.get("EndT", "End of service life", end))
      return Status::Failed;
    const ServiceLife life{GRR2DP(start), GRR2DP(end)};
    if (setCMNLIF(life) == Status::Ok && checkInspections(life) == Status::Ok) return Status::Ok;
    line("Cannot change the service life");
    return Status::Failed;
  });
}

}  // namespace korvelt
