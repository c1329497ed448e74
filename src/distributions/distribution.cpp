#include "distributions/distribution.h"

#include "distributions/constraints.h"
#include "distributions/families.h"
#include "distributions/library_messages.h"
#include "distributions/tables.h"

namespace korvelt {

namespace {

// The computation parameters from the values of the input sequence.
int convert(const FamilyRoutines& routines, int sequence, std::span<const double> input,
            int computationSequence, ValueList& parameters) {
  if (routines.par) return routines.par(sequence, input, parameters);
  if (sequence != computationSequence) return 2;
  parameters = ValueList(input);
  return 0;
}

}  // namespace

int DISPAR(int family, int sequence, std::span<const double> input, Distribution& distribution,
           Report report) {
  const Silence silence(report);
  const FamilyRoutines* routines = familyRoutines(family);
  if (!routines) {
    reportIllegal(LibraryMessage::illegalFamily, family, "DISPAR");
    return 3;
  }
  int computationSequence = 0;
  int status = DISIQC(family, computationSequence);
  ValueList parameters;
  if (status == 0) status = DISIPC(family, sequence, input, report);
  if (status == 0) {
    status = convert(*routines, sequence, input, computationSequence, parameters);
    if (status == 2) reportIllegal(LibraryMessage::illegalSequence, sequence, "DISPAR");
  }
  // What the input implies must be as sound as what is given: a kurtosis that comes from central
  // moments, the deviation that comes from a coefficient of variation.
  if (status == 0 && sequence != computationSequence) {
    status = DISIPC(family, computationSequence, parameters, report);
  }
  if (status != 0) {
    if (report == Report::on) {
      // A sequence that is not the family's has no values to show.
      reportWithParameters(LibraryMessage::noComputationParameters, family, 0, sequence,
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
