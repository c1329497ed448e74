// What a variable can be assigned beyond its definition. Each assignment has a routine that makes
// it and one that reads it. What analyses need is read by the record of the variable; the others
// take its name.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/values.h"

namespace korvelt {

// ---- Sensitivities by an input (from 1)
Status PIASSC(std::string_view variable, int input, bool on);
// One for each input. A switch that is on where there is no number has no effect.
Status PIFLSN(std::string_view variable, std::vector<bool>& on);

// ---- By how much an input moves in a derivative; none: as the settings say
enum class IncrementFor { Sensitivity = 1, Differentiation = 2 };
Status PIASPI(std::string_view variable, int input, std::optional<double> increment);
Status PIGEPI(std::string_view variable, int input, IncrementFor use,
              std::optional<double>& increment);

// ---- Parameter studies: the analysis is repeated for each value of an input. There are two.
enum class WhichStudy { First, Second };
Status PIASPS(WhichStudy study, std::string_view variable, int input,
              const std::vector<double>& values);
struct AssignedStudy {
  std::string variable = {};   // blank: there is none
  int input = 1;               // from 1
  std::string inputName = {};  // blank: the variable is a constant
  std::vector<double> values = {};
};
AssignedStudy assignedStudy(WhichStudy study);
// Ends one; of two that run together the other goes on as the first.
void endStudy(WhichStudy study);

// Those that the engineer has chosen: the first one, or both in all combinations.
std::vector<AssignedStudy> activeStudies();
// The same for an analysis: none while they are switched off.
std::vector<AssignedStudy> studiesToRun();

// For those who change variables: a study ends, and a message tells, when its input has become
// another one.
void endMeaninglessStudies(int variable);

// For those who rename variables, when the record has its new name.
void renameInStudies(std::string_view oldName, std::string_view newName);
void renameInSelection(int variable, std::string_view oldName);

// ---- The variables on which a generated distribution or a probability depends from outside.
// Failed: those that do not exist are ignored; Error: the variable can have none.
Status PIASCN(std::string_view variable, const std::vector<std::string>& conditioning);
Status PIGECV(std::string_view variable, std::vector<std::string>& conditioning);

// ---- The largest (n > 1) or smallest (n < -1) of |n| values; 0: just one
Status PIASEX(std::string_view variable, int extreme);
Status PIEXTV(std::string_view variable, int& extreme);

// ---- Between which bounds searches keep it
struct SearchBounds {
  bool normal = false;  // bounds of its standard normal coordinate, not of its value
  std::optional<double> lower, upper;
  bool areEnds = false;  // nothing happens behind them: the application knows this of its variables
  bool operator==(const SearchBounds&) const = default;
};
Status PIASOB(std::string_view variable, const SearchBounds& bounds);
SearchBounds PIGEOB(int variable);

// ---- In a discrete process: the coordinate takes over the value of another one at each step
Status PIASSU(std::string_view variable, int coordinate, const std::optional<InputValue>& from);
std::optional<InputValue> PIGESU(int variable, int coordinate);
// ... or the variable is drawn anew
Status PIASPR(std::string_view variable, bool on);
bool PIGEPR(int variable);

// ---- The variable from whose distribution it is sampled instead; a blank name: none
Status PIASSD(std::string_view variable, std::string_view density);
Status PIGESD(std::string_view variable, std::string& density);

// ---- Strata of samples
struct AssignedStrata {
  enum class Kind { Probabilities = 1, Fractiles = 2, None = 3 } kind = Kind::None;
  bool weighted = false;
  struct Bounds {
    std::vector<double> bounds, weights;
  };
  Bounds probabilities, fractiles;  // both are kept, one is used
};
AssignedStrata PISTRA(int variable);
Status setPISTRA(std::string_view variable, const AssignedStrata& strata);

// ---- Whether a nested analysis integrates it at the inner level
Status PIASIL(std::string_view variable, bool on);
Status PIGEIL(std::string_view variable, bool& on);

// ---- The variable that is its derivative in time; a blank name: none
Status PIASTD(std::string_view variable, std::string_view derivative);
Status PIGETD(std::string_view variable, std::string& derivative);

// ---- Times of a process: of the variable that is the time, or for all of them (blank name). Where
// a variable has none of its own, that of all holds.
enum class ProcessTime {
  ContinuousStart = 1,
  ContinuousDuration,
  DiscreteStart,
  DiscreteDuration,
  DiscreteStep
};
Status PIASTV(std::string_view timeVariable, ProcessTime which,
              const std::optional<InputValue>& value);
Status PIGETV(std::string_view timeVariable, ProcessTime which, std::optional<InputValue>& value);

}  // namespace korvelt
