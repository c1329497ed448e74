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

// The same for a number that is illegal, issued at once as an error of `routine`.
void reportIllegal(LibraryMessage message, int number, std::string_view routine);
inline Status refuseIllegal(LibraryMessage message, int number, std::string_view routine) {
  reportIllegal(message, number, routine);
  return Status::Failed;
}

// Issues a message about a family and a value, with one line for each value of the sequence.
void reportWithParameters(LibraryMessage message, int family, double value, int sequence,
                          std::span<const double> parameters);
// The same with the computation parameters of a distribution.
void reportWithParameters(LibraryMessage message, const Distribution& distribution, double value);

// Hides what anything below a call has to say, when the caller wants no report.
class Silence {
 public:
  explicit Silence(Report report) {
    if (report == Report::Off) hidden_.emplace(Hidden::All);
  }

 private:
  std::optional<HiddenMessages> hidden_;
};

// Whether the distribution was made and has one dimension; if not, a message says so.
void reportDimension(const Distribution& distribution, std::string_view routine, Report report);
inline bool isOneDimensional(const Distribution& distribution, std::string_view routine,
                             Report report) {
  const int family = distribution.family();
  const bool isUsable = family != 0 && family != family::multiNormal;
  if (!isUsable) reportDimension(distribution, routine, report);
  return isUsable;
}

}  // namespace korvelt
