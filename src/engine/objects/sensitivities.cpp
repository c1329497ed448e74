// Which inputs analyses vary: for sensitivities, and in parameter studies.
#include <algorithm>
#include <array>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "database/searches.h"
#include "engine/basis/analysis_settings.h"
#include "engine/objects/assignments.h"
#include "engine/objects/references.h"
#include "engine/objects/value_records.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

constexpr int both = 2;  // parameters are studied together

Status missing(std::string_view name) { return refuseNow("Variable", name, "does not exist."); }

int findIncrement(int variable, int input, IncrementFor use) {
  return DSKIA1(incrementRecord.keys, std::array{variable, input, static_cast<int>(use)});
}

const StudySettings& settingsOf(WhichStudy study) {
  return study == WhichStudy::First ? firstStudy : secondStudy;
}

std::string studyText(std::string_view variable, std::string_view input) {
  return std::string(variable) + (input.empty() ? "" : "-" + std::string(input));
}

}  // namespace

// ---- Sensitivities

Status PIASSC(std::string_view name, int input, bool on) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) return missing(name);
  if (PIISCV(variable)) input = 1;
  const std::vector<int> values = get(variable, variableRecord.values);
  if (input < 1 || input > static_cast<int>(values.size())) return Status::Failed;
  const int value = values[static_cast<std::size_t>(input - 1)];
  if (value != noRecord) put(value, valueRecord.sensitive, on ? 1 : 0);
  return Status::Ok;
}

Status PIFLSN(std::string_view name, std::vector<bool>& on) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) return missing(name);
  on.clear();
  for (const int value : get(variable, variableRecord.values))
    on.push_back(value != noRecord && PDGESN(value));
  return Status::Ok;
}

Status PIASPI(std::string_view name, int input, std::optional<double> increment) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) return missing(name);
  int record = findIncrement(variable, input, IncrementFor::Sensitivity);
  if (!increment) {
    if (record != noRecord) DERECD(record);
    return Status::Ok;
  }
  if (record == noRecord) {
    if (DERECN(incrementRecord, record) != Status::Ok)
      return refuseNow("Cannot create new parameter increment record on database.");
    put(record, incrementRecord.keys,
        std::array{variable, input, static_cast<int>(IncrementFor::Sensitivity)});
    noteReference(ReferencePlace::Increment, record, variable);
  }
  put(record, incrementRecord.increment, *increment);
  return Status::Ok;
}

Status PIGEPI(std::string_view name, int input, IncrementFor use,
              std::optional<double>& increment) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) return missing(name);
  const int record = findIncrement(variable, input, use);
  increment.reset();
  if (record != noRecord) increment = get(record, incrementRecord.increment);
  return Status::Ok;
}

// ---- Parameter studies

Status PIASPS(WhichStudy study, std::string_view variable, int input,
              const std::vector<double>& values) {
  const StudySettings& settings = settingsOf(study);
  std::string name, inputName;
  if (!values.empty()) {
    const int record = PDFIRE(ModelObject::Variable, variable);
    if (record == noRecord) {
      line("Variable:", variable, "does not exist");
      return refuseNow("Cannot assign parameter study");
    }
    name = PDGENA(record);
    inputName = PIGEPN(record, input);
  }
  if (set(settings.values, values) != Status::Ok) {
    if (!values.empty()) (void)PIASPS(study, {}, 0, {});
    line("Cannot store parameter study values.");
    return refuseNow("Cannot assign parameter study");
  }
  set(settings.variable, name);
  set(settings.inputName, inputName);
  set(settings.text, studyText(name, inputName));
  set(settings.input, inputName.empty() ? 0 : input);
  set(settings.count, static_cast<int>(values.size()));
  return Status::Ok;
}

AssignedStudy assignedStudy(WhichStudy study) {
  const StudySettings& settings = settingsOf(study);
  return {get(settings.variable), std::max(get(settings.input), 1), get(settings.inputName),
          get(settings.values)};
}

void endStudy(WhichStudy study) {
  const AssignedStudy second = assignedStudy(WhichStudy::Second);
  const bool goesOn = study == WhichStudy::First && get(analysisSettings.studies) == both &&
                      !second.variable.empty();
  (void)PIASPS(study, {}, 0, {});
  if (goesOn) {
    (void)PIASPS(WhichStudy::First, second.variable, second.input, second.values);
    (void)PIASPS(WhichStudy::Second, {}, 0, {});
  }
  set(analysisSettings.studies, 1);
}

std::vector<AssignedStudy> activeStudies() {
  std::vector<AssignedStudy> studies;
  for (const WhichStudy which : {WhichStudy::First, WhichStudy::Second}) {
    if (which == WhichStudy::Second && get(analysisSettings.studies) != both) continue;
    AssignedStudy study = assignedStudy(which);
    if (!study.variable.empty()) studies.push_back(std::move(study));
  }
  return studies;
}

std::vector<AssignedStudy> studiesToRun() {
  return get(analysisSettings.runsStudies) ? activeStudies() : std::vector<AssignedStudy>();
}

void endMeaninglessStudies(int variable) {
  const std::string name = PDGENA(variable);
  for (const WhichStudy which : {WhichStudy::Second, WhichStudy::First}) {
    if (!CsEqualNc(get(settingsOf(which).variable), name)) continue;
    const AssignedStudy study = assignedStudy(which);
    if (PIGEPN(variable, study.input) == study.inputName) continue;
    endStudy(which);
    say(Level::Note, "The parameter study on", studyText(name, study.inputName),
        "has been deleted: the variable has other parameters now");
  }
}

void renameInStudies(std::string_view oldName, std::string_view newName) {
  for (const WhichStudy study : {WhichStudy::First, WhichStudy::Second}) {
    const StudySettings& settings = settingsOf(study);
    if (!CsEqualNc(get(settings.variable), oldName)) continue;
    set(settings.variable, newName);
    set(settings.text, studyText(newName, get(settings.inputName)));
  }
}

void renameInSelection(int variable, std::string_view oldName) {
  std::vector<std::string> selected = get(selectedSensitivities);
  const int inputs = static_cast<int>(get(variable, variableRecord.values).size());
  bool isSelected = false;
  for (int input = 1; input <= inputs; ++input) {
    const std::string inputName = PIGEPN(variable, input);
    const auto label = std::ranges::find_if(selected, [&](const std::string& each) {
      return CsEqualNc(each, studyText(oldName, inputName));
    });
    if (label == selected.end()) continue;
    *label = studyText(PDGENA(variable), inputName);
    isSelected = true;
  }
  if (!isSelected) return;
  (void)set(selectedSensitivities, selected);  // as many as before
}

}  // namespace korvelt
