#include <algorithm>
#include <unordered_set>

#include "base/messages.h"
#include "base/refusal.h"
#include "engine/objects/points.h"
#include "engine/objects/references.h"
#include "engine/objects/value_records.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

// Behind the line that says why.
Status refuseStart(std::string_view name) {
  return refuseNow("Cannot assign this starting point to:", name);
}

// Numbers and which of them are given, as records keep them.
struct GivenNumbers {
  std::vector<int> given;
  std::vector<double> numbers;

  void add(const std::optional<double>& value) {
    given.push_back(value ? 1 : 0);
    numbers.push_back(value.value_or(0));
  }
  std::optional<double> at(std::size_t place) const {
    if (place >= given.size() || place >= numbers.size() || given[place] != 1) return {};
    return numbers[place];
  }
};

// The record to which a field of its owner refers, made when there is none yet.
Status ownRecord(int owner, const Field<int>& field, const Table& table, const Field<int>& back,
                 int& record) {
  record = get(owner, field);
  if (record != noRecord) return Status::Ok;
  if (DERECN(table, record) != Status::Ok)
    return refuse("Cannot create new starting point record in database");
  put(record, back, owner);
  put(owner, field, record);
  return Status::Ok;
}

}  // namespace

// ---- Variables

Status PIASVS(std::string_view name, const VariableStart& start) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) {
    line("There is no variable named", name);
    return refuseStart(name);
  }
  const int dimension = PIGEDM(variable);
  if (static_cast<int>(start.size()) != dimension) {
    line("Variable", name, "has", dimension, "coordinates, not", start.size());
    return refuseStart(name);
  }
  GivenNumbers values;
  for (const std::optional<double>& each : start) values.add(each);
  int record;
  if (ownRecord(variable, variableRecord.start, variableStartRecord, variableStartRecord.variable,
                record) != Status::Ok ||
      put(record, variableStartRecord.given, values.given) != Status::Ok ||
      put(record, variableStartRecord.numbers, values.numbers) != Status::Ok)
    return refuseStart(name);
  return Status::Ok;
}

VariableStart PIGEVS(int variable) {
  VariableStart start(static_cast<std::size_t>(PIGEDM(variable)));
  const int record = get(variable, variableRecord.start);
  if (record == noRecord) return start;
  const GivenNumbers values{get(record, variableStartRecord.given),
                            get(record, variableStartRecord.numbers)};
  for (std::size_t i = 0; i < start.size(); ++i) start[i] = values.at(i);
  return start;
}

Status PIFLVS(std::string_view name, VariableStart& start) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) return refuseNow("There is no variable called", name);
  start = PIGEVS(variable);
  return Status::Ok;
}

// ---- Events

std::vector<int> PIBSVL(int variable) {
  std::vector<int> all{variable};
  std::unordered_set<int> met{variable};
  const auto meet = [&](int other) {
    if (other != noRecord && met.insert(other).second) all.push_back(other);
  };
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (PIISCV(all[i])) continue;
    if (ISVPRB(all[i])) {
      std::ranges::for_each(get(all[i], variableRecord.conditioning), meet);
      continue;
    }
    for (const int value : get(all[i], variableRecord.values))
      if (value != noRecord) meet(PDGEVA(value).object);
  }
  std::erase_if(all, [](int each) { return !hasFamily(each); });
  return all;
}

EventStart PIGESP(int event) {
  EventStart start;
  const int left = PDGEVA(get(event, eventRecord.left)).object;
  if (left == noRecord) return start;

  std::vector<int> variables, coordinates;
  GivenNumbers values;
  if (const int record = get(event, eventRecord.start); record != noRecord) {
    variables = get(record, eventStartRecord.variables);
    coordinates = get(record, eventStartRecord.coordinates);
    values = {get(record, eventStartRecord.given), get(record, eventStartRecord.numbers)};
  }
  // The only coordinate of a variable is stored as the whole one; it may have had more since.
  const auto stored = [&](int variable, int coordinate) -> std::optional<double> {
    for (std::size_t i = 0; i < std::min(variables.size(), coordinates.size()); ++i)
      if (variables[i] == variable && std::max(coordinates[i], 1) == coordinate)
        return values.at(i);
    return {};
  };
  for (const int variable : PIBSVL(left)) {
    const int dimension = PIGEDM(variable);
    for (int i = 1; i <= dimension; ++i)
      start.push_back({variable, dimension == 1 ? InputValue::whole : i, stored(variable, i)});
  }
  return start;
}

Status PIFLSP(std::string_view name, EventStart& start) {
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) return refuseNow("There is no event called", name);
  if (!PIISSE(event)) return refuseNow("A starting point can only be asssigned to a single event.");
  start = PIGESP(event);
  return Status::Ok;
}

Status PIASSP(std::string_view name, const EventStart& start) {
  const int event = PDFIRE(ModelObject::Event, name);
  if (event == noRecord) {
    line("There is no event named", name);
    return refuseStart(name);
  }
  if (!PIISSE(event)) {
    line("A starting point can only be asssigned to a single event.");
    return refuseStart(name);
  }
  std::vector<int> variables, coordinates;
  GivenNumbers values;
  for (const EventStartEntry& each : start) {
    variables.push_back(each.variable);
    coordinates.push_back(each.coordinate);
    values.add(each.value);
  }
  int record;
  if (ownRecord(event, eventRecord.start, eventStartRecord, eventStartRecord.event, record) !=
          Status::Ok ||
      put(record, eventStartRecord.variables, variables) != Status::Ok ||
      put(record, eventStartRecord.coordinates, coordinates) != Status::Ok ||
      put(record, eventStartRecord.given, values.given) != Status::Ok ||
      put(record, eventStartRecord.numbers, values.numbers) != Status::Ok)
    return refuseStart(name);
  for (const int variable : variables)
    noteReference(ReferencePlace::StartOfEvent, record, variable);
  return Status::Ok;
}

}  // namespace korvelt
