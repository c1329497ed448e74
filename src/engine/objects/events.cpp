#include "engine/objects/events.h"

#include <algorithm>
#include <array>

#include "base/messages.h"
#include "base/text.h"
#include "engine/objects/dependencies.h"
#include "engine/objects/life.h"
#include "engine/objects/object_records.h"
#include "engine/objects/value_records.h"

namespace korvelt {
namespace {

constexpr int exists = -1, noRoom = -2, noSuchObject = -4, wrongCount = -5;

constexpr std::array relations{"<", "=", ">", "<=", ">="};

enum class Write { Create, Change };

int refuse(Write how, std::string_view name, int status) {
  line(how == Write::Create ? "Cannot create event" : "Cannot change event", name);
  MSGUSE(2);
  return status;
}

// The event that will be written: a new name, or an existing one. A status when it cannot be.
int findEvent(Write how, std::string_view name, int& event) {
  event = PDFIRE(ModelObject::Event, name);
  if (how == Write::Change) {
    if (event != noRecord) return 0;
    line("There is no event named", name);
  } else if (CsIsBlank(name)) {
    line("The event has no name");
  } else {
    if (event == noRecord) return 0;
    line("There is already an event named", name);
  }
  return exists;
}

std::vector<int> objectsOf(const std::vector<StoredValue>& values) {
  std::vector<int> objects;
  for (const StoredValue& value : values) objects.push_back(value.object);
  return objects;
}

// Gives a field of an event this value, in the record that it has already or in a new one.
int writeValue(int event, const Field<int>& field, const StoredValue& value) {
  int record = get(event, field);
  if (record != noRecord) {
    PDPUVA(record, value);
    return 0;
  }
  if (PDCRVA(event, field.name(), value, record) != 0) return noRoom;
  put(event, field, record);
  return 0;
}

void removeValue(int event, const Field<int>& field) {
  deleteValue(get(event, field));
  put(event, field, noRecord);
}

// Writes the heading of an event and what `writeRest` adds. A new one that fails does not remain.
template <class Rest>
int write(Write how, std::string_view name, int event, EventType type, std::string_view description,
          Rest&& writeRest) {
  if (how == Write::Create) {
    if (const int status = createEventRecord(name, event); status != 0)
      return refuse(how, name, status);
  } else {
    objectHooks().eventChanged(event);  // lists that show it as it was
  }
  if (const int status = writeRest(event); status != 0) {
    if (how == Write::Create) discardEvent(event);
    return refuse(how, name, status);
  }
  put(event, eventRecord.type, textOf(type), eventRecord.description, description);
  objectHooks().eventChanged(event);
  return 0;
}

int writeSingle(Write how, std::string_view name, std::string_view description,
                const EventComparison& comparison) {
  int event;
  if (const int status = findEvent(how, name, event); status != 0) return refuse(how, name, status);
  int status = 0;
  const auto checkSide = [&status](std::string_view side, const InputValue& value) {
    const std::string objection = objectionTo(value);
    if (objection.empty()) return;
    line("Illegal specification of", side, "hand side.", objection);
    status = noSuchObject;
  };
  checkSide("left", comparison.left);
  checkSide("right", comparison.right);
  if (std::ranges::count(relations, comparison.relation) == 0) {
    line("Illegal relation:", comparison.relation);
    status = noSuchObject;
  }
  if (status != 0) return refuse(how, name, status);
  const StoredValue left = asStored(comparison.left), right = asStored(comparison.right);
  if (event != noRecord && makesCircle(event, objectsOf({left, right})))
    return refuse(how, name, noSuchObject);
  return write(how, name, event, EventType::Single, description, [&](int record) {
    if (writeValue(record, eventRecord.left, left) != 0 ||
        writeValue(record, eventRecord.right, right) != 0)
      return noRoom;
    put(record, eventRecord.relation, comparison.relation);
    return writeValues(record, eventRecord.subevents, {});
  });
}

int writeCompound(Write how, EventType type, std::string_view name, std::string_view description,
                  const std::vector<std::string>& subevents) {
  int event;
  if (const int status = findEvent(how, name, event); status != 0) return refuse(how, name, status);
  if (subevents.empty()) {
    line("There are no subevents in", name);
    return refuse(how, name, wrongCount);
  }
  const bool conditioned = type == EventType::Conditioned;
  if (conditioned && subevents.size() != 2) {
    line("A conditioned event must be specified by two events");
    return refuse(how, name, wrongCount);
  }
  std::vector<StoredValue> found;
  for (const std::string& each : subevents) {
    const int subevent = PDFIRE(ModelObject::Event, each);
    if (subevent != noRecord) {
      found.push_back(StoredValue::ofEvent(subevent));
    } else if (conditioned) {
      line("There is no subevent named", each);
    } else {
      line("There is no subevent named", each + ". This subevent has been ignored.");
      MSGUSE(1);
    }
  }
  if (found.empty() && !conditioned) line("There are no subevents in", name);
  if (found.empty() || (conditioned && found.size() != 2)) return refuse(how, name, noSuchObject);
  if (event != noRecord && makesCircle(event, objectsOf(found)))
    return refuse(how, name, noSuchObject);
  return write(how, name, event, type, description, [&](int record) {
    if (writeValues(record, eventRecord.subevents, found) != 0) return noRoom;
    removeValue(record, eventRecord.left);
    removeValue(record, eventRecord.right);
    return 0;
  });
}

// In the order of EventType.
constexpr std::array types{eventType::single, eventType::unionOf, eventType::intersection,
                           eventType::conditioned, eventType::vector};

int refuseToRead(int status, std::string_view name, std::string_view reason) {
  line(name, reason);
  MSGUSE(2);
  return status;
}

}  // namespace

std::string_view textOf(EventType type) { return types[static_cast<std::size_t>(type)]; }

int PICRSE(std::string_view name, std::string_view description, const InputValue& left,
           std::string_view relation, const InputValue& right) {
  return writeSingle(Write::Create, name, description, {left, std::string(relation), right});
}
int PICHSE(std::string_view name, std::string_view description, const InputValue& left,
           std::string_view relation, const InputValue& right) {
  return writeSingle(Write::Change, name, description, {left, std::string(relation), right});
}

int PICRCE(EventType type, std::string_view name, std::string_view description,
           const std::vector<std::string>& subevents) {
  return writeCompound(Write::Create, type, name, description, subevents);
}
int PICHCE(EventType type, std::string_view name, std::string_view description,
           const std::vector<std::string>& subevents) {
  return writeCompound(Write::Change, type, name, description, subevents);
}

// ---- Measured values

int PIASMV(std::string_view name, std::string_view variable, int coordinate) {
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) return refuseToRead(-1, "Event " + std::string(name), "does not exist");
  if (!PIISSE(event)) return refuseToRead(-1, name, "is not a single event");
  if (CsIsBlank(variable)) {
    removeValue(event, eventRecord.measured);
    return 0;
  }
  const InputValue value(variable, coordinate);
  if (const std::string objection = objectionTo(value); !objection.empty()) {
    say(2, {objection});
    return 1;
  }
  return writeValue(event, eventRecord.measured, asStored(value));
}

