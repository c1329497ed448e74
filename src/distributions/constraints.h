// What the parameters of a distribution must obey: bounds of single parameters, and constraints
// between the parameters of an input sequence. A constraint is a function of some of them whose
// value stands in a relation to 0. Some also involve the value of the variable itself, the
// argument.
//
// Fits use the single pieces to keep their search inside the admissible region; everything else
// goes through DISPAR, which checks the whole.
#pragma once

#include <span>

#include "distributions/distribution.h"

namespace korvelt {

// Of a value to 0.
enum class Comparison { Greater = 1, NotLess, Less, NotGreater, Equal, Unequal };

// Whether the value stands in the relation. One that is not a number violates only `Equal`.
bool DISOP(Comparison comparison, double value);

// ---- Bounds of single parameters

enum class BoundKind { None, Lower, Upper, Both, Condition };

struct ParameterBounds {
  BoundKind kind = BoundKind::None;
  double lower = 0;  // also the value of a condition that is not a bound
  Comparison lowerComparison = Comparison::Greater;
  double upper = 0;
  Comparison upperComparison = Comparison::Less;
};

// Fails, with a message, for a number that is no parameter.
Status DISBPM(int parameter, ParameterBounds& bounds);

// Checks the values against the bounds of their parameters, each violation with a message.
Status DISBCK(std::span<const int> parameters, std::span<const double> values);

// ---- Constraints of input sequences

// The number that stands for the argument among the positions below.
inline constexpr int argumentPosition = -1;

struct ConstraintTest {
  int function = 0;
  Comparison comparison = Comparison::Greater;
  bool involvesArgument = false;
};

// These four look up the table, and fail, with a message, for a number that is not in it.

// The constraints of an input sequence.
Status DISCIQ(int sequence, std::span<const int>& constraints);
// The families for which a constraint holds; empty: for all.
Status DISCDI(int constraint, std::span<const int>& families);
Status DISFOX(int constraint, ConstraintTest& test);
// The parameters of a constraint.
Status DISCPM(int constraint, std::span<const int>& parameters);

// Where the parameters of the k-th constraint of a sequence (from 1) stand in it, from 1. Fails
// where it has constraints, but not so many. Without any constraint there are no positions for any
// k.
Status DISCOP(int sequence, int k, std::span<const int>& positions);

// Tests one constraint for the values of a sequence and the argument; `value` is that of its
// function. With a report, a violation issues the constraint's text with the values.
Status DISTOC(int constraint, std::span<const int> positions, std::span<const double> values,
              double argument, double& value, Report report);

// The derivatives of the constraint's function with respect to its parameters in order.
Status DISDFX(int constraint, std::span<const int> positions, std::span<const double> values,
              double argument, std::span<double> gradient);

enum class ConstraintsWith { ParametersOnly = 1, Argument, Any };

// Tests the constraints of a sequence that hold for this family.
Status DISCCK(ConstraintsWith selection, int family, int sequence, std::span<const double> values,
              double argument, Report report);

// The whole check of the values of an input sequence: their number, that they are finite, bounds,
// constraints that involve parameters only, and the matrices of the Multi-Normal family.
Status DISIPC(int family, int sequence, std::span<const double> values, Report report);

// ---- Constraint functions by their number, 1 to 16

// The value at `v`, the constraint's parameters in order. Fails, with a message, for another
// number.
Status DISFU(int function, std::span<const double> v, double& value);
Status DISDFU(int function, std::span<const double> v, std::span<double> gradient);

}  // namespace korvelt
