#include "distributions/constraints.h"

#include <algorithm>
#include <array>
#include <vector>

#include "base/messages.h"
#include "distributions/library_messages.h"
#include "distributions/numbers.h"
#include "distributions/table_rows.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

LibraryMessage violationMessage(Comparison comparison) {
  switch (comparison) {
    case Comparison::Greater:
      return LibraryMessage::MustBeGreater;
    case Comparison::NotLess:
      return LibraryMessage::CannotBeLess;
    case Comparison::Less:
      return LibraryMessage::MustBeLess;
    case Comparison::NotGreater:
      return LibraryMessage::CannotBeGreater;
    case Comparison::Equal:
      return LibraryMessage::MustBeEqual;
    case Comparison::Unequal:
      break;
  }
  return LibraryMessage::MustBeUnequal;
}

// The constraints that belong to a sequence: those whose parameters, but for the argument, are all
// in it.
struct SequenceConstraints {
  NumberList constraints;
  std::vector<NumberList> positions;  // one list for each
};

// False when the sequence doesn't have all parameters.
bool positionsIn(int sequence, const NumberList& parameters, NumberList& positions) {
  for (const int parameter : parameters) {
    const int position =
        parameter == parameter::argument ? argumentPosition : DISPPO(sequence, parameter);
    if (position == 0) return false;
    positions.add(position);
  }
  return true;
}

SequenceConstraints collectConstraints(int sequence) {
  SequenceConstraints result;
  for (int i = firstConstraint; const auto* row = constraintRow(i); ++i) {
    NumberList positions;
    if (row->function == 0 || !positionsIn(sequence, row->parameters, positions)) continue;
    result.constraints.add(i);
    result.positions.push_back(positions);
  }
  return result;
}

// nullptr, with a message, for a number that is no sequence.
const SequenceConstraints* constraintsOf(int sequence, std::string_view routine) {
  static const auto all = [] {
    std::array<SequenceConstraints, sequence::end - sequence::meanDeviation> table;
    for (int i = sequence::meanDeviation; i < sequence::end; ++i)
      table[i - sequence::meanDeviation] = collectConstraints(i);
    return table;
  }();
  if (!sequenceRow(sequence)) {
    reportIllegal(LibraryMessage::IllegalSequence, sequence, routine);
    return nullptr;
  }
  return &all[sequence - sequence::meanDeviation];
}

const ConstraintRow* constraintOrReport(int number, std::string_view routine) {
  const ConstraintRow* row = constraintRow(number);
  if (!row) reportIllegal(LibraryMessage::IllegalConstraint, number, routine);
  return row;
}

bool contains(std::span<const int> numbers, int number) {
  return std::ranges::find(numbers, number) != numbers.end();
}

// The values of a constraint's parameters in order; no constraint has more than four.
std::array<double, 4> valuesAt(std::span<const int> positions, std::span<const double> values,
                               double argument) {
  std::array<double, 4> result{};
  for (std::size_t i = 0; i < positions.size(); ++i)
    result[i] = positions[i] == argumentPosition ? argument : values[positions[i] - 1];
  return result;
}

bool violates(int parameter, double value, double bound, Comparison comparison) {
  if (DISOP(comparison, value - bound) == 0) return false;
  DISMSG(violationMessage(comparison), parameter, value, bound);
  MSGUSE(1);
  return true;
}

}  // namespace

int DISOP(Comparison comparison, double value) {
  bool violated = false;
  switch (comparison) {
    case Comparison::Greater:
      violated = value <= 0;
      break;
    case Comparison::NotLess:
      violated = value < 0;
      break;
    case Comparison::Less:
      violated = value >= 0;
      break;
    case Comparison::NotGreater:
      violated = value > 0;
      break;
    case Comparison::Equal:
      violated = !(value == 0);
      break;
    case Comparison::Unequal:
      violated = value == 0;
      break;
  }
  return violated ? 1 : 0;
}

int DISBPM(int parameter, ParameterBounds& bounds) {
  const ParameterRow* row = parameterRow(parameter);
  if (!row) return reportIllegal(LibraryMessage::IllegalParameter, parameter, "DISBPM");
  bounds = row->bounds;
  return 0;
}

