// The messages of the distributions. Each says one thing about a family or a parameter; routines
// put them into the message buffer one after the other and then issue them together.
#pragma once

#include <string_view>

namespace korvelt {

enum class LibraryMessage {
  // About a number that names nothing; the caller adds its routine name with MSGFTX.
  illegalFamily,
  illegalSequence,
  illegalParameter,
  illegalConstraint,
  illegalFunction,
  illegalOperator,
  illegalProbability,
  // About a parameter: its number, its value and the value it is compared with.
  oneParameter,
  mustBeLess,
  mustBeGreater,
  cannotBeLess,
  cannotBeGreater,
  mustBeEqual,
  mustBeUnequal,
  // About a family and a value at which something cannot be computed.
  noComputationParameters,
  noValueFromFractile,
  noValueFromProbability,
  noDensity,
  noLower,
  noUpper,
  noDensityAndLower,
  noDensityAndUpper,
  noMean,
  noDeviation,
  noSkewness,
  noKurtosis,
  noMedian,
  densityNotAvailable,
  notOneDimensional
};

// Starts a new line in the message buffer; `number` names the family or parameter.
void DISMSG(LibraryMessage message, int number, double value = 0, double bound = 0);

// The same for a number that is illegal, issued at once as an error of `routine`. Returns 1.
int reportIllegal(LibraryMessage message, int number, std::string_view routine);

}  // namespace korvelt
