// The analysed event with all events that it is made of. Their variables are known by their records
// here; readVariables gives them their numbers.
#include <algorithm>
#include <array>
#include <unordered_set>

#include "base/refusal.h"
#include "engine/model/steps.h"
#include "engine/objects/events.h"

namespace korvelt {
namespace {

// In the order of EventRelation.
constexpr std::array<std::string_view, 3> relations{"<", "=", ">"};

CompoundEvent::Type typeOf(int event) {
  const std::string type = get(event, eventRecord.type);
  if (type == eventType::single) return CompoundEvent::Type::Single;
  if (type == eventType::unionOf) return CompoundEvent::Type::Union;
  if (type == eventType::conditioned) return CompoundEvent::Type::Conditioned;
  if (type == eventType::vector) return CompoundEvent::Type::Vector;
  return CompoundEvent::Type::Intersection;
}

// ---- Single events

// A coordinate that a value record names, with the record of its variable.
Status readCoordinate(const std::string& event, std::string_view what, int valueRecord,
                      ModelCoordinate& coordinate) {
  const StoredValue value = valueRecord == noRecord ? StoredValue{} : PDGEVA(valueRecord);
  if (value.object == noRecord || !DSRECX(value.object, variableRecord)) {
    return refuseNow("Single event:", event, "is not defined because the", what,
                     "must be a variable");
  }
  if (value.coordinate > PIGEDM(value.object)) {
    return refuseNow("Single event:", event, "is not defined. Variable", GTVRNM(value.object),
                     "is not of dimension", value.coordinate);
  }
  coordinate = {value.object, std::max(value.coordinate, 1) - 1};
  return Status::Ok;
}

Status readSingle(int record, SingleEvent& event) {
  int left = noRecord, right = noRecord;
  std::string relation;
  get(record, eventRecord.left, left, eventRecord.relation, relation, eventRecord.right, right);
  event.record = record;
  const std::string& name = event.name = GTVRNM(record);

  const auto found = std::ranges::find(relations, relation);
  if (found == relations.end())
    return refuseNow("Single event:", name, "has illegal (in)equality:", relation);
  event.relation = EventRelation(found - relations.begin() + 1);
  const Status status = readCoordinate(name, "left hand side", left, event.left);
  if (status != Status::Ok) return status;
  if (right == noRecord || !PIISNU(right)) {
    return refuseNow("Single event:", name + ".",
                     "The right hand side of an event must be numerical");
  }
  event.threshold = PDGEVA(right).number;

  const int measured = get(record, eventRecord.measured);
  if (measured == noRecord) return Status::Ok;
  return readCoordinate(name, "measured variable", measured, event.measured.emplace());
}

// ---- Nested analyses

// The probability of an event on which a variable depends, or noRecord: the first one that is met.
int probabilityBehind(StoredVariables& stored, int variable) {
  std::vector<int> all{variable};
  std::unordered_set<int> met{variable};
  for (std::size_t i = 0; i < all.size(); ++i) {
    const StoredVariable& each = stored[all[i]];
    if (each.type == StoredVariable::Type::Probability) return all[i];
    for (const StoredVariable::Value& value : each.values) {
      const int object = value.value.object;
      if (object != noRecord && met.insert(object).second) all.push_back(object);
    }
  }
  return noRecord;
}

// The event that is the system: the analysed one, or in a nested analysis the one whose probability
// it depends on.
Status findSystem(Draft& draft, int& event) {
  event = draft.object;
  if (draft.continuous() || typeOf(event) != CompoundEvent::Type::Single) return Status::Ok;
  SingleEvent outer;
  if (const Status status = readSingle(event, outer); status != Status::Ok) return status;
  const int probability = probabilityBehind(draft.stored, outer.left.variable);
  if (probability == noRecord) return Status::Ok;

  if (draft.options.sorm != SormMethod::None)
    return refuseAt(Level::WarningInBox, "SORM is currently not permitted for nested",
                    "reliability analysis. Select FORM and restart your analysis.");
  const std::vector<StoredVariable::Value>& values = draft.stored[probability].values;
  event = values.empty() ? noRecord : values[0].value.object;
  if (event == noRecord || !DSRECX(event, eventRecord))
    return refuseNow("The event of variable", GTVRNM(probability), "does not exist.");

  draft.model.globalEvent = draftProblem::outer;
  draft.problem(draftProblem::outer).events.push_back(std::move(outer));
  return Status::Ok;
}

// ---- Compound events

class EventReader {
 public:
  explicit EventReader(Draft& draft)
      : compounds_(draft.model.compounds), events_(draft.problem(draftProblem::system).events) {}

  Status read(int event) {
    if (const Status status = checkBelow(event); status != Status::Ok) return status;
    addCompound(event);
    for (std::size_t i = 0; i < compounds_.size(); ++i) addMembers(i);
    for (std::size_t i = 0; i < compounds_.size(); ++i) {
      const Status status = addSingleEvents(i);
      if (status != Status::Ok) return status;
    }
    shareMembership();
    return Status::Ok;
  }

 private:
  using Type = CompoundEvent::Type;

  std::vector<int> subevents(int event) const {
    std::vector<int> events;
    for (const int value : get(event, eventRecord.subevents))
      events.push_back(value == noRecord ? noRecord : PDGEVA(value).object);
    return events;
  }

