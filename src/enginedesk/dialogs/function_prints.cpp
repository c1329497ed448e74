// Print Function: what functions are, and what they give at one point.
#include "base/messages.h"
#include "engine/functions/function_queries.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "enginedesk/reports/definition_reports.h"
#include "ui/session.h"

namespace korvelt {
namespace {

struct ChosenReport {
  std::string_view action, what;
  Status (*print)(const std::vector<std::string>&);
};
constexpr ChosenReport reports[] = {{"+Des+", "functions", RPFDES},
                                    {"+Lib+", "libraries", RPFLIB},
                                    {"+For+", "functions", RPFFOR},
                                    {"+RSu+", "functions", RPFRSU}};

// ---- At a point, which is remembered for each function

std::string keyOf(const DialogCall& call, const std::string& function) {
  return "DEF " + padded(function, 12) + (call.has("+Val+") ? "Value" : "Grad");
}

bool readFunction(std::string& name, FunctionFacts& facts) {
  return XSGTXT("Name", name) && !CsIsBlank(name) && PIGEFN(name, facts) == Status::Ok;
}

void show(const DialogCall& call) {
  std::string name;
  FunctionFacts facts;
  FunctionShape shape;
  const bool isKnown =
      readFunction(name, facts) && describeFunction(facts.record, shape) == Status::Ok;
  const bool isFree = isKnown && facts.arguments == 0;
  validate("Anal", shape.derivatives > 0);
  validate("Check", shape.derivatives > 0);
  validate("ValVec", isFree);
  validate("ArgVec", isKnown && !isFree);
  validate("Dim", isKnown && facts.coordinates == 0);
  if (!isKnown) return;
  const std::string key = keyOf(call, name);
  std::vector<double> point = get(ListSetting<double>{key});
  if (!isFree && static_cast<int>(point.size()) != facts.arguments) point.clear();
  showNumbers(isFree ? "ValVec" : "ArgVec", point);
  if (facts.coordinates != 0) return;
  const std::vector<int> dimension = get(ListSetting<int>{key});
  if (dimension.empty())
    XSUNDF("Dim");
  else
    XSPINT("Dim", dimension.front());
}

void offerArguments() {
  std::string name;
  FunctionFacts facts;
  std::vector<std::string> names;
  if (readFunction(name, facts) && facts.arguments > 0 &&
      PIFLAR(name, facts.arguments, names) != Status::Ok)
    names.clear();
  showTexts("ArgVec", names);
}

Status printPoint(DialogCall& call) {
  std::string name, calculation;
  FunctionFacts facts;
  if (!readFunction(name, facts)) return refuseInput("No function has been selected");
  int dimension = facts.coordinates;
  if (dimension == 0 && !call.get("Dim", "Dimension", dimension)) return Status::Failed;
  std::vector<double> point;
  if (!XSGDVC(facts.arguments > 0 ? "ArgVec" : "ValVec", point))
    return refuseInput("No values are specified");
  Status status = Status::Ok;
  if (call.has("+Val+")) {
    status = RPFVAL(name, dimension, point);
  } else {
    if (!call.get("Calc", "Gradient calculation", calculation)) return Status::Failed;
    status = RPFGRD(calculation == "Analytical" ? DerivativesBy::Formulas
                    : calculation == "Check"    ? DerivativesBy::Both
                                                : DerivativesBy::Differences,
                    name, dimension, point);
  }
  const std::string key = keyOf(call, name);
  const bool isKept = set(ListSetting<double>{key}, point) == Status::Ok &&
                      set(ListSetting<int>{key}, std::vector{dimension}) == Status::Ok;
  return isKept ? status : Status::Failed;
}

Answer CBPRFU(std::string_view action) {
  return dialogCallback("CBPRFU", action, [](DialogCall& call) {
    if (!call.has("Pri+Fun+")) return call.unknownAction();
    for (const ChosenReport& report : reports) {
      if (!call.has(report.action)) continue;
      std::vector<std::string> names;
      if (!call.has("+Acc")) return leaveEmpty("Name");
      return readChosen("Name", report.what, names) ? report.print(names) : Status::Failed;
    }
    if (call.has("+Acc")) return printPoint(call);
    if (call.has("+Fil"))
      offerArguments();
    else
      show(call);
    return Status::Ok;
  });
}

}  // namespace

void fileFunctionPrints() { AIRGCB("CBPRFU", CBPRFU); }

}  // namespace korvelt
