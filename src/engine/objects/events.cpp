#include "engine/objects/events.h"

#include <algorithm>
#include <array>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/objects/dependencies.h"
#include "engine/objects/life.h"
#include "engine/objects/object_records.h"
#include "engine/objects/value_records.h"

namespace korvelt {
namespace {

constexpr std::array relations{"<", "=", ">", "<=", ">="};

enum class Write { Create, Change };

// How all writing ends: a failure has left a line that says why.
Status finish(Write how, std::string_view name, Status status) {
  if (status == Status::Ok) return Status::Ok;
  return refuseNow(how == Write::Create ? "Cannot create event" : "Cannot change event", name);
}

// The event that will be written: a new name, or an existing one.
Status findEvent(Write how, std::string_view name, int& event) {
  event = PDFIRE(ModelObject::Event, name);
  if (how == Write::Change)
    return event != noRecord ? Status::Ok : refuse("There is no event named", name);
  if (CsIsBlank(name)) return refuse("The event has no name");
  return event == noRecord ? Status::Ok : refuse("There is already an event named", name);
}

std::vector<int> objectsOf(const std::vector<StoredValue>& values) {
  std::vector<int> objects;
  for (const StoredValue& value : values) objects.push_back(value.object);
  return objects;
}

// Gives a field of an event this value, in the record that it has already or in a new one.
Status writeValue(int event, const Field<int>& field, const StoredValue& value) {
  int record = get(event, field);
  if (record != noRecord) {
    PDPUVA(record, value);
    return Status::Ok;
  }
  if (PDCRVA(event, field.name(), value, record) != Status::Ok) return Status::Failed;
  put(event, field, record);
  return Status::Ok;
}

void removeValue(int event, const Field<int>& field) {
  deleteValue(get(event, field));
  put(event, field, noRecord);
}

// Writes the heading of an event and what `writeRest` adds. A new one that fails does not remain.
template <class Rest>
Status write(Write how, std::string_view name, int event, EventType type,
             std::string_view description, Rest&& writeRest) {
  if (how == Write::Create) {
    if (createEventRecord(name, event) != Status::Ok) return Status::Failed;
  } else {
    objectHooks().eventChanged(event);  // lists that show it as it was
  }
  if (writeRest(event) != Status::Ok) {
    if (how == Write::Create) discardEvent(event);
    return Status::Failed;
  }
  put(event, eventRecord.type, textOf(type), eventRecord.description, description);
  objectHooks().eventChanged(event);
  return Status::Ok;
}

Status writeSingle(Write how, std::string_view name, std::string_view description,
                   const EventComparison& comparison) {
  int event;
  if (findEvent(how, name, event) != Status::Ok) return Status::Failed;
  Status status = Status::Ok;
  const auto checkSide = [&status](std::string_view side, const InputValue& value) {
    const std::string objection = objectionTo(value);
    if (objection.empty()) return;
    status = refuse("Illegal specification of", side, "hand side.", objection);
  };
  checkSide("left", comparison.left);
  checkSide("right", comparison.right);
  if (std::ranges::count(relations, comparison.relation) == 0)
    status = refuse("Illegal relation:", comparison.relation);
  if (status != Status::Ok) return status;
  const StoredValue left = asStored(comparison.left), right = asStored(comparison.right);
  if (event != noRecord && makesCircle(event, objectsOf({left, right}))) return Status::Failed;
  return write(how, name, event, EventType::Single, description, [&](int record) {
    if (writeValue(record, eventRecord.left, left) != Status::Ok ||
        writeValue(record, eventRecord.right, right) != Status::Ok)
      return Status::Failed;
    put(record, eventRecord.relation, comparison.relation);
    return writeValues(record, eventRecord.subevents, {});
  });
}

Status writeCompound(Write how, EventType type, std::string_view name, std::string_view description,
                     const std::vector<std::string>& subevents) {
  int event;
  if (findEvent(how, name, event) != Status::Ok) return Status::Failed;
  if (subevents.empty()) return refuse("There are no subevents in", name);
  const bool conditioned = type == EventType::Conditioned;
  if (conditioned && subevents.size() != 2)
    return refuse("A conditioned event must be specified by two events");
  std::vector<StoredValue> found;
  for (const std::string& each : subevents) {
    const int subevent = PDFIRE(ModelObject::Event, each);
    if (subevent != noRecord) {
      found.push_back(StoredValue::ofEvent(subevent));
    } else if (conditioned) {
      line("There is no subevent named", each);
    } else {
      say(Level::Note, "There is no subevent named", each + ". This subevent has been ignored.");
    }
  }
  if (found.empty() && !conditioned) return refuse("There are no subevents in", name);
  if (conditioned && found.size() != 2) return Status::Failed;
  if (event != noRecord && makesCircle(event, objectsOf(found))) return Status::Failed;
  return write(how, name, event, type, description, [&](int record) {
    if (writeValues(record, eventRecord.subevents, found) != Status::Ok) return Status::Failed;
    removeValue(record, eventRecord.left);
    removeValue(record, eventRecord.right);
    return Status::Ok;
  });
}

// In the order of EventType.
constexpr std::array types{eventType::single, eventType::unionOf, eventType::intersection,
                           eventType::conditioned, eventType::vector};

}  // namespace

std::string_view textOf(EventType type) { return types[static_cast<std::size_t>(type)]; }

Status PICRSE(std::string_view name, std::string_view description, const InputValue& left,
              std::string_view relation, const InputValue& right) {
  return finish(
      Write::Create, name,
      writeSingle(Write::Create, name, description, {left, std::string(relation), right}));
}
Status PICHSE(std::string_view name, std::string_view description, const InputValue& left,
              std::string_view relation, const InputValue& right) {
  return finish(
      Write::Change, name,
      writeSingle(Write::Change, name, description, {left, std::string(relation), right}));
}

Status PICRCE(EventType type, std::string_view name, std::string_view description,
              const std::vector<std::string>& subevents) {
  return finish(Write::Create, name,
                writeCompound(Write::Create, type, name, description, subevents));
}
Status PICHCE(EventType type, std::string_view name, std::string_view description,
              const std::vector<std::string>& subevents) {
  return finish(Write::Change, name,
                writeCompound(Write::Change, type, name, description, subevents));
}

// ---- Measured values

Status PIASMV(std::string_view name, std::string_view variable, int coordinate) {
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) return refuseNow("Event " + std::string(name), "does not exist");
  if (!PIISSE(event)) return refuseNow(name, "is not a single event");
  if (CsIsBlank(variable)) {
    removeValue(event, eventRecord.measured);
    return Status::Ok;
  }
  const InputValue value(variable, coordinate);
  if (const std::string objection = objectionTo(value); !objection.empty())
    return refuseNow(objection);
  return writeValue(event, eventRecord.measured, asStored(value));
}