int DISBCK(std::span<const int> parameters, std::span<const double> values) {
  int status = 0;
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    ParameterBounds bounds;
    if (DISBPM(parameters[i], bounds) != 0) return -1;
    const bool hasLower = bounds.kind != BoundKind::None && bounds.kind != BoundKind::Upper;
    const bool hasUpper = bounds.kind == BoundKind::Upper || bounds.kind == BoundKind::Both;
    const bool violated =
        (hasLower && violates(parameters[i], values[i], bounds.lower, bounds.lowerComparison)) ||
        (hasUpper && violates(parameters[i], values[i], bounds.upper, bounds.upperComparison));
    if (violated) status = 1;
  }
  return status;
}

int DISCIQ(int sequence, std::span<const int>& constraints) {
  const SequenceConstraints* found = constraintsOf(sequence, "DISCIQ");
  if (!found) return 1;
  constraints = found->constraints;
  return 0;
}

int DISCDI(int constraint, std::span<const int>& families) {
  const ConstraintRow* row = constraintOrReport(constraint, "DISCDI");
  if (!row) return 1;
  families = row->families;
  return 0;
}

int DISFOX(int constraint, ConstraintTest& test) {
  const ConstraintRow* row = constraintOrReport(constraint, "DISFOX");
  if (!row) return 1;
  test = {row->function, row->comparison, contains(row->parameters, parameter::argument)};
  return 0;
}

int DISCPM(int constraint, std::span<const int>& parameters) {
  const ConstraintRow* row = constraintOrReport(constraint, "DISCPM");
  if (!row) return 1;
  parameters = row->parameters;
  return 0;
}

int DISCOP(int sequence, int k, std::span<const int>& positions) {
  const SequenceConstraints* found = constraintsOf(sequence, "DISCOP");
  if (!found) return 1;
  const int count = static_cast<int>(found->positions.size());
  if (count == 0) {
    positions = {};
    return 0;
  }
  if (k < 1 || k > count) {
    MSGPUT("Illegal value for INSCON in DISCOP, must be <=:$$$$$$$$$");
    MSGFIN(count);
    MSGUSE(5);
    return 2;
  }
  positions = found->positions[k - 1];
  return 0;
}

int DISTOC(int constraint, std::span<const int> positions, std::span<const double> values,
           double argument, double& value, Report report) {
  ConstraintTest test;
  if (DISFOX(constraint, test) != 0) return -1;
  const std::array arguments = valuesAt(positions, values, argument);
  if (DISFU(test.function, arguments, value) != 0) return -2;
  if (DISOP(test.comparison, value) == 0) return 0;
  if (report == Report::On) {
    MSGPUT(DISTXT(constraint));
    std::size_t i = 0;
    for (const int parameter : constraintRow(constraint)->parameters)
      DISMSG(LibraryMessage::OneParameter, parameter, arguments[i++]);
    MSGUSE(1);
  }
  return 1;
}

int DISDFX(int constraint, std::span<const int> positions, std::span<const double> values,
           double argument, std::span<double> gradient) {
  ConstraintTest test;
  if (DISFOX(constraint, test) != 0) return -1;
  return DISDFU(test.function, valuesAt(positions, values, argument), gradient) == 0 ? 0 : -2;
}

int DISCCK(ConstraintsWith selection, int family, int sequence, std::span<const double> values,
           double argument, Report report) {
  const SequenceConstraints* found = constraintsOf(sequence, "DISCCK");
  if (!found) return -1;
  int status = 0;
  std::size_t i = 0;
  for (const int constraint : found->constraints) {
    const NumberList& positions = found->positions[i++];
    const NumberList& families = constraintRow(constraint)->families;
    const bool isSelected =
        selection == ConstraintsWith::Any ||
        (selection == ConstraintsWith::Argument) == contains(positions, argumentPosition);
    const bool holdsForFamily = families.size() == 0 || contains(families, family);
    if (!isSelected || !holdsForFamily) continue;
    double value = 0;
    if (DISTOC(constraint, positions, values, argument, value, report) != 0) status = 1;
  }
  return status;
}

}  // namespace korvelt
