// The Assign menu: what variables and events have beyond their definitions. Each dialog shows what
// the chosen object has, and stores it anew.
#include <algorithm>
#include <array>

#include "base/keywords.h"
#include "base/messages.h"
#include "engine/objects/assignments.h"
#include "engine/objects/correlations.h"
#include "engine/objects/events.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// The object at hand in a dialog that has just been opened may be missing.
bool isChosen(std::string_view ident, std::string& name) {
  return XSGTXT(ident, name) && !CsIsBlank(name);
}

// ---- Extreme values

Status showExtreme() {
  std::string variable;
  int extreme = 0;
  if (!isChosen("VarName", variable) || PIEXTV(variable, extreme) != Status::Ok) return Status::Ok;
  XSPTXT("MaxMin", extreme > 0 ? "Max of n" : extreme < 0 ? "Min of n" : "None");
  XSUNDF("MaxVal");
  XSUNDF("MinVal");
  if (extreme != 0) XSPINT(extreme > 0 ? "MaxVal" : "MinVal", std::abs(extreme));
  return Status::Ok;
}

Status acceptExtreme(DialogCall& call) {
  std::string variable, type;
  int number = 0;
  if (!call.get("VarName", "Variable", variable) || !call.get("MaxMin", "Extreme type", type))
    return Status::Failed;
  const bool isLargest = type.starts_with("Max");
  if (type != "None" && !call.get(isLargest ? "MaxVal" : "MinVal", "Number of values", number))
    return Status::Failed;
  if (PIASEX(variable, isLargest ? number : -number) != Status::Ok) return Status::Failed;
  if (number == 0)
    line("Deleted extreme type assignment for", variable + ".");
  else
    line("Assigned extreme type:", isLargest ? "Max of" : "Min of", number,
         "independent occurrences to", variable + ".");
  MSGUSE(Level::Information);
  return Status::Ok;
}

Answer CBASEX(std::string_view action) {
  return dialogCallback("CBASEX", action, [](DialogCall& call) {
    if (!call.has("Ass+Exv+")) return call.unknownAction();
    return call.has("+Acc") ? acceptExtreme(call) : showExtreme();
  });
}

// ---- Bounds of searches

void showBound(std::string_view onOff, std::string_view ident, const std::optional<double>& bound) {
  XSPTXT(onOff, bound ? "On" : "Off");
  if (bound)
    XSPDBL(ident, *bound);
  else
    XSUNDF(ident);
}

Status showBounds() {
  std::string variable;
  if (!isChosen("VarName", variable)) return Status::Ok;
  const int record = PDFIRE(ModelObject::Variable, variable);
  if (record == noRecord) return Status::Ok;
  const SearchBounds bounds = PIGEOB(record);
  XSPTXT("Type", bounds.normal ? "U-Space" : "Model Space");
  showBound("LowOn", "Lower", bounds.lower);
  showBound("UppOn", "Upper", bounds.upper);
  return Status::Ok;
}

bool readBound(DialogCall& call, std::string_view onOff, std::string_view ident,
               std::string_view label, std::optional<double>& bound) {
  std::string state;
  if (!call.get(onOff, label, state)) return false;
  return state != "On" || call.get(ident, label, bound.emplace());
}

Status acceptBounds(DialogCall& call) {
  std::string variable, space;
  SearchBounds bounds;
  if (!call.get("VarName", "Variable", variable) || !call.get("Type", "Type of value", space) ||
      !readBound(call, "LowOn", "Lower", "Lower bound", bounds.lower) ||
      !readBound(call, "UppOn", "Upper", "Upper bound", bounds.upper))
    return Status::Failed;
  if (bounds.lower && bounds.upper && *bounds.lower > *bounds.upper)
    return refuseInput("The lower bound must not be above the upper one");
  bounds.normal = space != "Model Space";
  // Ends of a variable that are accepted as they are don't become bounds that a person has chosen.
  if (const int record = PDFIRE(ModelObject::Variable, variable); record != noRecord) {
    SearchBounds ends = bounds;
    ends.areEnds = true;
    if (PIGEOB(record) == ends) bounds = ends;
  }
  if (PIASOB(variable, bounds) != Status::Ok) return Status::Failed;
  const auto shown = [](const std::optional<double>& bound) {
    return bound ? asText(*bound) + "." : std::string("None.");
  };
  if (!bounds.lower && !bounds.upper)
    line("No optimisation bounds assigned to variable", variable + ".");
  else
    line(bounds.normal ? "Assigned u-space" : "Assigned", "optimisation bounds to", variable + ":",
         "Lower:", shown(bounds.lower), "Upper:", shown(bounds.upper));
  MSGUSE(Level::Information);
  return Status::Ok;
}

Answer CBASOB(std::string_view action) {
  return dialogCallback("CBASOB", action, [](DialogCall& call) {
    if (!call.has("Ass+SIn+")) return call.unknownAction();
    return call.has("+Acc") ? acceptBounds(call) : showBounds();
  });
}

// ---- Sublevel integration

Answer CBASSL(std::string_view action) {
  return dialogCallback("CBASSL", action, [](DialogCall& call) {
    if (!call.has("Ass+SLI+")) return call.unknownAction();
    std::string variable, state;
    bool on = false;
    if (!call.get("Name", "Variable", variable)) return Status::Failed;
    if (!call.has("+Acc")) {
      if (PIGEIL(variable, on) != Status::Ok) return Status::Failed;
      XSPTXT("SLIOnO", on ? "On" : "Off");
      return Status::Ok;
    }
    if (!call.get("SLIOnO", "Sublevel integration", state)) return Status::Failed;
    if (PIASIL(variable, state == "On") != Status::Ok) return Status::Failed;
    say(Level::Information, "Sublevel integration turned", state, "for variable", variable + ".");
    return Status::Ok;
  });
}

