// The model of one analysis: everything about the analysed event or variable that the methods need,
// read from the records once. It is plain data and does not change after the set-up; a test can
// write one by hand.
//
// V holds independent standard normal coordinates, Z the physical values of all variables. Each
// subproblem has a V and a Z of its own. (The distributions call the value x and its fractile z.)
//
// All indices count from 0 and -1 is none; numbers that people see are one higher.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/functions/definition.h"

namespace korvelt {

// ---- Variables

struct ModelCoordinate {
  int variable = -1;
  int index = 0;
  bool operator==(const ModelCoordinate&) const = default;
};

// An input of a variable: a parameter of its distribution, an argument of its function, the value
// of a constant.
struct InputPlace {
  int variable = -1;
  int input = 0;
  bool operator==(const InputPlace&) const = default;
};

struct ModelInput {
  double value = 0;                       // a number, or the value at the start
  std::optional<ModelCoordinate> source;  // another variable gives it
  bool sensitive = false;                 // sensitivities by it are wanted
};

// A physical value that is given where others follow from V: starting points, and the point of a
// deterministic analysis.
struct GivenValue {
  ModelCoordinate at;
  double z = 0;
};

struct SearchInterval {
  bool normal = false;  // the bounds are standard normal coordinates, not values
  std::optional<double> lower, upper;
};

// Samples of a variable are spread over strata.
struct Strata {
  bool fractiles = false;       // the bounds are values, not probabilities
  std::vector<double> bounds;   // rising
  std::vector<double> weights;  // of the samples below each bound; the first is 0, all add up to 1
};

// The distribution from which samples of a variable are taken instead of its own.
struct SamplingDensity {
  int family = 0, sequence = 0;
  int extreme = 0;
  std::vector<double> input;
};

struct ModelVariable {
  std::string name;
  int record = -1;  // of the variable; -1: the set-up made this one
  int dimension = 1;
  int subproblem = -1;  // the one it belongs to
  int v = -1, z = -1;   // first place in the V (-1: not random) and the Z of its subproblem
  std::vector<ModelInput> inputs;
  std::vector<int> sources;     // all variables it depends on, in calculation order, itself last
  std::vector<int> dependants;  // itself, then all that depend on it, in calculation order

  int group = -1, position = 0;  // of a correlated variable: its Group, and where it stands there
  int derivative = -1;           // the variable that is its derivative in time
  int derivativeOf = -1;         // and back

  // How searches and samples treat a random variable.
  std::vector<GivenValue> start;
  // Only with one coordinate. Nothing happens behind its ends, which are values, as behind those of
  // a length; what a person has assigned only keeps searches in.
  SearchInterval ends, limits;
  std::optional<Strata> strata;
  std::optional<SamplingDensity> sampled;

  // ---- The kinds

  struct Constant {};  // one input

  // One input: when it begins, or in a process the time that the method sets.
  struct Time {};

  // Its inputs are the values of the input sequence; those of a spline distribution go on with the
  // specification of the spline, as PIGEVL gives it.
  struct Distributed {
    int family = 0, sequence = 0;
    int extreme = 0;  // as DISATR takes it
  };

  // Correlated variables, each with its own distribution; together they take a place of their own
  // in V and Z. Members refer to that place, and others refer to the group instead of to a member.
  // Its inputs are the coefficients of the pairs (0,1), (0,2), ..., (1,2), ...
  struct Group {
    std::vector<int> members;
    std::vector<char> ofFractiles;  // per pair: 1 the coefficient is that of the fractiles
  };

  struct Computed {
    int function = -1;  // index into AnalysisModel::functions
  };

  // A variable that is itself an analysis: of the subproblem named here. Its inputs go there:
  // users[i] lists who uses input i.
  struct Inner {
    int subproblem = -1;
    std::vector<std::vector<InputPlace>> users;
  };
  struct Generated : Inner {
    int extreme = 0;  // as that of a distribution
  };
  struct EventProbability : Inner {
    enum class Measure { Probability = 1, LogProbability = 2, ReliabilityIndex = 3 };
    Measure measure = Measure::Probability;
    bool overTime = false;  // of a first passage, in a problem that varies with time
  };

  // The derivative in time of the variable of an event, of its limit state, or the sum of both.
  struct TimeDerivative {
    enum class Of { Value, LimitState, Both } of = Of::Value;
    std::vector<int> sequence;  // through which the time enters, in calculation order
    int terms = 0;              // the last inputs: coordinates of derivatives in time
  };

