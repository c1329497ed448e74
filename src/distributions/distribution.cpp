#include "distributions/distribution.h"

#include <algorithm>

#include "distributions/constraints.h"
#include "distributions/families.h"
#include "distributions/library_messages.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

bool accepts(int family, int sequence) {
  std::span<const int> sequences;
  int computationSequence = 0;
  return DISIQ(family, sequences) == Status::Ok &&
         DISIQC(family, computationSequence) == Status::Ok &&
         (sequence == computationSequence ||
          std::ranges::find(sequences, sequence) != sequences.end());
}

// The computation parameters from the values of an input sequence.
Status compute(const FamilyRoutines& routines, int sequence, std::span<const double> input,
               ValueList& parameters, Report report) {
  if (DISIPC(routines.family, sequence, input, report) != Status::Ok) return Status::Failed;
  if (!routines.par) {
    parameters = ValueList(input);
    return Status::Ok;
  }
  if (routines.par(sequence, input, parameters) != Status::Ok) return Status::Failed;
  int computationSequence = 0;
  if (DISIQC(routines.family, computationSequence) != Status::Ok) return Status::Failed;
  if (sequence == computationSequence) return Status::Ok;
  // What the input implies must be as sound as what is given: a kurtosis that comes from central
  // moments, the deviation that comes from a coefficient of variation.
  const std::span<const double> computed = parameters;
  return DISIPC(routines.family, computationSequence,
                computed.first(computed.size() - routines.extras), report);
}

// What a family refuses beyond the bounds and constraints of its parameters.
void explainRefusal(int family, int sequence, std::span<const double> input) {
  std::span<const int> parameters;
  if (DISPM(sequence, parameters) != Status::Ok || parameters.size() != input.size()) return;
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

Status DISPAR(int family, int sequence, std::span<const double> input, Distribution& distribution,
              Report report) {
  const Silence silence(report);
  const FamilyRoutines* routines = familyRoutines(family);
  if (!routines) return refuseIllegal(LibraryMessage::IllegalFamily, family, "DISPAR");
  if (!accepts(family, sequence)) {
    reportIllegal(LibraryMessage::IllegalSequence, sequence, "DISPAR");
    // It has no values to show.
    if (report == Report::On)
      reportWithParameters(LibraryMessage::NoComputationParameters, family, 0, sequence, {});
    return Status::Failed;
  }
  ValueList parameters;
  if (compute(*routines, sequence, input, parameters, report) != Status::Ok) {
    if (report == Report::On) {
      explainRefusal(family, sequence, input);
      reportWithParameters(LibraryMessage::NoComputationParameters, family, 0, sequence, input);
    }
    return Status::Failed;
  }

  distribution.family_ = family;
  distribution.routines_ = routines;
  distribution.sequence_ = sequence;
  distribution.input_ = ValueList(input);
  distribution.parameters_ = std::move(parameters);
  distribution.dimension_ = family == family::multiNormal ? matrixDimension(input.size()) : 1;
  distribution.moments_ = {};
  return Status::Ok;
}

void DISATR(Distribution& distribution, int extreme) {
  distribution.extreme_ = extreme;
  distribution.moments_ = {};
}

}  // namespace korvelt
