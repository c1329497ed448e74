// Points that an engineer gives: where searches start, and where a deterministic analysis
// evaluates.
//
// A start has one entry for each coordinate, empty where none is given. It is read by a record for
// an analysis, and by a name, with a message when there is no such object, for a person.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/values.h"

namespace korvelt {

// ---- The start of a random variable

using VariableStart = std::vector<std::optional<double>>;
Status PIASVS(std::string_view variable, const VariableStart& start);
VariableStart PIGEVS(int variable);
Status PIFLVS(std::string_view variable, VariableStart& start);

// ---- The start of a single event, in all random variables on which its left side depends

struct EventStartEntry {
  int variable = noRecord;
  int coordinate = InputValue::whole;
  std::optional<double> value;
};
using EventStart = std::vector<EventStartEntry>;
Status PIASSP(std::string_view event, const EventStart& start);
EventStart PIGESP(int event);
Status PIFLSP(std::string_view event, EventStart& start);

// The variables with a distribution of the library on which a variable depends, itself included.
std::vector<int> PIBSVL(int variable);

// ---- The point at which a deterministic analysis evaluates a variable

struct VariablePoint {
  std::string kind = "Median Based";  // or "Mean Based"; other kinds have no entries
  struct Entry {
    int variable = noRecord;  // a constant, or a random variable with one coordinate
    bool fractile = false;    // the value is a probability in per cent
    double value = 0;
    bool operator==(const Entry&) const = default;
  };
  std::vector<Entry> entries;
};
Status PIDTVT(std::string_view variable, VariablePoint& point);
Status setPIDTVT(std::string_view variable, const VariablePoint& point);

// An entry as a person types and sees it: a number, or "Frac" and a number.
Status readEntry(std::string_view variable, std::string_view text, VariablePoint::Entry& entry);
std::string textOf(const VariablePoint::Entry& entry);

// For those who delete and rename variables: the variables that a point names, the point without
// one of them, and what becomes of it when its own variable goes or gets a new name.
std::vector<int> variablesOfPoint(int variable);
void removeFromPoint(int variable, int named);
void forgetPoint(int variable);
void renamePoint(std::string_view oldName, std::string_view newName);

// ---- The point at which it evaluates an event: "Uspace Origin", until somebody has chosen
// "Starting Point"

std::string pointOfEvent(std::string_view event);
Status setPointOfEvent(std::string_view event, std::string_view point);

// For those who delete and rename events.
void forgetPointOfEvent(int event);
void renamePointOfEvent(std::string_view oldName, std::string_view newName);

}  // namespace korvelt
