// What variables are assigned for processes in time, continuous and discrete ones. The built-in
// menus have no dialogs for them; a description that offers these analyses has
// (examples/engine-menus.txt).
#include "base/messages.h"
#include "base/refusal.h"
#include "engine/objects/assignments.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// ---- Times

// Three letters in the action text tell which time a dialog is for: the kind of process, whether it
// is that of a variable or holds for all, and what it is. The Idents of its items begin with them.
struct TimeDialog {
  std::string letters;

  std::string ident(std::string_view item) const { return letters + std::string(item); }
  bool isForAll() const { return letters[1] == 'S'; }
  std::optional<ProcessTime> time() const {
    const bool isDiscrete = letters[0] == 'D';
    switch (letters[2]) {
      case 'S':
        return isDiscrete ? ProcessTime::DiscreteStart : ProcessTime::ContinuousStart;
      case 'D':
        return isDiscrete ? ProcessTime::DiscreteDuration : ProcessTime::ContinuousDuration;
      case 'T':
        if (isDiscrete) return ProcessTime::DiscreteStep;
        break;
      default:
        break;
    }
    return {};
  }
};

Status showTime(const TimeDialog& dialog, ProcessTime time) {
  std::string variable;
  std::optional<InputValue> value;
  const bool isChosen = dialog.isForAll() || XSGTXT(dialog.ident("TVa"), variable);
  if (isChosen && PIGETV(variable, time, value) != Status::Ok) return Status::Failed;
  XSPTXT(dialog.ident("Val"), !value ? "None" : value->isNumber() ? "Numerical" : "Variable");
  validate(dialog.ident("Var"), PIGENO(ModelObject::Variable) > 0);
  XSUNDF(dialog.ident("Var"));
  XSUNDF(dialog.ident("Num"));
  if (value && value->isNumber())
    XSPDBL(dialog.ident("Num"), value->number);
  else if (value)
    XSPTXT(dialog.ident("Var"), PIGEVC(*value));
  return Status::Ok;
}

Status acceptTime(DialogCall& call, const TimeDialog& dialog, ProcessTime time) {
  std::string variable, given, label;
  if (!dialog.isForAll() && !call.get(dialog.ident("TVa"), "Time variable", variable))
    return Status::Failed;
  if (!call.get(dialog.ident("Val"), "Value", given)) return Status::Failed;
  std::optional<InputValue> value;
  if (given == "Numerical") {
    if (!call.get(dialog.ident("Num"), "Time", value.emplace().number)) return Status::Failed;
  } else if (given != "None") {
    if (!call.get(dialog.ident("Var"), "Variable", label)) return Status::Failed;
    if (!PIDCVP(NameFor::Coordinate, label, value.emplace()))
      return refuseInput(label, "is not a time or a variable");
  }
  return PIASTV(variable, time, value);
}

Answer CBASTM(std::string_view action) {
  return dialogCallback("CBASTM", action, [](DialogCall& call) {
    constexpr std::size_t place = 8, length = 3;
    if (call.action.size() < place + length) return call.unknownAction();
    const TimeDialog dialog{std::string(call.action.substr(place, length))};
    const std::optional<ProcessTime> time = dialog.time();
    if (!time) return call.unknownAction();
    return call.has("+Acc") ? acceptTime(call, dialog, *time) : showTime(dialog, *time);
  });
}

// ---- Continuous processes: derivatives in time

Answer CBASTD(std::string_view action) {
  return dialogCallback("CBASTD", action, [](DialogCall& call) {
    std::string variable, choice, derivative;
    if (!call.has("+Acc")) {
      if (XSGTXT("Name", variable) && PIGETD(variable, derivative) != Status::Ok) return Status::Ok;
      XSPTXT("TmdSel", derivative.empty() ? "None" : "Select");
      return fillIn("Timder", derivative);
    }
    if (!call.get("Name", "Variable", variable) || !call.get("TmdSel", "Action", choice))
      return Status::Failed;
    if (choice == "Select" && !call.get("Timder", "Time derivative", derivative))
      return Status::Failed;
    return PIASTD(variable, derivative);
  });
}

// ---- Discrete processes: from step to step

// A variable or one of its coordinates, as a person names it.
bool readCoordinate(const std::string& label, InputValue& value) {
  if (PIDCVP(NameFor::Coordinate, label, value) && !value.isNumber()) return true;
  (void)refuseInput("Text", label, "is not interpretable as a legal variable-coordinate.");
  return false;
}

Status stepUpdate(DialogCall& call) {
  std::string label, status;
  InputValue to;
  if (!call.has("+Acc")) {
    XSPTXT("RRStatus", "None");
    XSUNDF("RecRFr");
    if (!XSGTXT("RecRTo", label)) return Status::Ok;
    if (!readCoordinate(label, to)) return Status::Failed;
    const auto from = PIGESU(PDFIRE(ModelObject::Variable, to.variable), to.coordinate);
    if (!from) return Status::Ok;
    XSPTXT("RRStatus", "From");
    XSPTXT("RecRFr", PIGEVC(*from));
    return Status::Ok;
  }
  if (!call.get("RecRTo", "Updated variable", label) || !call.get("RRStatus", "Status", status))
    return Status::Failed;
  std::optional<InputValue> from;
  if (!readCoordinate(label, to)) return Status::Failed;
  if (status == "From") {
    if (!XSGTXT("RecRFr", label)) return refuseInput("Resulting variable is undefined");
    if (!readCoordinate(label, from.emplace())) return Status::Failed;
  }
  return PIASSU(to.variable, to.coordinate, from);
}

Status resampling(DialogCall& call) {
  std::string variable, status;
  if (!call.has("+Acc")) {
    if (!XSGTXT("RanVar", variable)) return Status::Ok;
    const int record = PDFIRE(ModelObject::Variable, variable);
    if (record == noRecord) return refuseNow("No variable named", variable, "does exist.");
    XSPTXT("RSStatus", PIGEPR(record) ? "On" : "Off");
    return Status::Ok;
  }
  if (!call.get("RanVar", "Variable", variable) || !call.get("RSStatus", "Status", status))
    return Status::Failed;
  return PIASPR(variable, status == "On");
}

Answer CBASDP(std::string_view action) {
  return dialogCallback("CBASDP", action, [](DialogCall& call) {
    if (call.has("Ass+DPr+RSM")) return resampling(call);
    if (call.has("Ass+DPr+RRu")) return stepUpdate(call);
    return Status::Ok;
  });
}

Answer CBASRR(std::string_view action) { return dialogCallback("CBASRR", action, stepUpdate); }
Answer CBASRS(std::string_view action) { return dialogCallback("CBASRS", action, resampling); }

}  // namespace

void fileProcessDialogs() {
  AIRGCB("CBASTM", CBASTM);
  AIRGCB("CBASTD", CBASTD);
  AIRGCB("CBASDP", CBASDP);
  AIRGCB("CBASRR", CBASRR);
  AIRGCB("CBASRS", CBASRS);
}

}  // namespace korvelt
