// Prints of a result with a parameter study: chosen steps one by one, or values over all steps.
#include <algorithm>

#include "base/messages.h"
#include "engine/dialogs/callbacks.h"
#include "engine/dialogs/dialog_parts.h"
#include "engine/dialogs/result_prints.h"
#include "engine/results/queries.h"
#include "ui/session.h"

namespace korvelt {
namespace {

bool hasTwoStudies() { return RPNPST() > 1; }

// ---- Chosen steps

struct StepPrint {
  std::string_view action;
  ReportPart part;
  std::string_view label;  // the items that name the parameters end with 1 and 2
};
constexpr StepPrint stepPrints[] = {{"+Sum+", ReportPart::Summary, "LabParSum"},
                                    {"+All+", ReportPart::All, "LabParAll"},
                                    {"+Imp+", ReportPart::Importance, "LabParPI"},
                                    {"+Sen+", ReportPart::Sensitivity, "LabParSen"}};

void showParameters(const StepPrint& print) {
  XSUNDF("Values");
  validate("Values2", hasTwoStudies());
  int number = 0;
  for (const std::string& name : RPPSNM())
    XSPTXT(std::string(print.label) + std::to_string(++number), name);
}

// Of two studies each chosen value of the one is combined with each of the other.
bool chosenSteps(std::vector<int>& steps) {
  std::vector<double> first, second{0};
  if (XSGDVC("Values", first) != 0 || (hasTwoStudies() && XSGDVC("Values2", second) != 0)) {
    line("No parameter values are selected");
    refuseInput();
    return false;
  }
  for (const double b : second)
    for (const double a : first)
      if (const int step = RPPSIX(a, b); step > 0) steps.push_back(step);
  return true;
}

int printSteps(const StepPrint& print) {
  std::vector<int> steps;
  if (!chosenSteps(steps)) return 1;
  for (const int step : steps)
    if (printResult(print.part, step, step != steps.front()) != 0) return 1;
  return 0;
}

// ---- Values over all steps

// The objects of most results have one coordinate, and there is nothing to choose.
std::vector<std::string> coordinates() {
  const int count = RPNCOO(1);
  const auto names = count > 1 ? RPOBNM(count) : std::nullopt;
  return names ? names->coordinates : std::vector<std::string>();
}

void offerQuantities() {
  std::vector<std::string> names;
  for (const ResultQuantity& quantity : PIRSNM()) names.push_back(quantity.name);
  showTexts("Tar", names);
}

int printQuantities(DialogCall& call) {
  std::vector<std::string> names;
  if (!readChosen("Tar", "main results", names)) return 1;
  std::vector<ResultQuantity> wanted = PIRSNM();
  std::erase_if(wanted, [&](const ResultQuantity& each) {
    return std::ranges::count(names, each.name) == 0;
  });
  std::string coordinate;
  const std::vector<std::string> all = coordinates();
  if (!all.empty()) {
    if (!call.get("Coo", "Coordinate", coordinate)) return 1;
    const auto place = std::ranges::find(all, coordinate) - all.begin();
    for (ResultQuantity& quantity : wanted) quantity.position = static_cast<int>(place) + 1;
  }
  StudyColumns columns{{}, PIRSVL(wanted)};
  for (const ResultQuantity& quantity : wanted) columns.names.push_back(quantity.name);
  return RPPSPR(StudiedItem::Quantity, coordinate, columns) == 0 ? 0 : 1;
}

int offerImportantVariables() {
  const std::vector<std::string> names = commonPart().values(item::importanceLabels);
  showTexts("Var", names);
  return 0;
}

int printImportance() {
  std::vector<std::string> names;
  if (!readChosen("Var", "parameters", names)) return 1;
  return RPPSPR(StudiedItem::Importance, "", RPPSIF(names)) == 0 ? 0 : 1;
}

int overAllSteps(DialogCall& call) {
  if (call.has("+Acc")) return call.has("+FIm+") ? printImportance() : printQuantities(call);
  if (call.has("+Coo+")) return showTexts("Coo", coordinates()), 0;
  if (call.has("+Tar+")) return offerQuantities(), 0;
  if (call.has("+Var+")) return offerImportantVariables();
  XSUNDF("Tar");
  validate("Coo", !coordinates().empty());
  return 0;
}

int CBREPS(std::string_view action) {
  return dialogCallback("CBREPS", action, [](DialogCall& call) {
    if (!call.has("Pri+Res+")) return call.unknownAction();
    if (currentResult().empty()) {
      line("No parameter study data available");
      return refuseInput();
    }
    if (call.has("+FOP+")) return overAllSteps(call);
    const auto print = std::ranges::find_if(
        stepPrints, [&](const StepPrint& each) { return call.has(each.action); });
    if (print == std::end(stepPrints)) return call.unknownAction();
    return call.has("+Acc") ? printSteps(*print) : (showParameters(*print), 0);
  });
}

}  // namespace

void fileStudyPrints() { AIRGCB("CBREPS", CBREPS); }

}  // namespace korvelt
