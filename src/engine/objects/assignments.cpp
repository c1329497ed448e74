#include "engine/objects/assignments.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "database/searches.h"
#include "engine/objects/references.h"
#include "engine/objects/value_records.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

// The record of a variable; noRecord after a message.
int find(std::string_view name) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) say(Level::Warning, "Variable", name, "does not exist");
  return variable;
}

// ---- Another variable that a variable refers to

struct OtherVariable {
  const Field<int>& field;
  ReferencePlace place;
  std::string_view assigned, none;  // what is told
};
const OtherVariable density{variableRecord.simulationDensity, ReferencePlace::SimulationDensity,
                            "as simulation density for variable",
                            "No previous assignment of simulation density for variable"};
const OtherVariable derivative{variableRecord.timeDerivative, ReferencePlace::TimeDerivative,
                               "as time derivative process for variable",
                               "No previous assignment of time derivative process for variable"};

Status assign(const OtherVariable& kind, std::string_view name, std::string_view other) {
  const int variable = find(name);
  if (variable == noRecord) return Status::Failed;
  const std::string end = std::string(name) + ".";
  if (!CsIsBlank(other)) {
    const int found = find(other);
    if (found == noRecord) return Status::Failed;
    put(variable, kind.field, found);
    noteReference(kind.place, variable, found);
    line("Assigned variable", other, kind.assigned, end);
    if (kind.place == ReferencePlace::SimulationDensity) {
      line("ADJUSTED simulations follow it, in standard normal coordinates:", "0 is the median of",
           name, "and 1 its 84 % fractile.");
    }
  } else if (const int before = get(variable, kind.field); before != noRecord) {
    put(variable, kind.field, noRecord);
    if (kind.place == ReferencePlace::TimeDerivative)
      line("Deleted assigment of time derivative process for variable", end);
    else
      line("Deleted assigment of variable", PDGENA(before), kind.assigned, end);
  } else {
    line(kind.none, end);
  }
  MSGUSE(Level::Information);
  return Status::Ok;
}

}  // namespace

Status PIASSD(std::string_view variable, std::string_view other) {
  return assign(density, variable, other);
}

Status PIGESD(std::string_view name, std::string& other) {
  const int variable = find(name);
  if (variable == noRecord) return Status::Failed;
  if (!PIISRV(variable) || !PIIS1D(variable)) {
    line(name, "is not a one dimensional distribution.");
    return refuseNow("It cannot be assigned a simulation density.");
  }
  other = PDGENA(get(variable, variableRecord.simulationDensity));
  return Status::Ok;
}

Status PIASTD(std::string_view variable, std::string_view other) {
  return assign(derivative, variable, other);
}

Status PIGETD(std::string_view name, std::string& other) {
  const int variable = find(name);
  if (variable == noRecord) return Status::Failed;
  if (!PIISRV(variable) && !PIISFV(variable))
    return refuseNow(name, "cannot be assigned a time derivative");
  other = PDGENA(get(variable, variableRecord.timeDerivative));
  return Status::Ok;
}

// ---- Conditioning variables

namespace {

Status findConditioned(std::string_view name, int& variable) {
  variable = find(name);
  if (variable == noRecord) return Status::Failed;
  if (PIISEV(variable)) return Status::Ok;
  return refuseNow(name, "cannot be assigned conditioning variables");
}

}  // namespace

Status PIASCN(std::string_view name, const std::vector<std::string>& conditioning) {
  int variable;
  if (findConditioned(name, variable) != Status::Ok) return Status::Error;
  Status status = Status::Ok;
  std::vector<int> records;
  for (const std::string& each : conditioning) {
    const int record = PDFIRE(ModelObject::Variable, each);
    if (record == noRecord)
      status = refuseNow("Variable", each, "does not exist. Assignment ignored.");
    else if (std::ranges::count(records, record) == 0)
      records.push_back(record);
  }
  if (put(variable, variableRecord.conditioning, records) != Status::Ok) return Status::Error;
  for (const int record : records) noteReference(ReferencePlace::Conditioning, variable, record);
  return status;
}

Status PIGECV(std::string_view name, std::vector<std::string>& conditioning) {
  int variable;
  if (findConditioned(name, variable) != Status::Ok) return Status::Failed;
  conditioning.clear();
  for (const int each : get(variable, variableRecord.conditioning))
    conditioning.push_back(PDGENA(each));
  return Status::Ok;
}

// ---- Extreme values, nested analyses

Status PIASEX(std::string_view name, int extreme) {
  const int variable = find(name);
  if (variable == noRecord) return Status::Failed;
  put(variable, variableRecord.extreme, extreme);
  return Status::Ok;
}

Status PIEXTV(std::string_view name, int& extreme) {
  const int variable = find(name);
  if (variable == noRecord) return Status::Failed;
  extreme = get(variable, variableRecord.extreme);
  return Status::Ok;
}

Status PIASIL(std::string_view name, bool on) {
  const int variable = find(name);
  if (variable == noRecord) return Status::Failed;
  put(variable, variableRecord.subLevel, on ? 1 : 0);
  return Status::Ok;
}

Status PIGEIL(std::string_view name, bool& on) {
  const int variable = find(name);
  if (variable == noRecord) return Status::Failed;
  on = get(variable, variableRecord.subLevel) != 0;
  return Status::Ok;
}

