// Display Distribution: of variables, of the current result, and of fits with their data.
#include <array>

#include "base/keywords.h"
#include "base/messages.h"
#include "database/setting_groups.h"
#include "engine/driver/run.h"
#include "engine/results/queries.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/displays.h"
#include "enginedesk/dialogs/study_choice.h"
#include "enginedesk/reports/result_displays.h"
#include "ui/session.h"

namespace korvelt {
namespace {

constexpr std::array<std::string_view, 3> forms{"Density", "Distribution",
                                                "Complementary Distribution"};
constexpr std::array fits{shownDistribution::empirical, shownDistribution::normalFit,
                          shownDistribution::hermiteFit};

bool isOfResult(const DialogCall& call) { return call.has("+Res+"); }
bool isOfStep(const DialogCall& call) { return call.has("+Val+"); }

// What was shown last is offered again.
ListSetting<std::string> lastShown(const DialogCall& call) {
  return {isOfResult(call) ? "DEF DisResDisNam" : "DEF DisDisNam"};
}

// Without the fits to an earlier result.
std::vector<std::string> offeredNames(const DialogCall& call) {
  std::vector<std::string> names = get(lastShown(call));
  if (isOfResult(call) && !hasFittedVariables(currentResult()))
    std::erase_if(names, [](const std::string& name) {
      return CsEqualNc(name, normalFitVariable) || CsEqualNc(name, hermiteFitVariable);
    });
  return names;
}

// An analysed object with several coordinates is shown by its coordinate, and not with variables.
Status prepare(DialogCall& call) {
  const bool hasCoordinates =
      isOfResult(call) && !resultCoordinates(isOfStep(call) ? 1 : 0).empty();
  validate("Name", !hasCoordinates);
  validate("NameC", hasCoordinates);
  validate("DisFit", hasCoordinates);
  validate("OptHist", isOfResult(call));
  if (!hasCoordinates) showTexts("Name", offeredNames(call));
  if (isOfStep(call)) {
    validate("Value2", RPNPST(currentResult()) > 1);
    int number = 0;
    for (const std::string& name : RPPSNM(currentResult()))
      XSPTXT("LabPar" + std::to_string(++number), name);
  }
  return Status::Ok;
}

Status offer(DialogCall& call) {
  if (call.has("+NaC+"))
    showTexts("NameC", resultCoordinates(isOfStep(call) ? 1 : 0));
  else if (call.has("+DFt+"))
    showTexts("DisFit", {fits.begin(), fits.end()});
  else
    showTexts("Name", offeredNames(call));
  return Status::Ok;
}

// 0 without a parameter study.
bool readStep(DialogCall& call, int& step) {
  if (!isOfStep(call)) return true;
  double first = 0, second = 0;
  if (!call.get("Value", "Parameter value", first) ||
      (RPNPST(currentResult()) > 1 && !call.get("Value2", "Second parameter value", second)))
    return false;
  step = RPPSIX(currentResult(), first, second);
  if (step > 0) return true;
  (void)refuseInput("The result has no step with these parameter values");
  return false;
}

Status show(DialogCall& call) {
  int step = 0;
  std::string type;
  if (!readStep(call, step)) return Status::Failed;
  const bool hasCoordinates = isOfResult(call) && !resultCoordinates(step).empty();
  std::vector<std::string> names;
  std::string coordinate;
  if (hasCoordinates && !call.get("NameC", "Coordinate", coordinate)) return Status::Failed;
  if (!(hasCoordinates ? readChosen("DisFit", "distribution fits", names)
                       : readChosen("Name", "variables", names)) ||
      !call.get("Type", "Type", type))
    return Status::Failed;
  const int place = CsArrAbbrev(forms, type);
  if (place < 0) return refuseInput("A distribution cannot be shown as", type);
  const auto form = static_cast<DistributionForm>(place + 1);
  if ((hasCoordinates ? RPPLRD(form, names, coordinate, currentResult(step))
                      : RPPLDF(form, names, currentResult(step))) != Status::Ok)
    return Status::Failed;
  if (!hasCoordinates) (void)set(lastShown(call), names);  // without room nothing is offered
  return Status::Ok;
}

Status showFit(DialogCall& call) {
  std::string variable;
  if (!call.get("SplVar", "Variable Name", variable)) return Status::Failed;
  const bool isFitted = PIISDF(PDFIRE(ModelObject::Variable, variable));
  return (isFitted ? RPPLFT : RPPLSP)(variable);
}

Answer CBPLDI(std::string_view action) {
  return dialogCallback("CBPLDI", action,
                        [](DialogCall& call) { return displayDistributions(call); });
}

}  // namespace

Status displayDistributions(DialogCall& call) {
  const bool isFit = call.has("Dis+Fit+");
  if (!isFit && !call.has("Dis+Dis+") && !call.has("Dis+Res+Dis+")) return call.unknownAction();
  if (call.has("+Acc")) return isFit ? showFit(call) : show(call);
  if (isFit) return Status::Ok;
  return call.has("+Fil") ? offer(call) : prepare(call);
}

void fileDistributionDisplays() { AIRGCB("CBPLDI", CBPLDI); }

}  // namespace korvelt
