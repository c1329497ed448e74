#include "distributions/distribution.h"

#include <algorithm>

#include "distributions/constraints.h"
#include "distributions/families.h"
#include "distributions/library_messages.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

bool accepts(int family, int sequence, int computationSequence) {
  std::span<const int> sequences;
  return sequence == computationSequence ||
         (DISIQ(family, sequences) == 0 &&
          std::ranges::find(sequences, sequence) != sequences.end());
}

// The computation parameters from the values of an input sequence.
int compute(const FamilyRoutines& routines, int sequence, std::span<const double> input,
            ValueList& parameters, Report report) {
  int computationSequence = 0;
  if (DISIQC(routines.family, computationSequence) != 0) return 3;
  if (!accepts(routines.family, sequence, computationSequence)) return 2;
  if (const int status = DISIPC(routines.family, sequence, input, report)) return status;
  if (!routines.par) {
    parameters = ValueList(input);
    return 0;
  }
  const int status = routines.par(sequence, input, parameters);
  if (status != 0 || sequence == computationSequence) return status;
  // What the input implies must be as sound as what is given: a kurtosis that comes from central
  // moments, the deviation that comes from a coefficient of variation.
  const std::span<const double> computed = parameters;
  return DISIPC(routines.family, computationSequence,
                computed.first(computed.size() - routines.extras), report);
}

// What a family refuses beyond the bounds and constraints of its parameters.
void explainRefusal(int family, int sequence, std::span<const double> input) {
  std::span<const int> parameters;
  if (DISPM(sequence, parameters) != 0 || parameters.size() != input.size()) return;
  const bool isRelative = std::ranges::count(parameters, parameter::cov) > 0;
  for (std::size_t i = 0; i < input.size(); ++i) {
    const int each = parameters[i];
    if (isRelative && (each == parameter::mean || each == parameter::mu) && input[i] == 0)
      line(DISNAM(each), "cannot be 0 when", DISNAM(parameter::cov), "is specified");
    if (family == family::studentT && each == parameter::degrees && input[i] < 2)
      DISMSG(LibraryMessage::CannotBeLess, each, input[i], 2);
  }
}

}  // namespace

int DISPAR(int family, int sequence, std::span<const double> input, Distribution& distribution,
           Report report) {
  const Silence silence(report);
  const FamilyRoutines* routines = familyRoutines(family);
  if (!routines) {
    reportIllegal(LibraryMessage::IllegalFamily, family, "DISPAR");
    return 3;
  }
  ValueList parameters;
  const int status = compute(*routines, sequence, input, parameters, report);
  if (status == 2) reportIllegal(LibraryMessage::IllegalSequence, sequence, "DISPAR");
  if (status != 0) {
    if (report == Report::On) {
      if (status == 1) explainRefusal(family, sequence, input);
      // A sequence that is not the family's has no values to show.
      reportWithParameters(LibraryMessage::NoComputationParameters, family, 0, sequence,
                           status == 2 ? std::span<const double>() : input);
    }
    return status;
  }

  distribution.family_ = family;
  distribution.routines_ = routines;
  distribution.sequence_ = sequence;
  distribution.input_ = ValueList(input);
  distribution.parameters_ = std::move(parameters);
  distribution.dimension_ = family == family::multiNormal ? matrixDimension(input.size()) : 1;
  distribution.moments_ = {};
  return 0;
}

void DISATR(Distribution& distribution, int extreme) {
  distribution.extreme_ = extreme;
  distribution.moments_ = {};
}

}  // namespace korvelt
