// Simulation density: from where a variable is sampled instead, or the strata of its samples.
#include "base/messages.h"
#include "engine/objects/assignments.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "ui/session.h"

namespace korvelt {
namespace {

using Strata = AssignedStrata;

// The strata are given by probabilities or by values, with weights or without.
struct StrataItems {
  std::string_view choice, action;  // in the dialog, and of its updates
  Strata::Kind kind;
  Strata::Bounds Strata::*bounds;
  std::string_view weighting, plain, weighted, weights;
  std::string_view what;
};
constexpr StrataItems strataItems[] = {
    {"ProbStrata", "+PSt", Strata::Kind::Probabilities, &Strata::probabilities, "PSpec", "StrPro",
     "StrProW", "PWeight", "probabilities"},
    {"FractStrata", "+FSt", Strata::Kind::Fractiles, &Strata::fractiles, "FSpec", "StrFra",
     "StrFraW", "FWeight", "fractiles"}};

Status show(const DialogCall& call) {
  std::string variable, density;
  if (!XSGTXT("Name", variable)) return Status::Ok;
  const int record = PDFIRE(ModelObject::Variable, variable);
  if (record == noRecord || PIGESD(variable, density) != Status::Ok) return Status::Ok;
  const Strata strata = PISTRA(record);
  const bool isOpened = !call.has("+SVa") && !call.has("+PSt") && !call.has("+FSt");
  if (isOpened) XSPTXT("SimSel", density.empty() ? "None" : "Select");
  if (isOpened || call.has("+SVa")) showText("SimVar", density);
  for (const StrataItems& items : strataItems) {
    const bool isUsed = strata.kind == items.kind;
    if (isOpened && isUsed && density.empty()) XSPTXT("SimSel", items.choice);
    if (!isOpened && !call.has(items.action)) continue;
    const Strata::Bounds& bounds = strata.*items.bounds;
    if (isOpened || call.has(std::string(items.action) + "+Upd"))
      XSPTXT(items.weighting, isUsed && strata.weighted ? "Weighted" : "Unweighted");
    showNumbers(items.plain, bounds.bounds);
    showNumbers(items.weighted, bounds.bounds);
    showNumbers(items.weights, bounds.weights);
  }
  return Status::Ok;
}

// There may be none to take away.
Status dropDensity(const std::string& variable) {
  std::string density;
  if (PIGESD(variable, density) != Status::Ok) return Status::Failed;
  return density.empty() ? Status::Ok : PIASSD(variable, "");
}

Status storeStrata(DialogCall& call, const std::string& variable, const StrataItems& items) {
  std::string weighting;
  if (!call.get(items.weighting, "Strata specification", weighting)) return Status::Failed;
  const int record = PDFIRE(ModelObject::Variable, variable);
  Strata strata = record == noRecord ? Strata() : PISTRA(record);
  strata.kind = items.kind;
  strata.weighted = weighting == "Weighted";
  Strata::Bounds& bounds = strata.*items.bounds;
  bounds = {};
  (void)XSGDVC(strata.weighted ? items.weighted : items.plain, bounds.bounds);
  if (bounds.bounds.size() < 2) return refuseInput("You need at least two", items.what);
  if (strata.weighted) (void)XSGDVC(items.weights, bounds.weights);
  bounds.weights.resize(bounds.bounds.size(), 1);
  return setPISTRA(variable, strata) == Status::Ok ? dropDensity(variable) : Status::Failed;
}

Status accept(DialogCall& call) {
  std::string variable, choice, density;
  if (!call.get("Name", "Variable", variable) || !call.get("SimSel", "Action", choice))
    return Status::Failed;
  for (const StrataItems& items : strataItems)
    if (choice == items.choice) return storeStrata(call, variable, items);
  if (choice == "Select" && !call.get("SimVar", "Simulation density", density))
    return Status::Failed;
  if ((density.empty() ? dropDensity(variable) : PIASSD(variable, density)) != Status::Ok)
    return Status::Failed;
  const int record = PDFIRE(ModelObject::Variable, variable);
  if (record == noRecord) return Status::Failed;
  Strata strata = PISTRA(record);
  if (strata.kind == Strata::Kind::None) return Status::Ok;
  strata.kind = Strata::Kind::None;
  return setPISTRA(variable, strata);
}

Answer CBASSI(std::string_view action) {
  return dialogCallback("CBASSI", action, [](DialogCall& call) {
    if (!call.has("Ass+Sim+Den")) return call.unknownAction();
    return call.has("+Acc") ? accept(call) : show(call);
  });
}

}  // namespace

void fileSamplingDialog() { AIRGCB("CBASSI", CBASSI); }

}  // namespace korvelt
