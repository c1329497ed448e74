// Events: what probabilities are computed of. A single event compares two values, usually a
// variable with a number; other events combine events.
//
//   if (PICRSE("Failure", "", "Margin", "<", 0.0) != 0) return -1;
//   if (PICRCE(EventType::Union, "System", "", {"Failure", "Collapse"}) != 0) return -1;
//
// All return 0, or a negative status after a message; then the model is as before.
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

[[nodiscard]] int PICRSE(std::string_view name, std::string_view description,
                         const InputValue& left, std::string_view relation,
                         const InputValue& right);
[[nodiscard]] int PICHSE(std::string_view name, std::string_view description,
                         const InputValue& left, std::string_view relation,
                         const InputValue& right);

// Of a conditioned event the second one is the condition. Subevents that do not exist are reported
// and left out; only a conditioned event needs both.
[[nodiscard]] int PICRCE(EventType type, std::string_view name, std::string_view description,
                         const std::vector<std::string>& subevents);
[[nodiscard]] int PICHCE(EventType type, std::string_view name, std::string_view description,
                         const std::vector<std::string>& subevents);

// The variable whose measured value an equality stands for; a blank name takes it away.
[[nodiscard]] int PIASMV(std::string_view event, std::string_view variable,
                         int coordinate = InputValue::whole);
[[nodiscard]] int PIGEMV(std::string_view event, InputValue& measured);

// ---- Reading them back. -1: there is no such event, -2: it is not of this type.

[[nodiscard]] int PIGESS(std::string_view event, EventComparison& comparison);
[[nodiscard]] int PIGESE(std::string_view event, std::vector<std::string>& subevents);

// A single event as a person writes it: Margin < 0.
[[nodiscard]] int PIEVTX(std::string_view event, std::string& text);

}  // namespace korvelt