  // The sum of its inputs. A generated distribution begins with one: of the variable whose
  // distribution it is.
  struct Sum {};

  std::variant<Constant, Time, Distributed, Group, Computed, Generated, EventProbability,
               TimeDerivative, Sum>
      kind;
};

// ---- Events

enum class EventRelation { Less = 1, Equal = 2, Greater = 3 };

// A conditioned event has two parts; an event can belong to both.
struct Membership {
  bool event = true, condition = false;
};

struct SingleEvent {
  std::string name;
  int record = -1;
  ModelCoordinate left;
  EventRelation relation = EventRelation::Less;
  double threshold = 0;
  Membership membership;
  std::vector<GivenValue> start;
  std::optional<ModelCoordinate> measured;  // the variable that was measured, or its error
};

struct CompoundEvent {
  enum class Type { Single = 1, Union = 2, Intersection = 3, Conditioned = 4, Vector = 6 };
  struct Member {
    bool compound = false;
    int index = 0;  // into the compounds, or the events of the system
  };
  std::string name;
  int record = -1;
  Type type = Type::Single;
  std::vector<Member> members;
  Membership membership;
};

// An event as a union of intersections of single events.
struct CutSets {
  enum class Role { Inequality = 1, Equality = 2, Complement = 3 };
  struct Member {
    int event = 0;  // of the system
    Role role = Role::Inequality;
  };
  struct CutSet {
    std::vector<Member> members;  // each event once, ascending
    std::vector<int> variables;   // on which they depend, in calculation order
  };
  std::vector<CutSet> sets;
  bool complement = false;  // a union as one intersection of complements: P is 1 - P(sets[0])
};

// ---- Subproblems

// A nested analysis searches the global event in the outer variables; at every point it analyses
// the system in the inner ones. A generated distribution has variables that nobody else sees.
enum class ProblemKind { GlobalEvent = 1, System = 2, Condition = 3, Generated = 4 };

struct Subproblem {
  ProblemKind kind = ProblemKind::System;
  std::vector<int> order;  // its variables in calculation order
  int vSize = 0, zSize = 0;
  std::vector<SingleEvent> events;  // one for the global event and for a generated distribution
};

// ---- Around the model

struct SensitivityParameter {
  InputPlace place;
  std::optional<double> increment;  // that the user gave
};

struct ParameterStudy {
  InputPlace place;
  std::string description;
  std::vector<double> values;
};

struct ProcessInTime {
  bool continuous = false, discrete = false;
  bool stationary = false;                              // no variable is the time
  int time = -1, start = -1, duration = -1, step = -1;  // variables
  int steps = 0;                                        // of a discrete process

  // What happens to a coordinate from one step to the next.
  struct Recursion {
    ModelCoordinate to, from;
  };
  std::vector<Recursion> recursions;
  std::vector<int> resampled;  // variables that are drawn anew
};

struct DeterministicPoint {
  enum class Kind { MeanBased = 1, Origin = 2, StartingPoint = 3, MedianBased = 4 };
  Kind kind = Kind::Origin;
  struct Entry {
    int variable = -1;      // may be a correlated one
    bool fractile = false;  // the value is a probability in per cent
    double value = 0;
  };
  std::vector<Entry> entries;
  std::vector<ModelCoordinate> reported;
};

// ----

struct AnalysisModel {
  std::vector<ModelVariable> variables;
  FunctionDefinitions functions;
  std::vector<Subproblem> subproblems;
  int system = 0;        // which of them holds the events
  int globalEvent = -1;  // of a nested analysis

  int analysedVariable = -1;             // of an analysis that has no event
  std::vector<CompoundEvent> compounds;  // the first one is analysed
  std::vector<int> compoundOrder;        // members before the events that contain them
  CutSets analysed, conditioning;

  std::vector<SensitivityParameter> sensitivities;
  std::vector<int> importanceGroups;  // per V coordinate of the top problem: 0, or its group from 1
  std::vector<ParameterStudy> studies;  // none, one, or two in all combinations
  ProcessInTime process;
  DeterministicPoint point;

  bool nested() const { return globalEvent >= 0; }
  int top() const { return nested() ? globalEvent : system; }
  bool conditioned() const {
    return !compounds.empty() && compounds[0].type == CompoundEvent::Type::Conditioned;
  }
};

}  // namespace korvelt
