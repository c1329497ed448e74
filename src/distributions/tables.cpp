#include "distributions/tables.h"

#include <algorithm>

#include "base/text.h"
#include "distributions/library_messages.h"
#include "distributions/numbers.h"
#include "distributions/table_rows.h"

namespace korvelt {

namespace {

// Values of a matrix sequence: a triangle and n more.
int matrixCount(int n) { return n + n * (n + 1) / 2; }

struct NumberRange {
  int first;
  int end;
};

NumberRange numbersOf(NumberOf kind) {
  switch (kind) {
    case NumberOf::Family:
      return {family::beta, family::end};
    case NumberOf::Sequence:
      return {sequence::meanDeviation, sequence::end};
    case NumberOf::Parameter:
      return {parameter::argument, parameter::end};
  }
  return {};
}

// The texts of the constraints with the names of their parameters filled in, cut to 60 characters.
std::string constraintText(const ConstraintRow& row) {
  std::string text;
  const int* next = row.parameters.begin();
  for (const char c : row.text)
    if (c == '$')
      text += DISNAM(*next++);
    else
      text += c;
  return text.substr(0, 60);
}

std::string indexed(std::string_view prefix, int i, int j = 0) {
  std::string name(prefix);
  name += std::to_string(i);
  if (j > 0) name += "-" + std::to_string(j);
  return name;
}

}  // namespace

Status DISNUM(NumberOf kind, std::string_view name, int& number) {
  const std::string_view wanted = trimEnd(name.substr(0, 12));
  const auto [first, end] = numbersOf(kind);
  for (int i = first; i < end; ++i) {
    if (CsEqualNc(DISNAM(i), wanted)) {
      number = i;
      return Status::Ok;
    }
  }
  return Status::Failed;
}

std::string_view DISNAM(int number) {
  if (const auto* row = familyRow(number)) return row->name;
  if (const auto* row = sequenceRow(number)) return row->name;
  if (const auto* row = parameterRow(number)) return row->name;
  return {};
}

std::string_view DISTXT(int number) {
  if (const auto* row = familyRow(number)) return row->text;
  if (const auto* row = sequenceRow(number)) return row->text;
  if (const auto* row = parameterRow(number)) return row->text;
  static const std::vector<std::string> constraintTexts = [] {
    std::vector<std::string> texts;
    for (int i = firstConstraint; const auto* row = constraintRow(i); ++i)
      texts.push_back(constraintText(*row));
    return texts;
  }();
  if (!constraintRow(number)) return {};
  return constraintTexts[number - firstConstraint];
}

Status DISDIM(int family, int& dimension) {
  const FamilyRow* row = familyRow(family);
  if (!row) return refuseIllegal(LibraryMessage::IllegalFamily, family, "DISDIM");
  dimension = row->dimension;
  return Status::Ok;
}

Status DISIQ(int family, std::span<const int>& sequences) {
  const FamilyRow* row = familyRow(family);
  if (!row) return refuseIllegal(LibraryMessage::IllegalFamily, family, "DISIQ");
  sequences = row->sequences;
  return Status::Ok;
}

Status DISIQC(int family, int& sequence) {
  const FamilyRow* row = familyRow(family);
  if (!row) return refuseIllegal(LibraryMessage::IllegalFamily, family, "DISIQC");
  sequence = row->computationSequence;
  return Status::Ok;
}

Status DISPM(int sequence, std::span<const int>& parameters) {
  const SequenceRow* row = sequenceRow(sequence);
  if (!row) return refuseIllegal(LibraryMessage::IllegalSequence, sequence, "DISPM");
  parameters = row->parameters;
  return Status::Ok;
}

Status DISNPM(int sequence, int dimension, int& count) {
  const SequenceRow* row = sequenceRow(sequence);
  if (!row) return refuseIllegal(LibraryMessage::IllegalSequence, sequence, "DISNPM");
  if (isMatrixSequence(sequence))
    count = matrixCount(dimension);
  else if (sequence == sequence::splineParameters)
    count = 4 * count + 9;
  else
    count = static_cast<int>(row->parameters.size());
  return Status::Ok;
}

bool isMatrixSequence(int sequence) {
  return sequence == sequence::correlationsDeviationsMeans ||
         sequence == sequence::covariancesMeans || sequence == sequence::choleskyMeans;
}

int matrixDimension(std::size_t count) {
  int n = 0;
  while (static_cast<std::size_t>(matrixCount(n)) < count) ++n;
  return static_cast<std::size_t>(matrixCount(n)) == count ? n : 0;
}

int DISPPO(int sequence, int parameter) {
  std::span<const int> parameters;
  if (DISPM(sequence, parameters) != Status::Ok) return 0;
  const auto found = std::ranges::find(parameters, parameter);
  return found == parameters.end() ? 0 : static_cast<int>(found - parameters.begin()) + 1;
}

std::string DISPNM(int sequence, int dimension, int position) {
  std::span<const int> parameters;
  if (DISPM(sequence, parameters) != Status::Ok || position < 1) return {};
  if (!isMatrixSequence(sequence)) {
    if (position > static_cast<int>(parameters.size())) return {};
    return std::string(DISNAM(parameters[position - 1]));
  }
  // The triangle row by row, for correlations without the diagonal; then what is left.
  const bool correlations = sequence == sequence::correlationsDeviationsMeans;
  const int firstInRow = correlations ? 1 : 0;
  for (int i = 1; i <= dimension; ++i) {
    const int inRow = dimension - i + 1 - firstInRow;
    if (position <= inRow) {
      const std::string_view prefix = correlations                             ? "Corr-"
                                      : sequence == sequence::covariancesMeans ? "Covar-"
                                                                               : "Chol-";
      return indexed(prefix, i, i + firstInRow + position - 1);
    }
    position -= inRow;
  }
  if (correlations) {
    if (position <= dimension) return indexed("StDev-", position);
    position -= dimension;
  }
  return position <= dimension ? indexed("Mean-", position) : std::string();
}

std::vector<std::string> DISLST(int key, int maximum) {
  std::vector<std::string> names;
  if (isMatrixSequence(key)) {
    int dimension = 0;
    while (matrixCount(dimension + 1) <= maximum) ++dimension;
    for (int i = 1; i <= matrixCount(dimension); ++i) names.push_back(DISPNM(key, dimension, i));
    return names;
  }
  const auto add = [&](int number) {
    if (static_cast<int>(names.size()) < maximum) names.emplace_back(DISNAM(number));
  };
  if (key == allFamilies || key == oneDimensionalFamilies) {
    for (int i = family::beta; i < family::end; ++i)
      if (key == allFamilies || familyRow(i)->dimension == 1) add(i);
  } else if (const auto* family = familyRow(key)) {
    std::ranges::for_each(family->sequences, add);
  } else if (const auto* sequence = sequenceRow(key)) {
    std::ranges::for_each(sequence->parameters, add);
  } else if (const auto* constraint = constraintRow(key)) {
    std::ranges::for_each(constraint->parameters, add);
  }
  return names;
}

bool DISPRP(int family, FamilyProperty property) {
  using namespace korvelt::family;
  const auto isOneOf = [&](std::initializer_list<int> families) {
    return std::ranges::find(families, family) != families.end();
  };
  switch (property) {
    case FamilyProperty::DeviationKnown:
      return isOneOf({chiSquare, exponential, maxwell, oneSidedNormal, rayleigh});
    case FamilyProperty::Lower:
      return isOneOf({beta, burr, chiSquare, exponential, gamma, generalizedGamma,
                      generalizedPareto, inverseGauss, lognormal, maxwell, oneSidedNormal, rayleigh,
                      spline, triangle, truncatedNormal, uniform, weibull});
    case FamilyProperty::Upper:
      return isOneOf({beta, spline, triangle, truncatedNormal, uniform});
    case FamilyProperty::Discrete:
      return isOneOf({binomial, poisson});
  }
  return false;
}

}  // namespace korvelt
