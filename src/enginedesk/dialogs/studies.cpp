// Parameter studies, and the sensitivities that analyses compute.
#include <algorithm>

#include "base/messages.h"
#include "base/text_list.h"
#include "engine/basis/analysis_settings.h"
#include "engine/objects/assignments.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "ui/session.h"

namespace korvelt {
namespace {

// An input of a variable as people choose it, such as LIFE-Mu; of a constant just its name.
struct ChosenInput {
  std::string label, variable;
  int number = 1;
  bool isWhole = true;
};
bool decode(std::string_view label, ChosenInput& input) {
  InputValue value;
  if (!PIDCVP(NameFor::Study, label, value) || value.isNumber()) return false;
  input = {std::string(label), value.variable, std::abs(value.coordinate), value.coordinate < 1};
  return true;
}

// "the Mean of LOAD"
std::string inWords(const ChosenInput& input) {
  const std::string name = input.isWhole ? "" : PIGEPN(input.variable, input.number);
  if (name.empty()) return input.variable;
  const bool isFunction = PIGETY(ModelObject::Variable, input.variable) == variableType::function;
  return "the " + name + (isFunction ? " in " : " of ") + input.variable;
}

Status notNumerical(std::string_view label) {
  return refuseInput(label, "is not a fixed or numerical value");
}

// ---- Parameter studies

struct StudyItems {
  WhichStudy study;
  std::string_view name, values;
  const Setting<std::string>& setting;  // the chosen input
  std::string_view action;              // when another one is chosen
};
constexpr StudyItems onlyStudy{WhichStudy::First, "Name", "Value", firstStudy.text, "+Nam+"};
constexpr StudyItems firstOfTwo{WhichStudy::First, "Name1", "Value1", firstStudy.text, "+Nm1+"};
constexpr StudyItems secondOfTwo{WhichStudy::Second, "Name2", "Value2", secondStudy.text, "+Nm2+"};

void showStudy(const DialogCall& call, const StudyItems& items) {
  const std::string stored = get(items.setting);
  std::string chosen = stored;
  if (call.has(items.action))
    (void)XSGTXT(items.name, chosen);
  else if (call.has("+Nm"))
    return;  // the other study
  else
    showText(items.name, stored);
  if (CsEqualNc(chosen, stored))
    showNumbers(items.values, assignedStudy(items.study).values);
  else
    XSUNDF(items.values);  // those of another input are not its own
}

void tell(const ChosenInput& input, const std::vector<double>& values) {
  constexpr std::size_t inMessage = 100;
  if (values.empty())
    return say(Level::Information, "No parameter study is defined for", inWords(input));
  line("Defined parameter study for", inWords(input), "using the values");
  for (std::size_t i = 0; i < values.size(); ++i) {
    MSGDBL(1, values[i]);
    if ((i + 1) % inMessage == 0) MSGUSE(Level::Information);
  }
  MSGUSE(Level::Information);
}

bool readStudy(DialogCall& call, const StudyItems& items, ChosenInput& input) {
  std::string label;
  if (!call.get(items.name, "Variable-parameter", label)) return false;
  if (decode(label, input)) return true;
  (void)notNumerical(label);
  return false;
}

// Whether another input than the one that is studied was chosen, and no values for it: the study
// stays.
bool isOnlyLookedAt(const StudyItems& items, const ChosenInput& input) {
  if (XSGNVL(items.values) > 0 || CsEqualNc(input.label, get(items.setting))) return false;
  tell(input, {});
  return true;
}

Status storeStudy(const StudyItems& items, const ChosenInput& input) {
  std::vector<double> values;
  if (!XSGDVC(items.values, values)) values.clear();
  if (PIASPS(items.study, input.variable, input.number, values) != Status::Ok)
    return Status::Failed;
  tell(input, values);
  return Status::Ok;
}

// Whether an analysis runs the study that has just been defined.
void remindOfOption() {
  if (get(analysisSettings.runsStudies) || assignedStudy(WhichStudy::First).values.empty()) return;
  line("Please note that the parameter study will not be performed unless you activate the",
       "parameter study analysis option using the command:");
  line("DEFINE ANALYSIS-OPTION PARAMETER-STUDY ON");
  MSGUSE(Level::Note);
}

Answer CBASPS(std::string_view action) {
  return dialogCallback("CBASPS", action, [](DialogCall& call) {
    if (!call.has("Ass+PSt+")) return call.unknownAction();
    if (!call.has("+Acc")) {
      showStudy(call, onlyStudy);
      return Status::Ok;
    }
    ChosenInput input;
    if (!readStudy(call, onlyStudy, input)) return Status::Failed;
    if (isOnlyLookedAt(onlyStudy, input)) return Status::Ok;
    if (storeStudy(onlyStudy, input) != Status::Ok) return Status::Failed;
    if (get(analysisSettings.studies) > 1)
      say(Level::Note, get(secondStudy.text), "is no longer studied with it.");
    set(analysisSettings.studies, 1);
    remindOfOption();
    return Status::Ok;
  });
}

Answer CBASP2(std::string_view action) {
  return dialogCallback("CBASP2", action, [](DialogCall& call) {
    if (!call.has("Ass+PS2+")) return call.unknownAction();
    if (!call.has("+Acc")) {
      showStudy(call, firstOfTwo);
      showStudy(call, secondOfTwo);
      return Status::Ok;
    }
    ChosenInput first, second;
    if (!readStudy(call, firstOfTwo, first) || !readStudy(call, secondOfTwo, second))
      return Status::Failed;
    if (CsEqualNc(first.variable, second.variable) && first.number == second.number)
      return refuseInput("Both studies are of", inWords(first) + ".",
                         "Select two different parameters.");
    const bool firstStays = isOnlyLookedAt(firstOfTwo, first),
               secondStays = isOnlyLookedAt(secondOfTwo, second);
    if (firstStays && secondStays) return Status::Ok;
    const Status firstStatus = firstStays ? Status::Ok : storeStudy(firstOfTwo, first);
    const Status secondStatus = secondStays ? Status::Ok : storeStudy(secondOfTwo, second);
    set(analysisSettings.studies, assignedStudy(WhichStudy::Second).values.empty() ? 1 : 2);
    remindOfOption();
    return firstStatus == Status::Ok ? secondStatus : firstStatus;
  });
}

// ---- Which sensitivities are computed. The selection is remembered as it was made.

bool contains(const std::vector<std::string>& labels, std::string_view label) {
  return std::ranges::any_of(labels,
                             [&](const std::string& each) { return CsEqualNc(each, label); });
}

// Those that are still on: a variable may have other inputs by now, or be another one.
std::vector<std::string> selectedInputs() {
  std::vector<std::string> selected = get(selectedSensitivities);
  std::erase_if(selected, [](const std::string& label) {
    ChosenInput input;
    std::vector<bool> on;
    return !decode(label, input) || PIFLSN(input.variable, on) != Status::Ok ||
           static_cast<std::size_t>(input.number) > on.size() ||
           !on[static_cast<std::size_t>(input.number - 1)];
  });
  return selected;
}

Status selectSensitivities() {
  std::vector<std::string> chosen;
  if (!readChosen("Name", "variables", chosen)) return Status::Failed;
  const std::vector<std::string> before = selectedInputs();
  std::vector<std::string> kept;
  Status status = Status::Ok;
  for (const std::string& label : chosen) {
    ChosenInput input;
    if (!decode(label, input)) {
      status = notNumerical(label);
      continue;
    }
    if (PIASSC(input.variable, input.number, true) != Status::Ok) {
      status = Status::Failed;
      continue;
    }
    kept.push_back(label);
    if (contains(before, label)) continue;
    say(Level::Information, "Assigned sensitivity calculation to", inWords(input));
  }
  for (const std::string& label : before) {
    ChosenInput input;
    if (contains(chosen, label) || !decode(label, input) ||
        PIASSC(input.variable, input.number, false) != Status::Ok)
      continue;
    say(Level::Information, "Deassigned sensitivity calculation for", inWords(input));
  }
  return set(selectedSensitivities, kept) == Status::Ok ? status : Status::Failed;
}

Answer CBASSC(std::string_view action) {
  return dialogCallback("CBASSC", action, [](DialogCall& call) {
    if (!call.has("Ass+Sen+Sva+")) return call.unknownAction();
    if (call.has("+Acc")) return selectSensitivities();
    return fillIn("Name", selectedInputs());
  });
}

// ---- The increment with which a sensitivity is computed

Status showIncrement() {
  std::string label;
  ChosenInput input;
  std::optional<double> increment;
  if (XSGTXT("PIName", label) && decode(label, input) &&
      PIGEPI(input.variable, input.number, IncrementFor::Sensitivity, increment) != Status::Ok)
    increment.reset();
  XSPTXT("PIStatus", increment ? "Specified" : "Default");
  if (increment)
    XSPDBL("PIVal", *increment);
  else
    XSUNDF("PIVal");
  return Status::Ok;
}

Status acceptIncrement(DialogCall& call) {
  std::string label, status;
  ChosenInput input;
  std::optional<double> increment;
  if (!call.get("PIName", "Variable-parameter", label) || !call.get("PIStatus", "Status", status))
    return Status::Failed;
  if (status == "Specified" && !XSGDBL("PIVal", increment.emplace()))
    return refuseInput("No increment value specified");
  if (!decode(label, input)) return notNumerical(label);
  if (PIASPI(input.variable, input.number, increment) != Status::Ok) return Status::Failed;
  if (increment)
    line("Assigned sensitivity increment", *increment, "to", label + ".");
  else
    line("Using default sensitivity increment for", label + ".");
  MSGUSE(Level::Information);
  return Status::Ok;
}

Answer CBASPI(std::string_view action) {
  return dialogCallback("CBASPI", action, [](DialogCall& call) {
    if (!call.has("Ass+Sen+Inc+")) return call.unknownAction();
    return call.has("+Acc") ? acceptIncrement(call) : showIncrement();
  });
}

}  // namespace

void fileStudyDialogs() {
  AIRGCB("CBASPS", CBASPS);
  AIRGCB("CBASP2", CBASP2);
  AIRGCB("CBASSC", CBASSC);
  AIRGCB("CBASPI", CBASPI);
}

}  // namespace korvelt