// ---- Measured values

Status showMeasured() {
  std::string event;
  InputValue measured;
  if (!isChosen("EveName", event) || PIGEMV(event, measured) != Status::Ok) measured = {};
  XSPTXT("MsvSel", measured.isNumber() ? "None" : "Select");
  if (!measured.isNumber()) XSPTXT("Mesvar", PIGEVC(measured));
  return Status::Ok;
}

Status acceptMeasured(DialogCall& call) {
  std::string event, action, label;
  if (!call.get("EveName", "Event", event) || !call.get("MsvSel", "Action", action))
    return Status::Failed;
  if (action != "Select") {
    if (PIASMV(event, "") != Status::Ok) return Status::Failed;
    say(Level::Information, "Event", event, "now has no measurement variable assignment");
    return Status::Ok;
  }
  InputValue measured;
  if (!call.get("Mesvar", "Variable", label)) return Status::Failed;
  if (!PIDCVP(NameFor::Coordinate, label, measured) || measured.isNumber())
    return refuseInput("Cannot interpret measurement variable:", label);
  if (PIASMV(event, measured.variable, measured.coordinate) != Status::Ok) return Status::Failed;
  say(Level::Information, "Assigned", label, "as measurement variable for event", event);
  return Status::Ok;
}

Answer CBASMV(std::string_view action) {
  return dialogCallback("CBASMV", action, [](DialogCall& call) {
    if (!call.has("Ass+Msv+")) return call.unknownAction();
    return call.has("+Acc") ? acceptMeasured(call) : showMeasured();
  });
}

// ---- Correlations

// The coefficient is a number, or a variable gives it.
struct CoefficientItems {
  std::string_view way, number, variable;
};
constexpr CoefficientItems ofValues{"TypeB", "BasVal", "VarB"};
constexpr CoefficientItems ofFractiles{"TypeN", "NorVal", "VarN"};

bool readCoefficient(DialogCall& call, const CoefficientItems& items, InputValue& coefficient) {
  std::string way, label;
  if (!call.get(items.way, "Correlation", way)) return false;
  if (way == "Variable") {
    if (!call.get(items.variable, "Variable", label)) return false;
    if (PIDCVP(NameFor::Coordinate, label, coefficient)) return true;
    line(label, "is not a valid correlation value");
  } else {
    if (XSGDBL(items.number, coefficient.number)) return true;
    line("The correlation value has not been specified");
  }
  (void)refuseInput();
  return false;
}

Status acceptCorrelation(DialogCall& call) {
  std::vector<std::string> variables;
  std::string type;
  if (!readChosen("Name", "variables", variables) || !call.get("Type", "Correlation type", type))
    return Status::Failed;
  if (type == "None") return removeCorrelations(variables);
  const bool isBasic = type == "Basic";
  InputValue coefficient;
  if (!readCoefficient(call, isBasic ? ofValues : ofFractiles, coefficient)) return Status::Failed;
  return PIASCO(variables, isBasic ? CorrelationOf::Values : CorrelationOf::Fractiles, coefficient);
}

Answer CBASCO(std::string_view action) {
  return dialogCallback("CBASCO", action, [](DialogCall& call) {
    if (!call.has("Ass+Cor+")) return call.unknownAction();
    if (call.has("+Acc")) return acceptCorrelation(call);
    if (!call.has("+Update+")) XSUNDF("Name");
    return Status::Ok;
  });
}

// ---- Conditioning variables

Status showConditioning() {
  std::string variable;
  std::vector<std::string> conditioning;
  if (!isChosen("Name", variable) || PIGECV(variable, conditioning) != Status::Ok)
    conditioning.clear();
  return fillIn("Cond", conditioning);
}

Status acceptConditioning(DialogCall& call) {
  std::string variable;
  std::vector<std::string> conditioning;
  if (!call.get("Name", "Variable", variable)) return Status::Failed;
  if (!XSGTVC("Cond", conditioning)) {
    line("No variables are selected");  // which takes away what there was
    MSGUSE(Level::WarningInBox);
    conditioning.clear();
  }
  const Status status = PIASCN(variable, conditioning);
  if (status == Status::Error || PIGECV(variable, conditioning) != Status::Ok)
    return Status::Failed;  // without the ignored ones
  if (conditioning.empty())
    line("No conditioning variables assigned to", variable + ":.");
  else
    line(static_cast<int>(conditioning.size()),
         conditioning.size() == 1 ? "conditioning variable" : "conditioning variables",
         "assigned to", variable + ":", joined(conditioning) + ".");
  MSGUSE(Level::Information);
  return status;
}

Answer CBASCN(std::string_view action) {
  return dialogCallback("CBASCN", action, [](DialogCall& call) {
    if (!call.has("Ass+Con+")) return call.unknownAction();
    return call.has("+Acc") ? acceptConditioning(call) : showConditioning();
  });
}

}  // namespace

void fileAssignmentDialogs() {
  AIRGCB("CBASEX", CBASEX);
  AIRGCB("CBASOB", CBASOB);
  AIRGCB("CBASSL", CBASSL);
  AIRGCB("CBASMV", CBASMV);
  AIRGCB("CBASCO", CBASCO);
  AIRGCB("CBASCN", CBASCN);
}

}  // namespace korvelt
