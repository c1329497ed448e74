// The Run menu: what is to be analysed.
#include "base/messages.h"
#include "engine/basis/number_texts.h"
#include "engine/driver/failed_run.h"
#include "engine/driver/run.h"
#include "engine/objects/life.h"
#include "engine/objects/name_lists.h"
#include "engine/objects/points.h"
#include "engine/objects/values.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "enginedesk/reports/settings_report.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// The items that specify an event: a named one, or a variable that is compared with a number.
struct EventItems {
  std::string_view type, event, variable, relation, threshold;
};
constexpr EventItems analysed{"Type1", "EveNam1", "Var1d1", "InEq1", "Value1"};
constexpr EventItems conditioned{"Type2", "EveNam2", "Var1d2", "InEq2", "Value2"};
constexpr EventItems condition{"Type3", "EveNam3", "Var1d3", "InEq3", "Value3"};
constexpr EventItems conditionOfVariable{"Type3", "EveNam3", "Var1d3d", "InEq3", "Value3"};

bool readName(std::string_view ident, std::string_view what, std::string& name) {
  if (XSGTXT(ident, name)) return true;
  (void)refuseInput("No", what, "has been selected");
  return false;
}

bool CBGEEV(DialogCall& call, const EventItems& items, AnalysedObject& object) {
  std::string type;
  if (!call.get(items.type, "Type of event", type)) return false;
  if (type == "Named Event") {
    object.kind = ModelObject::Event;
    return readName(items.event, "event", object.name);
  }
  object.kind = ModelObject::Variable;
  double threshold = 0;
  if (!readName(items.variable, "variable", object.name) ||
      !call.get(items.relation, "(In)equality", object.relation) ||
      !call.get(items.threshold, "Threshold", threshold))
    return false;
  object.limit = exactText(threshold);
  return true;
}

bool isConditioned(std::string_view item) {
  std::string type;
  return XSGTXT(item, type) && type == "Conditioned";
}

bool readProbability(DialogCall& call, AnalysisRequest& request) {
  request.options = DROPTS(RunType::Probability);
  if (!isConditioned("Type1")) return CBGEEV(call, analysed, request.object);
  return CBGEEV(call, conditioned, request.object) &&
         CBGEEV(call, condition, request.condition.emplace());
}

bool readDistribution(DialogCall& call, AnalysisRequest& request) {
  request.options = DROPTS(RunType::Distribution);
  request.object.kind = ModelObject::Variable;
  if (!isConditioned("Type1")) return readName("Var1d1d", "variable", request.object.name);
  return readName("Var1d2d", "variable", request.object.name) &&
         CBGEEV(call, conditionOfVariable, request.condition.emplace());
}

// How often an event of a continuous process occurs, or how likely it does at all.
bool readPassage(DialogCall& call, AnalysisRequest& request) {
  std::string wanted;
  if (!call.get("CPCalc", "Result", wanted)) return false;
  request.options = DROPTS(wanted == "First Passage Probability" ? RunType::ProcessProbability
                                                                 : RunType::CrossingRate);
  return CBGEEV(call, analysed, request.object);
}

// A variable along a discrete process.
bool readProcess(DialogCall& call, AnalysisRequest& request) {
  std::string wanted;
  if (!call.get("DPCalc", "Result", wanted)) return false;
  request.options = DROPTS(RunType::ProcessDistribution);
  request.object.kind = ModelObject::Variable;
  return readName("Var1d1", "variable", request.object.name);
}

// ---- Deterministic analyses: the point stays with the variable or event

// The kinds of points are "Mean Value", "Median Value" and, with values of the engineer's own,
// "Mean Based" and "Median Based".
void showVariablePoint(const std::string& variable) {
  VariablePoint point;
  if (PIDTVT(variable, point) != Status::Ok) return;
  const bool isOwn = point.kind.ends_with("Based");
  XSPTXT("VValue", isOwn && !point.entries.empty()  ? "Modified"
                   : point.kind.starts_with("Mean") ? "Mean Value"
                                                    : "Median Value");
  XSPTXT("VBasis", point.kind.starts_with("Mean") ? "Mean Based" : "Median Based");
  std::vector<std::string> names, values;
  for (const VariablePoint::Entry& entry : point.entries) {
    names.push_back(PDGENA(entry.variable));
    values.push_back(textOf(entry));
  }
  showTexts("Var1d", names);
  showTexts("VarVal", values);
}

