#include "app/analyses/observations.h"

#include "app/analyses/point_model.h"
#include "app/analyses/point_runs.h"
#include "app/limitstates/library.h"
#include "app/parameters/engine_objects.h"
#include "app/parameters/values.h"
#include "app/tables/inspections.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "base/trace.h"
#include "engine/objects/events.h"

namespace korvelt {
namespace {

struct ObservedSize {
  std::string_view name, argument;  // of the limit state: the size that the crack reaches
  InspectionObject event, detectable;
};
constexpr ObservedSize observedSizes[] = {
    {"Depth", "afinal", InspectionObject::DepthSeen, InspectionObject::DepthCurve},
    {"Length", "2cfinal", InspectionObject::LengthSeen, InspectionObject::LengthCurve}};

// The limit state is positive as long as the crack is smaller than that size.
std::string_view relationOf(Finding finding) {
  switch (finding) {
    case Finding::NoCrack:
    case Finding::LessThan:
      return ">";
    case Finding::EqualTo:
      return "=";
    default:
      return "<";
  }
}

// The variable whose density tells how likely it was to measure a size: the engineer's own, if one
// stands for it.
InputValue measuredVariable(int value) {
  const int assigned = assignedVariable(value), coordinate = SDVVAL(value).coordinate;
  if (assigned == noRecord) return inputOf(value);
  return {PDGENA(assigned), coordinate > 0 ? coordinate : InputValue::whole};
}

// The event that one size was seen as it was. `event` is blank when it was not observed.
Status modelObservation(Record<inspections> inspection, CrackSize size, std::string& event) {
  const ObservedSize& observed = observedSizes[static_cast<int>(size)];
  const std::string name = inspection.name(), kind(observed.name);
  const Observation seen = ISPOBS(inspection, size);
  event = objectName(inspection, observed.event);
  if (seen.finding == Finding::NotObserved) {
    CMNDPD(ModelObject::Event, event);
    CMNDPD(ModelObject::Variable, event);
    event.clear();
    return Status::Ok;
  }
  if (needsCurve(seen.finding) && seen.curve.empty()) {
    line("The POD curve of inspection", name, "was deleted.");
    return failed("ISPPRB", "Create the inspection anew.");
  }
  FunctionModel model(libraryName::crackFailure);
  if (describeWeld(model, PointAnalysis::CgFailure, inspectedWeld(inspection)) != Status::Ok)
    return Status::Failed;
  model.argument("Final-Time", inputOf(inspection.value("Time")));
  model.option("Inspect-Dir", observed.name);
  model.option("Inspect-Data", needsCurve(seen.finding) ? "POD" : "Measured");
  const int measured = inspection.value(observed.name);
  const std::string detectable = objectName(inspection, observed.detectable);
  const bool isMeasured = needsSize(seen.finding);
  model.argument(observed.argument, isMeasured ? inputOf(measured) : InputValue(detectable));
  if (model.update(event, kind + " inspection of " + name) != Status::Ok ||
      CMNUSE(event, kind + " inspection for " + name, event, relationOf(seen.finding)) !=
          Status::Ok)
    return Status::Failed;
  const InputValue seenFrom = isMeasured ? measuredVariable(measured) : InputValue(detectable);
  return PIASMV(event, seenFrom.variable, seenFrom.coordinate) == Status::Ok ? Status::Ok
                                                                             : failed("ISPPRB");
}

}  // namespace

Status ISPPRB(Record<inspections> inspection, int most, std::string& event) {
  const Traced trace("ISPPRB", inspection, most);
  std::vector<std::string> seen;
  for (const Record<inspections> each : inspectionsOf(inspectedPoint(inspection))) {
    for (const CrackSize size : crackSizes) {
      std::string one;
      if (modelObservation(each, size, one) != Status::Ok)
        return failed("ISPPRB", "Cannot update the observations at inspection", each.name());
      if (!one.empty()) seen.push_back(one);
    }
    MSGUST(BoxFor::Nothing);  // a message has room for few lines
    if (each == inspection) break;
  }
  if (most > 0 && std::ssize(seen) > most) seen.erase(seen.begin(), seen.end() - most);
  event = objectName(inspection, InspectionObject::AllSeen);
  if (!seen.empty())
    return updateIntersection(event, "All inspections up to " + inspection.name(), seen);
  CMNDPD(ModelObject::Event, event);
  event.clear();
  return Status::Ok;
}

}  // namespace korvelt
