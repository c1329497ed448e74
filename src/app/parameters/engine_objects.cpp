#include "app/parameters/engine_objects.h"

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "base/trace.h"
#include "engine/basis/analysis_settings.h"
#include "engine/objects/events.h"
#include "engine/objects/life.h"

namespace korvelt {
namespace {

Status cannotUpdate(std::string_view routine, std::string_view name) {
  return failed(routine, "Cannot update the analysis variable", name);
}

// Protects a new object, and tells what was done.
Status finish(ModelObject kind, std::string_view name, bool isNew) {
  if (isNew) PISTWP(kind, name);
  const std::string_view kindName = kind == ModelObject::Event ? "Event" : "Variable";
  fill("$$$$$$$ $$$$$$$$ : $$$$$$$$$$$$", isNew ? "Created" : "Changed", kindName, name);
  return Status::Ok;
}

}  // namespace

Status CMNUFV(std::string_view name, std::string_view description, std::string_view function,
              const InputValues& arguments, const std::optional<FunctionOptions>& options) {
  const Traced trace("CMNUFV", name, function);
  const bool isNew = !PIEXOB(ModelObject::Variable, name);
  const Status status = (isNew ? PDCRVR : PDCHVR)(name, description,
                                                  {.type = std::string(variableType::function),
                                                   .reference = std::string(function),
                                                   .inputs = arguments,
                                                   .functionOptions = options});
  return status != Status::Ok ? cannotUpdate("CMNUFV", name)
                              : finish(ModelObject::Variable, name, isNew);
}

Status CMNUGV(std::string_view name, std::string_view description, std::string_view source) {
  const Traced trace("CMNUGV", name, source);
  const int variable = PDFIRE(ModelObject::Variable, name);
  const bool isNew = variable == noRecord;
  std::string present;
  if (PIISGV(variable) && PIGEGV(name, present) == Status::Ok && CsEqualNc(present, source))
    return Status::Ok;
  const Status status = (isNew ? PICRGV : PICHGV)(name, description, source);
  return status != Status::Ok ? cannotUpdate("CMNUGV", name)
                              : finish(ModelObject::Variable, name, isNew);
}

Status CMNUSE(std::string_view event, std::string_view description, std::string_view variable,
              std::string_view relation) {
  const Traced trace("CMNUSE", event, variable, relation);
  const bool isNew = !PIEXOB(ModelObject::Event, event);
  const Status status = (isNew ? PICRSE : PICHSE)(event, description, variable, relation, 0);
  return status != Status::Ok ? cannotUpdate("CMNUSE", event)
                              : finish(ModelObject::Event, event, isNew);
}

Status updateIntersection(std::string_view event, std::string_view description,
                          const std::vector<std::string>& events) {
  const bool isNew = !PIEXOB(ModelObject::Event, event);
  const Status status =
      (isNew ? PICRCE : PICHCE)(EventType::Intersection, event, description, events);
  return status != Status::Ok ? cannotUpdate("ISPPRB", event)
                              : finish(ModelObject::Event, event, isNew);
}

void CMNDPD(ModelObject kind, std::string_view name) {
  const int record = PDFIRE(kind, name);
  if (record == noRecord) return;
  const std::string whole = PDGENA(record);
  const bool isResult = kind == ModelObject::Result;
  const bool isSelected = isResult && CsEqualNc(get(analysisSettings.result), whole);
  PDDERE(kind, record);
  fill("Deleted $$$$$$$$ :", isResult                     ? "Result"
                             : kind == ModelObject::Event ? "Event"
                                                          : "Variable");
  MSGTXT(1, whole);
  if (!isSelected) return;
  set(analysisSettings.result, "");
  MSGTXT(0, ". No result is selected.");
}

// ---- What the application keeps with results

namespace {

Status findResult(std::string_view name, int& result) {
  result = PDFIRE(ModelObject::Result, name);
  if (result != noRecord) return Status::Ok;
  line("The result named:", name);
  line("does not exist on the database");
  MSGUSE(Level::Information);
  return Status::Failed;
}

}  // namespace

Status KRVRSD(std::string_view name, std::vector<std::string>& texts) {
  int result;
  if (findResult(name, result) != Status::Ok) return Status::Failed;
  texts = get(result, resultRecord.externalTexts);
  return Status::Ok;
}

Status setKRVRSD(std::string_view name, const std::vector<std::string>& texts) {
  int result;
  if (findResult(name, result) != Status::Ok) return Status::Failed;
  return put(result, resultRecord.externalTexts, texts);
}

// ---- Parameter studies

Status CMNPST(std::string_view variable, double start, double end, int count,
              Probability probability, std::vector<AssignedStudy>& studies) {
  const Traced trace("CMNPST", variable, start, end, count, probability);
  const std::vector<double> times = timePoints(start, end, count, probability);
  if (!times.empty() && PIEXOB(ModelObject::Variable, variable)) {
    studies = {{.variable = std::string(variable), .values = times}};
    return Status::Ok;
  }
  line("Cannot set parameter study for", std::string(variable) + ",",
       probability == Probability::Annual ? "Annual" : "Life Time", "Probability,");
  return failed("CMNPST", "from", start, "to", end, "using", std::abs(count), "values");
}

}  // namespace korvelt
