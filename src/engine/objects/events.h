// Events: what probabilities are computed of. A single event compares two values, usually a
// variable with a number; other events combine events.
//
//   if (PICRSE("Failure", "", "Margin", "<", 0.0) != Status::Ok) return;
//   if (PICRCE(EventType::Union, "System", "", {"Failure", "Collapse"}) != Status::Ok) return;
//
// When one fails, the model is as before.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/values.h"

namespace korvelt {

enum class EventType { Single, Union, Intersection, Conditioned, Vector };

// The texts that records keep: "SINGLE", "UNION", ...
std::string_view textOf(EventType type);

struct EventComparison {
  InputValue left;
  std::string relation;  // <, =, >, <= or >=; analyses take the first three
  InputValue right;
};

Status PICRSE(std::string_view name, std::string_view description, const InputValue& left,
              std::string_view relation, const InputValue& right);
Status PICHSE(std::string_view name, std::string_view description, const InputValue& left,
              std::string_view relation, const InputValue& right);

// Of a conditioned event the second one is the condition. Subevents that do not exist are reported
// and left out; only a conditioned event needs both.
Status PICRCE(EventType type, std::string_view name, std::string_view description,
              const std::vector<std::string>& subevents);
Status PICHCE(EventType type, std::string_view name, std::string_view description,
              const std::vector<std::string>& subevents);

// The variable that an observation has measured, or in which it may have erred: the event of an
// equality stands for its value. A blank name takes it away. An event without one has the number 0.
Status PIASMV(std::string_view event, std::string_view variable,
              int coordinate = InputValue::whole);
Status PIGEMV(std::string_view event, InputValue& measured);

// ---- Reading them back. They fail where there is no such event, or it is not of this type.

Status PIGESS(std::string_view event, EventComparison& comparison);
Status PIGESE(std::string_view event, std::vector<std::string>& subevents);

// A single event as a person writes it: Margin < 0.
Status PIEVTX(std::string_view event, std::string& text);

}  // namespace korvelt
