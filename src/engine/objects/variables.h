// Variables: created, changed and read by their type. A name has at most 12 characters, a
// description 80.
//
//   if (PICRDV("Load", "Wave load", "Normal", "Mean-StD", {40.0, 8.0}) != 0) return -1;
//   if (PICRFV("Margin", "", "Difference", 1, {"Strength", "Load"}) != 0) return -1;
//
// Each pair creates a new variable, or makes an existing one what is described here, whatever it
// was before; everything that refers to it stays. They return 0, or a negative status after a
// message; then nothing has been created or changed. The statuses that callers tell apart are
// named.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/functions/function.h"
#include "engine/objects/values.h"

namespace korvelt {

using InputValues = std::vector<InputValue>;

namespace variableStatus {
inline constexpr int exists = -1;  // creating: there is one; changing: there is none
inline constexpr int noRoom = -2;
inline constexpr int noSuchFamily = -3;  // or function; or a wrong number of inputs for it
inline constexpr int noSuchSequence = -4;
inline constexpr int badParameters = -5;   // the distribution library refuses them
inline constexpr int noSuchVariable = -6;  // a value names one that does not exist; or an event
inline constexpr int tooManyPoints = -7;
inline constexpr int circular = -8;  // it would depend on itself
}  // namespace variableStatus

// ---- A fixed number
[[nodiscard]] int PICRCV(std::string_view name, std::string_view description, double number);
[[nodiscard]] int PICHCV(std::string_view name, std::string_view description, double number);

// ---- A distribution of the library, its input sequence and the parameters in this sequence
[[nodiscard]] int PICRDV(std::string_view name, std::string_view description,
                         std::string_view family, std::string_view sequence,
                         const InputValues& parameters, int dimension = 1);
[[nodiscard]] int PICHDV(std::string_view name, std::string_view description,
                         std::string_view family, std::string_view sequence,
                         const InputValues& parameters, int dimension = 1);

// ---- A function of other variables
[[nodiscard]] int PICRFV(std::string_view name, std::string_view description,
                         std::string_view function, int dimension, const InputValues& arguments);
[[nodiscard]] int PICHFV(std::string_view name, std::string_view description,
                         std::string_view function, int dimension, const InputValues& arguments);

// ---- The distribution that another variable turns out to have
[[nodiscard]] int PICRGV(std::string_view name, std::string_view description,
                         std::string_view source);
[[nodiscard]] int PICHGV(std::string_view name, std::string_view description,
                         std::string_view source);

// ---- The probability of an event
enum class ProbabilityAs { Probability, LogProbability, ReliabilityIndex };
[[nodiscard]] int PICRPV(std::string_view name, std::string_view description,
                         std::string_view event, ProbabilityAs as);
[[nodiscard]] int PICHPV(std::string_view name, std::string_view description,
                         std::string_view event, ProbabilityAs as);

// ---- The time
[[nodiscard]] int PICRTV(std::string_view name, std::string_view description);
[[nodiscard]] int PICHTV(std::string_view name, std::string_view description);

// ---- A distribution through given points
struct SplineDistribution {
  InputValue lower, upper;
  std::vector<double> fractiles, probabilities;
  std::vector<double> weights;  // one for each point, or none
  enum class Accuracy { Low = 1, Medium = 2, High = 3 } accuracy = Accuracy::Medium;
  bool unimodal = false;
  enum class Tails { Free = 0, Vanishing = 1, Equal = 2 } tails = Tails::Free;
};
[[nodiscard]] int PICRSV(std::string_view name, std::string_view description,
                         const SplineDistribution& spline);
[[nodiscard]] int PICHSV(std::string_view name, std::string_view description,
                         const SplineDistribution& spline);

// ---- Any of them: what the routines above are made of, and fitted distributions
struct VariableDefinition {
  std::string type;            // "CONSTANT", "DISTRIBUTION", "SPLINE DIST", "DISFIT", "FUNCTION",
                               // "GENERATED", "PROBABILITY" or "TIME"
  std::string reference = {};  // the family, the function, or the kind of probability
  int dimension = 1;
  int sequence = 0;              // the number of the input sequence
  InputValues inputs = {};       // of "PROBABILITY" the event
  std::vector<int> fitted = {};  // of "DISFIT": the inputs from 1, fitted ones first
  std::vector<double> fractiles = {}, probabilities = {}, weights = {}, options = {};
  // Of "FUNCTION"; without them a new variable has those of its function, an old one keeps its own.
  std::optional<FunctionOptions> functionOptions = {};
};
[[nodiscard]] int PDCRVR(std::string_view name, std::string_view description,
                         const VariableDefinition& definition);
[[nodiscard]] int PDCHVR(std::string_view name, std::string_view description,
                         const VariableDefinition& definition);

// ---- Reading them back. -1: there is no such variable, -2: it is of another type.

struct FunctionOfVariable {
  std::string function;
  int dimension = 1;
  int arguments = 0;
};
[[nodiscard]] int PIGEFV(std::string_view name, FunctionOfVariable& function);

struct DistributionOfVariable {
  std::string family;
  int dimension = 1;
  int sequence = 0;
};
[[nodiscard]] int PIGEDV(std::string_view name, DistributionOfVariable& distribution);

[[nodiscard]] int PIGEGV(std::string_view name, std::string& source);
[[nodiscard]] int PIGEPV(std::string_view name, ProbabilityAs& as, std::string& event);
[[nodiscard]] int PIGESV(std::string_view name, SplineDistribution& spline);

// ---- Tests; false for noRecord and records of other tables. More of them: engine/basis/finding.h.

bool PIISCV(int record);     // a constant
bool PIISFV(int record);     // a function variable
bool PIISGV(int record);     // a generated distribution
bool PIISEV(int record);     // a generated distribution or the probability of an event
bool PIISRV(int record);     // a random variable
bool hasFamily(int record);  // one whose distribution comes from the library
bool ISVTIM(int record);     // the time
bool ISVPRB(int record);     // the probability of an event
bool ISVFOP(int record);     // has function options of its own

}  // namespace korvelt
