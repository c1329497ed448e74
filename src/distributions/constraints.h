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

// 0 when the value stands in the relation; 1 when it doesn't. A value that is not a number violates
// only `Equal`.
[[nodiscard]] int DISOP(Comparison comparison, double value);

// ---- Bounds of single parameters

enum class BoundKind { None, Lower, Upper, Both, Condition };

struct ParameterBounds {
  BoundKind kind = BoundKind::None;
  double lower = 0;  // also the value of a condition that is not a bound
  Comparison lowerComparison = Comparison::Greater;
  double upper = 0;
  Comparison upperComparison = Comparison::Less;
};

// 1, with a message, for a number that is no parameter.
[[nodiscard]] int DISBPM(int parameter, ParameterBounds& bounds);

// Checks the values against the bounds of their parameters, each violation with a message. 0: all
// hold; 1: not all; -1: a number is no parameter.
[[nodiscard]] int DISBCK(std::span<const int> parameters, std::span<const double> values);

// ---- Constraints of input sequences

// The number that stands for the argument among the positions below.
inline constexpr int argumentPosition = -1;

struct ConstraintTest {
  int function = 0;
  Comparison comparison = Comparison::Greater;
  bool involvesArgument = false;
};

// These four look up the table; 1, with a message, for a number that is not in it.

// The constraints of an input sequence.
[[nodiscard]] int DISCIQ(int sequence, std::span<const int>& constraints);
// The families for which a constraint holds; empty: for all.
[[nodiscard]] int DISCDI(int constraint, std::span<const int>& families);
[[nodiscard]] int DISFOX(int constraint, ConstraintTest& test);
// The parameters of a constraint.
[[nodiscard]] int DISCPM(int constraint, std::span<const int>& parameters);

// Where the parameters of the k-th constraint of a sequence (from 1) stand in it, from 1. 2: it has
// constraints, but not so many. Without any constraint there are no positions for any k.
[[nodiscard]] int DISCOP(int sequence, int k, std::span<const int>& positions);

// Tests one constraint for the values of a sequence and the argument; `value` is that of its
// function. 0: it holds; 1: violated; negative: it cannot be tested. With a report, a violation
// issues the constraint's text with the values.
[[nodiscard]] int DISTOC(int constraint, std::span<const int> positions,
                         std::span<const double> values, double argument, double& value,
                         Report report);

// The derivatives of the constraint's function with respect to its parameters in order.
[[nodiscard]] int DISDFX(int constraint, std::span<const int> positions,
                         std::span<const double> values, double argument,
                         std::span<double> gradient);

enum class ConstraintsWith { ParametersOnly = 1, Argument, Any };

// Tests the constraints of a sequence that hold for this family. 0: all hold; 1: not all; -1: the
// sequence is none.
[[nodiscard]] int DISCCK(ConstraintsWith selection, int family, int sequence,
                         std::span<const double> values, double argument, Report report);

// The whole check of the values of an input sequence: their number, that they are finite, bounds,
// constraints that involve parameters only, and the matrices of the Multi-Normal family. 0; 1: a
// violation; 2: no such sequence.
[[nodiscard]] int DISIPC(int family, int sequence, std::span<const double> values, Report report);

// ---- Constraint functions by their number, 1 to 16

// The value at `v`, the constraint's parameters in order. 1, with a message: no such function.
[[nodiscard]] int DISFU(int function, std::span<const double> v, double& value);
[[nodiscard]] int DISDFU(int function, std::span<const double> v, std::span<double> gradient);

}  // namespace korvelt
