// The Display menu, and PLOT of what it has shown.
#include "enginedesk/dialogs/displays.h"

#include "base/messages.h"
#include "database/settings.h"
#include "database/standard_settings.h"
#include "drawing/graph_display.h"
#include "engine/basis/analysis_settings.h"
#include "engine/results/queries.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/reports/result_displays.h"
#include "ui/session.h"

namespace korvelt {
namespace {

constexpr std::string_view allImportance = "Dis+Res+Imp+Acc";

Status displayEvent(DialogCall& call) {
  if (!call.has("+Acc")) return call.unknownAction();
  std::string event, layers;
  if (!XSGTXT("Event", event)) return refuseInput("No events are selected");
  if (!call.get("Layer", "Event Layers", layers)) return Status::Failed;
  const EventLayers chosen = layers == "Single" ? EventLayers::Single : EventLayers::Multiple;
  set(presentationSettings.eventLayers, static_cast<int>(chosen));
  return RPEVPL(event, chosen);
}

Status display(DialogCall& call) {
  if (call.has("Dis+Eve+")) return displayEvent(call);
  if (call.has("Dis+Fun+")) return displayFunction(call);
  if (call.has("Dis+Dis+") || call.has("Dis+Fit+")) return displayDistributions(call);
  if (!call.has("Dis+Res+")) return call.unknownAction();
  if (!currentResult().exists()) return refuseInput("No result data available");
  if (call.has("+Res+Dis+")) return displayDistributions(call);
  if (call.action != allImportance) return displayStudy(call);
  return RPIMPL(currentResult(), {});
}

// ---- The values of the last display's dialog, so that a model that is opened again can plot it

constexpr std::string_view shownItems[] = {
    "Name",     "NameC",    "DisFit",   "Type",   "SplVar",   "Event",    "Layer",
    "Tar",      "Tr1",      "Var",      "Coo",    "Value",    "Value2",   "Values",
    "Values2",  "Coord",    "ArgVec",   "ValVec", "1XArgNam", "1XArgVal", "2XArgNam",
    "2XArgVal", "2YArgNam", "2YArgVal", "2DType", "2Cmin",    "2Cmax",    "2Cstep"};

std::string keyOf(std::string_view form, std::string_view ident) {
  return "CB SHOWN" + std::string(form) + ' ' + std::string(ident);
}
constexpr std::string_view one = "1", several = "N";

// Without room the model can't plot it when it is opened again, that is all.
void keepItems() {
  DADETA("CB SHOWN*");
  DADEDA("CB SHOWN*");
  for (const std::string_view ident : shownItems) {
    std::vector<std::string> texts(1);
    std::vector<double> numbers(1);
    if (XSTEST(Inquiry::Txt, ident) && XSGTXT(ident, texts.front()))
      (void)DAPUTA(keyOf(one, ident), texts);
    else if (XSTEST(Inquiry::Tvc, ident) && XSGTVC(ident, texts))
      (void)DAPUTA(keyOf(several, ident), texts);
    else if (XSTEST(Inquiry::Dbl, ident) && XSGDBL(ident, numbers.front()))
      (void)DAPUDA(keyOf(one, ident), numbers);
    else if (XSTEST(Inquiry::Dvc, ident) && XSGDVC(ident, numbers))
      (void)DAPUDA(keyOf(several, ident), numbers);
  }
}

void restoreItems() {
  XSCLRB();
  for (const std::string_view ident : shownItems) {
    if (const auto texts = DAGETA(keyOf(several, ident)); !texts.empty()) XSPTVC(ident, texts);
    if (const auto text = DAGETA(keyOf(one, ident)); !text.empty()) XSPTXT(ident, text.front());
    if (const auto numbers = DAGEDA(keyOf(several, ident)); !numbers.empty())
      XSPDVC(ident, numbers);
    if (const auto number = DAGEDA(keyOf(one, ident)); !number.empty())
      XSPDBL(ident, number.front());
  }
}

// ---- Callbacks

Answer CBDISP(std::string_view action) {
  return dialogCallback("CBDISP", action, [](DialogCall& call) {
    const Status status = display(call);
    if (call.has("+Acc")) {
      if (status == Status::Ok) keepItems();
      rememberDisplay("CBDISP", call.action, status == Status::Ok);
    }
    return status;
  });
}

// Repeats the last display of CBDISP after the model was closed and opened again.
Answer CBPLOT(std::string_view action) {
  return dialogCallback("CBPLOT", action, [](DialogCall&) {
    restoreItems();
    const std::string displayed = get(displaySettings.action);
    DialogCall again("CBDISP", displayed);
    return display(again);
  });
}

}  // namespace

void fileDisplayDialogs() {
  AIRGCB("CBDISP", CBDISP);
  AIRGCB("CBPLOT", CBPLOT);
}

}  // namespace korvelt
