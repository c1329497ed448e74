// Display Result of a parameter study: importance factors of chosen steps, or values over all
// steps.
#include "database/setting_groups.h"
#include "engine/results/queries.h"
#include "enginedesk/dialogs/displays.h"
#include "enginedesk/dialogs/study_choice.h"
#include "enginedesk/reports/result_displays.h"

namespace korvelt {
namespace {

// The main results that were shown last are offered again.
constexpr ListSetting<std::string> lastShown{"DEF DisResFOPFMa"};

void offerLastShown() {
  const std::vector<std::string> names = get(lastShown);
  showTexts("Tar", names);
  showText("Tr1", names.empty() ? "" : names.front());
}

Status showImportance() {
  std::vector<int> steps;
  return readSteps(steps) ? RPIMPL(currentResult(), steps) : Status::Failed;
}

Status showColumns(DialogCall& call) {
  ChosenColumns chosen;
  if (!readColumns(call, chosen)) return Status::Failed;
  const bool isSurface = RPNPST(currentResult()) > 1;
  if ((isSurface ? RPPSSF : RPPSLP)(currentResult(), chosen.kind, chosen.coordinate,
                                    chosen.columns) != Status::Ok)
    return Status::Failed;
  if (chosen.kind == StudiedItem::Quantity)
    (void)set(lastShown, chosen.columns.names);  // without room nothing is offered
  return Status::Ok;
}

}  // namespace

Status displayStudy(DialogCall& call) {
  if (call.has("+FOP+")) {
    if (call.has("+Acc")) return showColumns(call);
    const Status status = offerColumns(call);
    if (call.has("+FMa+Upd")) offerLastShown();
    return status;
  }
  if (!call.has("+Res+Imp+Val+")) return call.unknownAction();
  if (call.has("+Acc")) return showImportance();
  offerSteps("LabParI");
  return Status::Ok;
}

}  // namespace korvelt