  // Whether all events below this one exist, and none contains itself.
  Status checkBelow(int event) {
    if (typeOf(event) == Type::Single || checked_.contains(event)) return Status::Ok;
    const std::string name = GTVRNM(event);
    if (!open_.insert(event).second)
      return refuseNow("Circular definition: event", name, "contains itself");
    const std::vector<int> below = subevents(event);
    if (below.empty()) return refuseNow("There are no subevents in", name);
    const auto exists = [](int each) { return each != noRecord && DSRECX(each, eventRecord); };
    if ((typeOf(event) == Type::Conditioned && below.size() != 2) ||
        !std::ranges::all_of(below, exists))
      return refuseNow("Event", name, "is not defined correctly");
    for (const int each : below)
      if (const Status status = checkBelow(each); status != Status::Ok) return status;
    open_.erase(event);
    checked_.insert(event);
    return Status::Ok;
  }

  int addCompound(int event) {
    compounds_.push_back({.name = GTVRNM(event),
                          .record = event,
                          .type = typeOf(event),
                          .members = {},
                          .membership = {}});
    return static_cast<int>(compounds_.size()) - 1;
  }

  // Each event stands once among the compounds, single events not at all. But both parts of a
  // conditioned event are events that are analysed themselves, and so have places of their own.
  void addMembers(std::size_t index) {
    const int event = compounds_[index].record;
    if (compounds_[index].type == Type::Single) return;
    const bool conditioned = compounds_[index].type == Type::Conditioned;
    for (const int each : subevents(event)) {
      const auto found = std::ranges::find(compounds_, each, &CompoundEvent::record);
      if (conditioned || (found == compounds_.end() && typeOf(each) != Type::Single))
        addCompound(each);
    }
  }

  Status addSingleEvents(std::size_t index) {
    const int event = compounds_[index].record;
    const std::vector<int> members =
        compounds_[index].type == Type::Single ? std::vector{event} : subevents(event);
    for (const int each : members) {
      const bool compound = typeOf(each) != Type::Single;
      int place = 0;
      if (compound) {
        const auto found = std::ranges::find(compounds_, each, &CompoundEvent::record);
        place = static_cast<int>(found - compounds_.begin());
      } else if (const Status status = addSingle(each, place); status != Status::Ok) {
        return status;
      }
      compounds_[index].members.push_back({compound, place});
    }
    return Status::Ok;
  }

  Status addSingle(int record, int& place) {
    const auto [found, isNew] = places_.try_emplace(record, static_cast<int>(events_.size()));
    place = found->second;
    return isNew ? readSingle(record, events_.emplace_back()) : Status::Ok;
  }

  // Each event belongs to the parts of the conditioned event in which it is met. A single event
  // that is the condition belongs to both: the analysed event is that both parts happen.
  void shareMembership() {
    if (compounds_[0].type != Type::Conditioned) return;
    for (CompoundEvent& each : compounds_) each.membership = {false, false};
    for (SingleEvent& each : events_) each.membership = {false, false};
    compounds_[1].membership.event = true;
    compounds_[2].membership.condition = true;
    for (const CompoundEvent::Member& member : compounds_[0].members)
      if (!member.compound) eventAt(member).event = true;
    for (bool changed = true; changed;) {
      changed = false;
      for (std::size_t i = 1; i < compounds_.size(); ++i)
        for (const CompoundEvent::Member& member : compounds_[i].members)
          changed = merge(compounds_[i].membership, eventAt(member)) || changed;
    }
  }

  Membership& eventAt(const CompoundEvent::Member& member) {
    const auto place = static_cast<std::size_t>(member.index);
    return member.compound ? compounds_[place].membership : events_[place].membership;
  }

  static bool merge(const Membership& from, Membership& to) {
    const Membership before = to;
    to = {to.event || from.event, to.condition || from.condition};
    return to.event != before.event || to.condition != before.condition;
  }

  std::vector<CompoundEvent>& compounds_;
  std::vector<SingleEvent>& events_;
  std::unordered_map<int, int> places_;  // of single events by their records
  std::unordered_set<int> open_, checked_;
};

// Members before the events that contain them, in rounds: each takes all events whose members
// earlier rounds have taken.
std::vector<int> calculationOrder(const std::vector<CompoundEvent>& compounds) {
  std::vector<int> order;
  std::vector<char> placed(compounds.size(), 0);
  while (order.size() < compounds.size()) {
    const std::size_t before = order.size();
    for (std::size_t i = 0; i < compounds.size(); ++i) {
      const bool ready = std::ranges::all_of(compounds[i].members, [&](const auto& member) {
        return !member.compound || placed[static_cast<std::size_t>(member.index)] != 0;
      });
      if (ready && placed[i] == 0) order.push_back(static_cast<int>(i));
    }
    for (std::size_t i = before; i < order.size(); ++i)
      placed[static_cast<std::size_t>(order[i])] = 1;
  }
  return order;
}

}  // namespace

Status readEvents(Draft& draft) {
  if (DSRECX(draft.object, variableRecord)) return Status::Ok;
  int event = noRecord;
  if (const Status status = findSystem(draft, event); status != Status::Ok) return status;
  const Status status = EventReader(draft).read(event);
  if (status == Status::Ok) draft.model.compoundOrder = calculationOrder(draft.model.compounds);
  return status;
}

}  // namespace korvelt
