#include <algorithm>
#include <array>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/basis/analysis_settings.h"
#include "engine/functions/formulas.h"
#include "engine/functions/function_queries.h"
#include "engine/objects/assignments.h"
#include "engine/objects/life.h"
#include "engine/objects/part_names.h"
#include "engine/objects/points.h"
#include "engine/results/result_names.h"

namespace korvelt {
namespace {

struct Renamed {
  ModelObject kind;
  std::string_view called;
  const Table& table;
  const Field<std::string>&key, &name;
};
const std::array kinds{
    Renamed{ModelObject::Variable, "variable", variableRecord, variableRecord.key,
            variableRecord.name},
    Renamed{ModelObject::Event, "event", eventRecord, eventRecord.key, eventRecord.name},
    Renamed{ModelObject::Function, "function", functionRecord, functionRecord.key,
            functionRecord.name},
    Renamed{ModelObject::Result, "result", resultRecord, resultRecord.key, resultRecord.name},
};

void write(int record, const Field<std::string>& key, const Field<std::string>& name,
           std::string_view newName) {
  put(record, name, newName, key, CsUpper(newName));
}

// ---- Who else knows the old name

void renameVariable(int variable, std::string_view oldName, std::string_view newName) {
  renameInStudies(oldName, newName);
  renameInSelection(variable, oldName);
  renamePoint(oldName, newName);
  renameParts(variable, oldName, newName);
  objectHooks().variableChanged(variable);
}

void renameEvent(int event, std::string_view oldName, std::string_view newName) {
  renamePointOfEvent(oldName, newName);
  objectHooks().eventChanged(event);
}

// Variables and response surfaces refer to functions by name. There are few functions that have
// been renamed in the life of a model, so this may walk the tables.
void renameFunction(int function, std::string_view oldName, std::string_view newName) {
  if (const DefinedKind* kind = definedKind(get(function, functionRecord.subLibrary))) {
    const int definition = definitionOf(*kind, function);
    if (definition != noRecord) write(definition, kind->key, kind->name, newName);
  }
  for (const int variable : recordsOf(variableRecord))
    if (get(variable, variableRecord.type) == variableType::function &&
        CsEqualNc(get(variable, variableRecord.reference), oldName))
      put(variable, variableRecord.reference, newName);
  for (const int surface : recordsOf(surfaceRecord))
    if (CsEqualNc(get(surface, surfaceRecord.approximatedName), oldName))
      write(surface, surfaceRecord.approximatedKey, surfaceRecord.approximatedName, newName);
}

void renameResult(std::string_view oldName, std::string_view newName) {
  noteResultName(newName);
  if (!CsEqualNc(get(analysisSettings.result), oldName)) return;
  set(analysisSettings.result, newName);
  say(Level::Information, newName, "is now the selected result");
}

}  // namespace

Status PIRENA(ModelObject kind, std::string_view oldName, std::string_view newName) {
  const auto renamed = std::ranges::find(kinds, kind, &Renamed::kind);
  if (renamed == kinds.end()) return Status::Failed;
  newName = trimEnd(newName.substr(0, 12));
  if (CsIsBlank(newName)) return refuseNow("There is no new name for", renamed->called, oldName);
  if (PDFIRE(kind, newName) != noRecord) return refuseNow(newName, "already exists.");
  const int record = PDFIRE(kind, oldName);
  if (record == noRecord) return refuseNow("There is no", renamed->called, "named", oldName);
  if (kind == ModelObject::Function && libraryFunction(record) != nullptr)
    return refuseNow("Cannot rename function",
                     std::string(oldName) + ". It belongs to a function library.");
  if (kind == ModelObject::Variable &&
      checkCoordinateNames(coordinateNames(newName, record), record) != Status::Ok)
    return Status::Failed;
  const std::string before = get(record, renamed->name);
  const std::string caller = kind == ModelObject::Function ? formulaThatCalls(record) : "";
  write(record, renamed->key, renamed->name, newName);
  if (!caller.empty() && !canBeCalledByName(record)) {
    write(record, renamed->key, renamed->name, before);
    return refuseNow("The formula of", caller, "calls", before, "and cannot call it",
                     std::string(newName) + ".");
  }
  switch (kind) {
    case ModelObject::Variable:
      renameVariable(record, before, newName);
      break;
    case ModelObject::Event:
      renameEvent(record, before, newName);
      break;
    case ModelObject::Function:
      renameFunction(record, before, newName);
      break;
    default:
      renameResult(before, newName);
  }
  return Status::Ok;
}

}  // namespace korvelt
