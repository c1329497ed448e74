// Starting Point: where the search for a design point begins, for a variable or for an event.
#include "base/keywords.h"
#include "base/messages.h"
#include "engine/basis/number_texts.h"
#include "engine/objects/points.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "enginedesk/reports/definition_reports.h"
#include "ui/session.h"

namespace korvelt {
namespace {

constexpr std::string_view byDefault = "Default";

// Both kinds of points as an event's: an entry for each coordinate.
struct Target {
  std::string_view action, name, point;  // its part of the action texts, and its items
  std::string_view label;
  Status (*read)(std::string_view, EventStart&);
  Status (*store)(std::string_view, const EventStart&);
};

Status readVariableStart(std::string_view name, EventStart& start) {
  VariableStart values;
  if (PIFLVS(name, values) != Status::Ok) return Status::Failed;
  const int variable = PDFIRE(ModelObject::Variable, name);
  for (std::size_t i = 0; i < values.size(); ++i)
    start.push_back(
        {variable, values.size() == 1 ? InputValue::whole : static_cast<int>(i) + 1, values[i]});
  return Status::Ok;
}

Status storeVariableStart(std::string_view name, const EventStart& start) {
  VariableStart values;
  for (const EventStartEntry& entry : start) values.push_back(entry.value);
  return PIASVS(name, values);
}

constexpr Target targets[] = {
    {"+Eve+", "Event", "Point", "the event", PIFLSP, PIASSP},
    {"+Var+", "Variab", "VPoint", "variable", readVariableStart, storeVariableStart}};

bool readStart(const Target& target, std::string& name, EventStart& start) {
  return XSGTXT(target.name, name) && !CsIsBlank(name) && target.read(name, start) == Status::Ok;
}

std::string labelOf(const EventStartEntry& entry) {
  return PIGEVC(InputValue(PDGENA(entry.variable), entry.coordinate));
}

std::string textOf(const EventStartEntry& entry) {
  return entry.value ? exactLabel(*entry.value) : std::string(byDefault);
}

void showEach(const Target& target, std::string (*text)(const EventStartEntry&)) {
  std::string name;
  EventStart start;
  std::vector<std::string> texts;
  if (readStart(target, name, start))
    for (const EventStartEntry& entry : start) texts.push_back(text(entry));
  showTexts(target.point, texts);
}

Status accept(const Target& target) {
  std::string name;
  EventStart start;
  std::vector<std::string> texts;
  if (!readStart(target, name, start)) return Status::Failed;
  if (!XSGTVC(target.point, texts)) return refuseInput("No start points are selected");
  if (texts.size() != start.size())
    return refuseInput(
        "The number of coordinates in the starting point has been changed. The specified starting",
        "point is not valid.");
  bool isChanged = false;
  for (std::size_t i = 0; i < texts.size(); ++i) {
    if (texts[i] == textOf(start[i])) continue;
    isChanged = true;
    double value = 0;
    start[i].value.reset();
    if (CVTXRL(texts[i], value)) {
      start[i].value = value;
    } else if (CsIsBlank(texts[i]) || CsAbbrev(byDefault, texts[i]) == Match::None) {
      return refuseInput("Cannot understand specification:", texts[i],
                         "of starting point coordinate for",
                         labelOf(start[i]) + ". Starting point has not been changed.");
    }
  }
  if (isChanged && target.store(name, start) != Status::Ok) return Status::Failed;
  say(Level::Information, "Assigned FORM/SORM starting point to", target.label, name);
  return Status::Ok;
}

Answer CBASSP(std::string_view action) {
  return dialogCallback("CBASSP", action, [](DialogCall& call) {
    if (!call.has("Ass+StP+")) return call.unknownAction();
    if (call.has("+Acc")) {
      std::string target;
      if (!call.get("EvVar", "Target", target)) return Status::Failed;
      return accept(targets[target == "Event" ? 0 : 1]);
    }
    const bool isOpened = call.action == "Ass+StP+Upd";
    if (isOpened) {
      const bool hasEvents = PIGENO(ModelObject::Event) > 0;
      validate("EvBut", hasEvents);
      if (!hasEvents) XSPTXT("EvVar", "Variable");
    }
    for (const Target& target : targets)
      if (isOpened || call.has(target.action))
        showEach(target, call.has("+Fil") ? labelOf : textOf);
    return Status::Ok;
  });
}

Answer CBPRSP(std::string_view action) {
  return dialogCallback("CBPRSP", action, [](DialogCall& call) {
    if (!call.has("Pri+StP+")) return call.unknownAction();
    if (!call.has("+Acc")) return leaveEmpty("Name");
    std::string target;
    std::vector<std::string> names;
    if (!call.get("EvVar", "Target", target)) return Status::Failed;
    const bool isEvent = target == "Event";
    if (!readChosen(isEvent ? "Name" : "VName", "starting points", names)) return Status::Failed;
    return (isEvent ? RPSPEV : RPSPVR)(names);
  });
}

}  // namespace

void fileStartingPointDialogs() {
  AIRGCB("CBASSP", CBASSP);
  AIRGCB("CBPRSP", CBPRSP);
}

}  // namespace korvelt
