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
  if (DISOP(comparison, value - bound)) return false;
  DISMSG(violationMessage(comparison), parameter, value, bound);
  MSGUSE(Level::Note);
  return true;
}

}  // namespace

bool DISOP(Comparison comparison, double value) {
  switch (comparison) {
    case Comparison::Greater:
      return !(value <= 0);
    case Comparison::NotLess:
      return !(value < 0);
    case Comparison::Less:
      return !(value >= 0);
    case Comparison::NotGreater:
      return !(value > 0);
    case Comparison::Equal:
      return value == 0;
    case Comparison::Unequal:
      break;
  }
  return value != 0;
}

Status DISBPM(int parameter, ParameterBounds& bounds) {
  const ParameterRow* row = parameterRow(parameter);
  if (!row) return refuseIllegal(LibraryMessage::IllegalParameter, parameter, "DISBPM");
  bounds = row->bounds;
  return Status::Ok;
}

Status DISBCK(std::span<const int> parameters, std::span<const double> values) {
  Status status = Status::Ok;
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    ParameterBounds bounds;
    if (DISBPM(parameters[i], bounds) != Status::Ok) return Status::Failed;
    const bool hasLower = bounds.kind != BoundKind::None && bounds.kind != BoundKind::Upper;
    const bool hasUpper = bounds.kind == BoundKind::Upper || bounds.kind == BoundKind::Both;
    const bool violated =
        (hasLower && violates(parameters[i], values[i], bounds.lower, bounds.lowerComparison)) ||
        (hasUpper && violates(parameters[i], values[i], bounds.upper, bounds.upperComparison));
    if (violated) status = Status::Failed;
  }
  return status;
}

Status DISCIQ(int sequence, std::span<const int>& constraints) {
  const SequenceConstraints* found = constraintsOf(sequence, "DISCIQ");
  if (!found) return Status::Failed;
  constraints = found->constraints;
  return Status::Ok;
}

Status DISCDI(int constraint, std::span<const int>& families) {
  const ConstraintRow* row = constraintOrReport(constraint, "DISCDI");
  if (!row) return Status::Failed;
  families = row->families;
  return Status::Ok;
}

Status DISFOX(int constraint, ConstraintTest& test) {
  const ConstraintRow* row = constraintOrReport(constraint, "DISFOX");
  if (!row) return Status::Failed;
  test = {row->function, row->comparison, contains(row->parameters, parameter::argument)};
  return Status::Ok;
}

Status DISCPM(int constraint, std::span<const int>& parameters) {
  const ConstraintRow* row = constraintOrReport(constraint, "DISCPM");
  if (!row) return Status::Failed;
  parameters = row->parameters;
  return Status::Ok;
}

Status DISCOP(int sequence, int k, std::span<const int>& positions) {
  const SequenceConstraints* found = constraintsOf(sequence, "DISCOP");
  if (!found) return Status::Failed;
  const int count = static_cast<int>(found->positions.size());
  if (count == 0) {
    positions = {};
    return Status::Ok;
  }
  if (k < 1 || k > count) {
    fill("Illegal value for INSCON in DISCOP, must be <=:$$$$$$$$$", count);
    MSGUSE(Level::SevereError);
    return Status::Failed;
  }
  positions = found->positions[k - 1];
  return Status::Ok;
}

Status DISTOC(int constraint, std::span<const int> positions, std::span<const double> values,
              double argument, double& value, Report report) {
  ConstraintTest test;
  if (DISFOX(constraint, test) != Status::Ok) return Status::Failed;
  const std::array arguments = valuesAt(positions, values, argument);
  if (DISFU(test.function, arguments, value) != Status::Ok) return Status::Failed;
  if (DISOP(test.comparison, value)) return Status::Ok;
  if (report == Report::On) {
    line(DISTXT(constraint));
    std::size_t i = 0;
    for (const int parameter : constraintRow(constraint)->parameters)
      DISMSG(LibraryMessage::OneParameter, parameter, arguments[i++]);
    MSGUSE(Level::Note);
  }
  return Status::Failed;
}

Status DISDFX(int constraint, std::span<const int> positions, std::span<const double> values,
              double argument, std::span<double> gradient) {
  ConstraintTest test;
  if (DISFOX(constraint, test) != Status::Ok) return Status::Failed;
  return DISDFU(test.function, valuesAt(positions, values, argument), gradient);
}

Status DISCCK(ConstraintsWith selection, int family, int sequence, std::span<const double> values,
              double argument, Report report) {
  const SequenceConstraints* found = constraintsOf(sequence, "DISCCK");
  if (!found) return Status::Failed;
  Status status = Status::Ok;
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
    if (DISTOC(constraint, positions, values, argument, value, report) != Status::Ok)
      status = Status::Failed;
  }
  return status;
}

}  // namespace korvelt
