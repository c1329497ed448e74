// Variables: created, changed and read by their type. A name has at most 12 characters, a
// description 80.
//
//   if (PICRDV("Load", "Wave load", "Normal", "Mean-StD", {40.0, 8.0}) != Status::Ok) return;
//   if (PICRFV("Margin", "", "Difference", 1, {"Strength", "Load"}) != Status::Ok) return;
//
// Each pair creates a new variable, or makes an existing one what is described here, whatever it
// was before; everything that refers to it stays. When one fails, nothing has been created or
// changed.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/functions/function.h"
#include "engine/objects/values.h"

namespace korvelt {

using InputValues = std::vector<InputValue>;

// ---- A fixed number
Status PICRCV(std::string_view name, std::string_view description, double number);
Status PICHCV(std::string_view name, std::string_view description, double number);

// ---- A distribution of the library, its input sequence and the parameters in this sequence
Status PICRDV(std::string_view name, std::string_view description, std::string_view family,
              std::string_view sequence, const InputValues& parameters, int dimension = 1);
Status PICHDV(std::string_view name, std::string_view description, std::string_view family,
              std::string_view sequence, const InputValues& parameters, int dimension = 1);

// ---- A function of other variables
Status PICRFV(std::string_view name, std::string_view description, std::string_view function,
              int dimension, const InputValues& arguments);
Status PICHFV(std::string_view name, std::string_view description, std::string_view function,
              int dimension, const InputValues& arguments);

// ---- The distribution that another variable turns out to have
Status PICRGV(std::string_view name, std::string_view description, std::string_view source);
Status PICHGV(std::string_view name, std::string_view description, std::string_view source);

// ---- The probability of an event
enum class ProbabilityAs { Probability, LogProbability, ReliabilityIndex };
Status PICRPV(std::string_view name, std::string_view description, std::string_view event,
              ProbabilityAs as);
Status PICHPV(std::string_view name, std::string_view description, std::string_view event,
              ProbabilityAs as);

// ---- The time
Status PICRTV(std::string_view name, std::string_view description);
Status PICHTV(std::string_view name, std::string_view description);

// ---- A distribution through given points
struct SplineDistribution {
  InputValue lower, upper;
  std::vector<double> fractiles, probabilities;
  std::vector<double> weights;  // one for each point, or none
  enum class Accuracy { Low = 1, Medium = 2, High = 3 } accuracy = Accuracy::Medium;
  bool unimodal = false;
  enum class Tails { Free = 0, Vanishing = 1, Equal = 2 } tails = Tails::Free;
};
Status PICRSV(std::string_view name, std::string_view description,
              const SplineDistribution& spline);
Status PICHSV(std::string_view name, std::string_view description,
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
Status PDCRVR(std::string_view name, std::string_view description,
              const VariableDefinition& definition);
Status PDCHVR(std::string_view name, std::string_view description,
              const VariableDefinition& definition);

// ---- Reading them back. They fail where there is no such variable, or it is of another type.

struct FunctionOfVariable {
  std::string function;
  int dimension = 1;
  int arguments = 0;
};
Status PIGEFV(std::string_view name, FunctionOfVariable& function);

struct DistributionOfVariable {
  std::string family;
  int dimension = 1;
  int sequence = 0;
};
Status PIGEDV(std::string_view name, DistributionOfVariable& distribution);

Status PIGEGV(std::string_view name, std::string& source);
Status PIGEPV(std::string_view name, ProbabilityAs& as, std::string& event);
Status PIGESV(std::string_view name, SplineDistribution& spline);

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