// ---- Bounds of searches. The record keeps those of the value and those of its standard normal,
// and which of them were assigned last: lower bounds first, then the upper ones.

// Older models have `values` for both kinds. There all of the application's variables have ends.
namespace space {
constexpr int values = 1, normal = 2, valuesOfAPerson = 3;
}

Status PIASOB(std::string_view name, const SearchBounds& bounds) {
  const int variable = find(name);
  if (variable == noRecord) return refuseNow("Cannot assign this search interval to:", name);
  int record = get(variable, variableRecord.searchInterval);
  if (record == noRecord) {
    if (!bounds.lower && !bounds.upper) return Status::Ok;
    if (DERECN(searchIntervalRecord, record) != Status::Ok)
      return refuseNow("Cannot create new search interval record in database");
    put(record, searchIntervalRecord.variable, variable);
    put(variable, variableRecord.searchInterval, record);
  }
  std::vector<int> given = get(record, searchIntervalRecord.given);
  std::vector<double> numbers = get(record, searchIntervalRecord.bounds);
  const std::size_t lower = bounds.normal ? 1 : 0, upper = lower + 2;
  const auto set = [&](std::size_t place, const std::optional<double>& bound) {
    given[place] = bound ? 1 : 0;
    if (bound) numbers[place] = *bound;
  };
  set(lower, bounds.lower);
  set(upper, bounds.upper);
  const int kind = bounds.normal    ? space::normal
                   : bounds.areEnds ? space::values
                                    : space::valuesOfAPerson;
  put(record, searchIntervalRecord.space, kind, searchIntervalRecord.given, given,
      searchIntervalRecord.bounds, numbers);
  return Status::Ok;
}

SearchBounds PIGEOB(int variable) {
  SearchBounds bounds;
  const int record = get(variable, variableRecord.searchInterval);
  if (record == noRecord) return bounds;
  const int kind = get(record, searchIntervalRecord.space);
  bounds.normal = kind == space::normal;
  const std::vector<int> given = get(record, searchIntervalRecord.given);
  const std::vector<double> numbers = get(record, searchIntervalRecord.bounds);
  const std::size_t lower = bounds.normal ? 1 : 0, upper = lower + 2;
  if (given[lower] == 1) bounds.lower = numbers[lower];
  if (given[upper] == 1) bounds.upper = numbers[upper];
  const bool isOfApplication = DSKEYI(protectionRecord.protectedRecord, variable) != noRecord;
  bounds.areEnds = kind == space::values && isOfApplication && (bounds.lower || bounds.upper);
  return bounds;
}

// ---- Strata. Stored are the kind, 1 or 2 for the weights, both counts, and then bounds and
// weights of the probabilities and of the fractiles.

AssignedStrata PISTRA(int variable) {
  AssignedStrata strata;
  const std::vector<double> stored = get(variable, variableRecord.strata);
  constexpr std::size_t head = 4;
  if (stored.size() < head) return strata;
  const auto whole = [&stored](std::size_t place) {
    return static_cast<std::size_t>(std::lround(std::clamp(stored[place], 0.0, 1e6)));
  };
  const std::size_t probabilities = whole(2), fractiles = whole(3);
  if (stored.size() != head + 2 * (probabilities + fractiles)) return strata;

  auto next = stored.begin() + head;
  const auto take = [&next](std::size_t count) {
    const auto first = next;
    next += static_cast<std::ptrdiff_t>(count);
    return std::vector<double>(first, next);
  };
  strata.probabilities.bounds = take(probabilities);
  strata.probabilities.weights = take(probabilities);
  strata.fractiles.bounds = take(fractiles);
  strata.fractiles.weights = take(fractiles);
  const std::size_t kind = whole(0);
  if (kind == 1 || kind == 2) strata.kind = AssignedStrata::Kind(kind);
  strata.weighted = whole(1) == 2;
  return strata;
}

Status setPISTRA(std::string_view name, const AssignedStrata& strata) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  const std::string cannot = "Cannot assign strata to variable " + std::string(name) + ". ";
  if (variable == noRecord) return refuseNow(cannot + "It does not exist.");
  for (const AssignedStrata::Bounds* part : {&strata.probabilities, &strata.fractiles}) {
    const bool used =
        part == (strata.kind == AssignedStrata::Kind::Probabilities ? &strata.probabilities
                                                                    : &strata.fractiles);
    if (part->weights.size() != part->bounds.size())
      return refuseNow(cannot + "Each of the strata needs a weight");
    if (strata.kind == AssignedStrata::Kind::None || !used) continue;
    if (std::ranges::adjacent_find(part->bounds, std::greater_equal()) == part->bounds.end())
      continue;
    return refuseNow(cannot + "The", part == &strata.probabilities ? "probabilities" : "practiles",
                     "are not entered in strictly increasing order");
  }
  std::vector<double> stored{static_cast<double>(strata.kind), strata.weighted ? 2.0 : 1.0};
  for (const auto* part : {&strata.probabilities, &strata.fractiles})
    stored.push_back(static_cast<double>(part->bounds.size()));
  for (const auto* part : {&strata.probabilities, &strata.fractiles}) {
    stored.insert(stored.end(), part->bounds.begin(), part->bounds.end());
    stored.insert(stored.end(), part->weights.begin(), part->weights.end());
  }
  return put(variable, variableRecord.strata, stored);
}

}  // namespace korvelt
