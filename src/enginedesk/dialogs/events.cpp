// Create Event and Change Event.
#include <algorithm>

#include "base/messages.h"
#include "engine/objects/events.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "ui/session.h"

namespace korvelt {
namespace {

struct EventDialog {
  DialogCall& call;
  bool isNew = true;
  std::string name = {}, description = {};
};

void tell(const EventDialog& dialog, const std::string& what) {
  say(Level::Information, dialog.isNew ? "Created event" : "Changed event", dialog.name,
      dialog.isNew ? "as" : "to", what);
}

Status acceptSingle(EventDialog& dialog) {
  std::string label, relation;
  double threshold = 0;
  if (!dialog.call.get("Var1d", "Variable", label) ||
      !dialog.call.get("InEq", "(In)equality", relation))
    return Status::Failed;
  if (!XSGDBL("Value", threshold)) return refuseInput("Right side not specified");
  InputValue variable;
  if (!PIDCVP(NameFor::Coordinate, label, variable) || variable.isNumber())
    return refuseInput(label, "does not exist");
  const auto write = dialog.isNew ? PICRSE : PICHSE;
  if (write(dialog.name, dialog.description, variable, relation, threshold) != Status::Ok)
    return Status::Failed;
  tell(dialog, label + " " + relation + " " + asText(threshold));
  return Status::Ok;
}

Status acceptCompound(EventDialog& dialog, EventType type,
                      const std::vector<std::string>& subevents, const std::string& what) {
  const auto write = dialog.isNew ? PICRCE : PICHCE;
  if (write(type, dialog.name, dialog.description, subevents) != Status::Ok) return Status::Failed;
  tell(dialog, what);
  return Status::Ok;
}

Status acceptUnion(EventDialog& dialog) {
  std::vector<std::string> events;
  if (!readChosen("EventU", "subevents", events)) return Status::Failed;
  return acceptCompound(dialog, EventType::Union, events, "Union of " + joined(events));
}

Status acceptIntersection(EventDialog& dialog) {
  std::vector<std::string> events;
  if (!readChosen("EventI", "subevents", events)) return Status::Failed;
  return acceptCompound(dialog, EventType::Intersection, events,
                        "Intersection of " + joined(events));
}

Status acceptConditioned(EventDialog& dialog) {
  std::string event, condition;
  if (!dialog.call.get("EventA", "Event", event) ||
      !dialog.call.get("EventB", "Conditioning event", condition))
    return Status::Failed;
  return acceptCompound(dialog, EventType::Conditioned, {event, condition},
                        event + " conditioned on " + condition);
}

struct Page {
  std::string_view option;
  Status (*accept)(EventDialog&);
};
constexpr Page pages[] = {{"Single", acceptSingle},
                          {"Union", acceptUnion},
                          {"Intersection", acceptIntersection},
                          {"Conditioned", acceptConditioned}};

void showEvent(const std::string& name) {
  const std::string type = PIGETY(ModelObject::Event, name);
  XSPTXT("Descr", PIGEDE(ModelObject::Event, name));
  XSPTXT("Type", CSEDIT(type, Edit::Initial));
  validate("Condit", PIGENO(ModelObject::Event) > 1);

  EventComparison comparison;
  comparison.relation = "<";
  std::vector<std::string> subevents;
  const bool isSingle = type == eventType::single && PIGESS(name, comparison) == Status::Ok;
  if (!isSingle && PIGESE(name, subevents) != Status::Ok) subevents.clear();
  showText("Var1d", isSingle ? PIGEVC(comparison.left) : "");
  XSPTXT("InEq", comparison.relation);
  XSPDBL("Value", comparison.right.number);

  const bool isConditioned = type == textOf(EventType::Conditioned) && subevents.size() == 2;
  showText("EventA", isConditioned ? subevents[0] : "");
  showText("EventB", isConditioned ? subevents[1] : "");
  if (isConditioned) subevents.clear();
  showTexts("EventI", subevents);
  showTexts("EventU", subevents);
}

Status show(const EventDialog& dialog) {
  if (dialog.isNew) {
    XSUNDF("EventI");
    XSUNDF("EventU");
  } else if (std::string name; XSGTXT("Name", name)) {
    showEvent(name);
  }
  return Status::Ok;
}

Status accept(EventDialog& dialog) {
  std::string type;
  (void)XSGTXT("Descr", dialog.description);  // may be missing
  if (!dialog.call.get("Name", "Event name", dialog.name) ||
      !dialog.call.get("Type", "Type of event", type))
    return Status::Failed;
  if (!dialog.isNew && isKeptFrom("change", ModelObject::Event, dialog.name)) return Status::Failed;
  const auto page = std::ranges::find(pages, type, &Page::option);
  if (page == std::end(pages)) return dialog.call.unknownAction();
  const Status status = page->accept(dialog);
  if (status == Status::Ok && dialog.isNew) CBRSWD(dialog.name);
  return status;
}

Status eventDialog(EventDialog dialog) {
  return dialog.call.has("+Acc") ? accept(dialog) : show(dialog);
}

Answer CBCREV(std::string_view action) {
  return dialogCallback("CBCREV", action, [](DialogCall& call) {
    return call.has("Cre+Eve+") ? eventDialog({call}) : call.unknownAction();
  });
}

Answer CBCHEV(std::string_view action) {
  return dialogCallback("CBCHEV", action, [](DialogCall& call) {
    return call.has("Cha+Eve+") ? eventDialog({.call = call, .isNew = false})
                                : call.unknownAction();
  });
}

}  // namespace

void fileEventDialogs() {
  AIRGCB("CBCREV", CBCREV);
  AIRGCB("CBCHEV", CBCHEV);
}

}  // namespace korvelt
