// Points that an engineer gives: where searches start, and where a deterministic analysis
// evaluates.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/values.h"

namespace korvelt {

// The start of a variable: one entry for each coordinate, empty where it is not given.
using VariableStart = std::vector<std::optional<double>>;
[[nodiscard]] int PIASVS(std::string_view variable, const VariableStart& start);
[[nodiscard]] int PIGEVS(int variableRecord, VariableStart& start);

// The start of an event: one entry for each coordinate of each random variable it depends on.
struct EventStartEntry {
  int variable = noRecord;
  int coordinate = InputValue::whole;
  std::optional<double> value;
};
[[nodiscard]] int PIASSP(std::string_view event, const std::vector<EventStartEntry>& start);
[[nodiscard]] int PIGESP(std::string_view event, std::vector<EventStartEntry>& start);

// What a person fills in: the entries of the above, with those that were never given.
[[nodiscard]] int PIFLVS(std::string_view variable, VariableStart& start);
[[nodiscard]] int PIFLSP(std::string_view event, std::vector<EventStartEntry>& start);

// The random variables that a variable depends on.
[[nodiscard]] int PIBSVL(int variableRecord, std::vector<int>& variables);

// The point at which a deterministic analysis of a variable evaluates it.
struct VariablePoint {
  std::string kind;  // "Mean Based" or "Median Based"
  struct Entry {
    int variable = noRecord;
    bool fractile = false;  // the value is a probability in per cent
    double value = 0;
  };
  std::vector<Entry> entries;
};
[[nodiscard]] int PIDTVT(std::string_view variable, VariablePoint& point);
[[nodiscard]] int setPIDTVT(std::string_view variable, const VariablePoint& point);

}  // namespace korvelt
