// The points at which variables and events are evaluated live in settings, whose keys hold their
// names.
#include <algorithm>
#include <cstdlib>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "database/setting_tables.h"
#include "engine/basis/number_texts.h"
#include "engine/objects/correlations.h"
#include "engine/objects/points.h"
#include "engine/objects/references.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

std::string keyOf(std::string_view variable) { return "DETV" + std::string(trimEnd(variable)); }
std::string keyOfEvent(std::string_view event) { return "DETE" + std::string(trimEnd(event)); }

// Texts that are made when somebody chooses one.
Status putText(const std::string& key, std::string_view text) {
  if (!DAEXST(SettingTable::TC, key)) return DAINTC(key, text);
  DACHTC(key, text);
  return Status::Ok;
}
void moveText(const std::string& from, const std::string& to) {
  if (!DAEXST(SettingTable::TC, from)) return;
  (void)DAINTC(to, DAGETC(from));
  removeSetting(SettingTable::TC, from);
}

bool isAllowed(int variable) { return PIISCV(variable) || PICO1D(variable); }

// A fractile is marked by the sign of its variable.
std::vector<VariablePoint::Entry> entriesOf(std::string_view name) {
  const std::vector<int> variables = DAGEIA(keyOf(name));
  const std::vector<double> values = DAGEDA(keyOf(name));
  std::vector<VariablePoint::Entry> entries;
  for (std::size_t i = 0; i < std::min(variables.size(), values.size()); ++i)
    entries.push_back({std::abs(variables[i]), variables[i] < 0, values[i]});
  return entries;
}

Status store(std::string_view name, const std::vector<VariablePoint::Entry>& entries) {
  std::vector<int> variables;
  std::vector<double> values;
  for (const VariablePoint::Entry& each : entries) {
    variables.push_back(each.fractile ? -each.variable : each.variable);
    values.push_back(each.value);
  }
  const std::string key = keyOf(name);
  removeSetting(SettingTable::IA, key);
  removeSetting(SettingTable::DA, key);
  if (entries.empty()) return Status::Ok;
  if (DAPUIA(key, variables) != Status::Ok) return Status::Failed;
  return DAPUDA(key, values);
}

}  // namespace

Status PIDTVT(std::string_view name, VariablePoint& point) {
  if (PDFIRE(ModelObject::Variable, name) == noRecord)
    return refuseAt(Level::WarningInBox, "Name is not variable:", name);
  point = {};
  if (DAEXST(SettingTable::TC, keyOf(name))) point.kind = DAGETC(keyOf(name));
  if (point.kind == "Mean Based" || point.kind == "Median Based") {
    point.entries = entriesOf(name);
    std::erase_if(point.entries, [](const auto& entry) { return !isAllowed(entry.variable); });
  }
  return Status::Ok;
}

Status setPIDTVT(std::string_view name, const VariablePoint& point) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) return refuseAt(Level::WarningInBox, "Name is not variable:", name);
  if (point.kind == "Mean Based" || point.kind == "Median Based") {
    if (store(name, point.entries) != Status::Ok) return Status::Failed;
    for (const VariablePoint::Entry& each : point.entries)
      noteReference(ReferencePlace::DeterministicPoint, variable, each.variable);
  }
  return putText(keyOf(name), point.kind);
}

// ---- Entries as texts

Status readEntry(std::string_view name, std::string_view text, VariablePoint::Entry& entry) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord)
    return refuseAt(Level::WarningInBox, "There is no variable named:", name);
  if (!isAllowed(variable)) {
    return refuseAt(Level::WarningInBox, "The variable:", name,
                    "is neither fixed nor a one-dimensional distribution");
  }
  const auto refuseText = [&](std::string_view what, std::string_view reason) {
    return refuseAt(Level::WarningInBox, what, text, "for variable:", name, reason);
  };
  text = CsTrim(text);
  if (text.empty()) return refuseText("Value text:", "is empty");
  constexpr std::string_view mark = "FRAC";
  const bool fractile = CsEqualNc(text.substr(0, mark.size()), mark);
  double value = 0;
  if (!CVTXRL(CsTrim(fractile ? text.substr(mark.size()) : text), value))
    return refuseText("Value text:", "has no legal value");
  if (fractile && !(value > 0 && value < 100))
    return refuseText("Probability in value text:", "must be 0 < % < 100");
  entry = {variable, fractile, value};
  return Status::Ok;
}

std::string textOf(const VariablePoint::Entry& entry) {
  return (entry.fractile ? "Frac" : "") + exactLabel(entry.value);
}

// ---- Deleting and renaming

std::vector<int> variablesOfPoint(int variable) {
  std::vector<int> variables;
  for (const VariablePoint::Entry& each : entriesOf(PDGENA(variable)))
    variables.push_back(each.variable);
  return variables;
}

void removeFromPoint(int variable, int named) {
  const std::string name = PDGENA(variable);
  std::vector<VariablePoint::Entry> entries = entriesOf(name);
  std::erase_if(entries, [named](const auto& entry) { return entry.variable == named; });
  (void)store(name, entries);  // there was room for more
}

void forgetPoint(int variable) {
  const std::string key = keyOf(PDGENA(variable));
  for (const SettingTable table : {SettingTable::TC, SettingTable::IA, SettingTable::DA})
    removeSetting(table, key);
}

void renamePoint(std::string_view oldName, std::string_view newName) {
  moveText(keyOf(oldName), keyOf(newName));
  const std::vector<VariablePoint::Entry> entries = entriesOf(oldName);
  (void)store(oldName, {});
  (void)store(newName, entries);
}

// ---- Events

std::string pointOfEvent(std::string_view event) {
  const std::string key = keyOfEvent(event);
  return DAEXST(SettingTable::TC, key) ? DAGETC(key) : "Uspace Origin";
}

Status setPointOfEvent(std::string_view event, std::string_view point) {
  return putText(keyOfEvent(event), point);
}

void forgetPointOfEvent(int event) { removeSetting(SettingTable::TC, keyOfEvent(PDGENA(event))); }

void renamePointOfEvent(std::string_view oldName, std::string_view newName) {
  moveText(keyOfEvent(oldName), keyOfEvent(newName));
}

}  // namespace korvelt