int PIGEMV(std::string_view name, InputValue& measured) {
  constexpr int none = 2;
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) return refuseToRead(1, name, "is not an event.");
  if (!PIISSE(event)) return refuseToRead(-1, name, "is not a single event");
  const int value = get(event, eventRecord.measured);
  if (value == noRecord) return none;
  measured = asInput(PDGEVA(value));
  return 0;
}

// ---- Reading them back

int PIGESS(std::string_view name, EventComparison& comparison) {
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) return refuseToRead(-1, "Event " + std::string(name), "does not exist.");
  if (!PIISSE(event)) return refuseToRead(-2, name, "is not a Single Event.");
  comparison = {asInput(PDGEVA(get(event, eventRecord.left))), get(event, eventRecord.relation),
                asInput(PDGEVA(get(event, eventRecord.right)))};
  return 0;
}

int PIGESE(std::string_view name, std::vector<std::string>& subevents) {
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) return refuseToRead(-1, "There is no event named:", name);
  subevents.clear();
  for (const int value : get(event, eventRecord.subevents))
    subevents.push_back(PDGENA(PDGEVA(value).object));
  return 0;
}

int PIEVTX(std::string_view name, std::string& text) {
  EventComparison comparison;
  if (PIGESS(name, comparison) != 0) return -1;
  text = PIGEVC(comparison.left) + " " + comparison.relation + " " + PIGEVC(comparison.right);
  return 0;
}

}  // namespace korvelt
