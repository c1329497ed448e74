// The messages of the distributions. Each says one thing about a family or a parameter; routines
// put them into the message buffer one after the other and then issue them together.
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "base/messages.h"
#include "distributions/distribution.h"

namespace korvelt {

enum class LibraryMessage {
  // About a number that names nothing; the caller adds its routine name with MSGFTX.
  IllegalFamily,
  IllegalSequence,
  IllegalParameter,
  IllegalConstraint,
  IllegalFunction,
  IllegalProbability,
  // About a parameter: its number, its value and the value it is compared with.
  OneParameter,
  MustBeLess,
  MustBeGreater,
  CannotBeLess,
  CannotBeGreater,
  MustBeEqual,
  MustBeUnequal,
  // About a family and a value at which something cannot be computed.
  NoComputationParameters,
  NoValueFromFractile,
  NoValueFromProbability,
  NoDensity,
  NoLower,
  NoUpper,
  NoDensityAndLower,
  NoDensityAndUpper,
  DensityNotAvailable,
  NotOneDimensional
};

// Starts a new line in the message buffer; `number` names the family or parameter.
void DISMSG(LibraryMessage message, int number, double value = 0, double bound = 0);

// The same for a number that is illegal, issued at once as an error of `routine`. Returns 1.
int reportIllegal(LibraryMessage message, int number, std::string_view routine);

// Issues a message about a family and a value, with one line for each value of the sequence.
void reportWithParameters(LibraryMessage message, int family, double value, int sequence,
                          std::span<const double> parameters);
// The same with the computation parameters of a distribution.
void reportWithParameters(LibraryMessage message, const Distribution& distribution, double value);

// Hides what anything below a call has to say, when the caller wants no report.
class Silence {
 public:
  explicit Silence(Report report) {
    if (report == Report::Off) hidden_.emplace(5);
  }

 private:
  std::optional<HiddenMessages> hidden_;
};

// The status of a distribution that was never made or has several dimensions, 3 or 4, with its
// message.
int refuseDimension(const Distribution& distribution, std::string_view routine, Report report);

// 0 for a distribution that was made and has one dimension; otherwise the status above.
inline int checkOneDimensional(const Distribution& distribution, std::string_view routine,
                               Report report) {
  const int family = distribution.family();
  if (family != 0 && family != family::multiNormal) return 0;
  return refuseDimension(distribution, routine, report);
}

}  // namespace korvelt