bool storeVariablePoint(DialogCall& call, const std::string& variable) {
  VariablePoint point;
  if (!call.get("VValue", "Value", point.kind)) return false;
  if (point.kind == "Modified") {
    std::vector<std::string> names, values;
    if (!call.get("VBasis", "Basis", point.kind)) return false;
    (void)XSGTVC("Var1d", names);
    (void)XSGTVC("VarVal", values);
    values.resize(names.size());
    for (std::size_t i = 0; i < names.size(); ++i)
      if (readEntry(names[i], values[i], point.entries.emplace_back()) != Status::Ok) return false;
  }
  return setPIDTVT(variable, point) == Status::Ok;
}

bool storeEventPoint(DialogCall& call, const std::string& event) {
  std::string point;
  if (!call.get("EValue", "Point", point)) return false;
  return setPointOfEvent(event, point) == Status::Ok;
}

// The variable that is evaluated: all of it, also where one of its coordinates was chosen.
bool findVariable(const std::string& label, std::string& variable) {
  InputValue value;
  if (!PIDCVP(NameFor::Coordinate, label, value) || value.isNumber()) return false;
  variable = value.variable;
  return true;
}

void showPoints() {
  std::string label, variable, event;
  if (XSGTXT("Var1", label) && findVariable(label, variable)) showVariablePoint(variable);
  if (XSGTXT("Eve", event)) XSPTXT("EValue", pointOfEvent(event));
}

bool readDeterministic(DialogCall& call, AnalysisRequest& request) {
  request.options = DROPTS(RunType::Deterministic);
  std::string what;
  if (!call.get("Analyse", "Object to analyse", what)) return false;
  AnalysedObject& object = request.object;
  if (what == "Event") {
    object.kind = ModelObject::Event;
    return readName("Eve", "event", object.name) && storeEventPoint(call, object.name);
  }
  object.kind = ModelObject::Variable;
  std::string label;
  if (!readName("Var1", "variable", label)) return false;
  if (!findVariable(label, object.name)) {
    (void)refuseInput(label, "is not a one-dimensional variable");
    return false;
  }
  return storeVariablePoint(call, object.name);
}

// ----

Status restart() {
  std::vector<SettingRow> settings = storedSettings(currentResult());
  if (continueAnalysis() != Status::Ok) return Status::Failed;
  return settings.empty() ? Status::Ok : keepSettings(currentResult(), std::move(settings));
}

// Has all that the run depends on follow the data that it was made of.
bool bringUpToDate(const AnalysisRequest& request) {
  const auto update = [](const AnalysedObject& each) {
    InputValue coordinate;
    const bool isVariable = each.kind == ModelObject::Variable &&
                            PIDCVP(NameFor::Coordinate, each.name, coordinate) &&
                            !coordinate.isNumber();
    const int object = PDFIRE(each.kind, isVariable ? coordinate.variable : each.name);
    return object == noRecord || objectHooks().beforeAnalysis(object) == Status::Ok;
  };
  return update(request.object) && (!request.condition || update(*request.condition));
}

Status run(DialogCall& call) {
  const FailedRunStands guard;
  if (call.has("+Res+")) return restart();
  AnalysisRequest request;
  request.checkOnly = call.has("+Inp");
  const bool isRead = call.has("+Pro+")   ? readProbability(call, request)
                      : call.has("+Dis+") ? readDistribution(call, request)
                      : call.has("+CPr+") ? readPassage(call, request)
                      : call.has("+DPr+") ? readProcess(call, request)
                                          : readDeterministic(call, request);
  if (!isRead || !bringUpToDate(request) || PIRUN(request) != Status::Ok) return Status::Failed;
  const bool keepsSettings =
      !request.checkOnly && request.options.type != AnalysisType::Deterministic;
  return keepsSettings ? RPCALS(currentResult()) : Status::Ok;
}

Answer CBCALC(std::string_view action) {
  return dialogCallback("CBCALC", action, [](DialogCall& call) {
    if (!call.has("Run+")) return call.unknownAction();
    if (call.has("+Acc")) return run(call);
    if (call.has("+CPr+Ev1+Fil")) return fillIn("EveNam1", PIFLNA("EVENT-NOCOEQ"));
    if (call.has("+CPr+Upd")) validate("Event1", PIGENO(ModelObject::Event) > 0);
    if (call.has("+Det+") && call.has("+Upd")) showPoints();
    return Status::Ok;
  });
}

}  // namespace

void fileRunDialogs() { AIRGCB("CBCALC", CBCALC); }

}  // namespace korvelt