Status PIGEMV(std::string_view name, InputValue& measured) {
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) return refuseNow(name, "is not an event.");
  if (!PIISSE(event)) return refuseNow(name, "is not a single event");
  const int value = get(event, eventRecord.measured);
  measured = value == noRecord ? InputValue() : asInput(PDGEVA(value));
  return Status::Ok;
}

// ---- Reading them back

Status PIGESS(std::string_view name, EventComparison& comparison) {
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) return refuseNow("Event " + std::string(name), "does not exist.");
  if (!PIISSE(event)) return refuseNow(name, "is not a Single Event.");
  comparison = {asInput(PDGEVA(get(event, eventRecord.left))), get(event, eventRecord.relation),
                asInput(PDGEVA(get(event, eventRecord.right)))};
  return Status::Ok;
}

Status PIGESE(std::string_view name, std::vector<std::string>& subevents) {
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) return refuseNow("There is no event named:", name);
  subevents.clear();
  for (const int value : get(event, eventRecord.subevents))
    subevents.push_back(PDGENA(PDGEVA(value).object));
  return Status::Ok;
}

Status PIEVTX(std::string_view name, std::string& text) {
  EventComparison comparison;
  if (PIGESS(name, comparison) != Status::Ok) return Status::Failed;
  text = PIGEVC(comparison.left) + " " + comparison.relation + " " + PIGEVC(comparison.right);
  return Status::Ok;
}

}  // namespace korvelt
