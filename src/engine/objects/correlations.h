// Correlations between variables with one coordinate. A coefficient is entered as that of the
// values ("BASIC") or of their standard normal fractiles ("NORMALIZED"); the other one follows.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "distributions/correlation.h"
#include "engine/objects/values.h"

namespace korvelt {

// Gives every pair of these variables the coefficient. Fails when some could not have it; messages
// name them.
Status PIASCO(const std::vector<std::string>& variables, CorrelationOf entered,
              const InputValue& coefficient);

// Takes the correlations between these variables away, whatever they are by now.
Status removeCorrelations(const std::vector<std::string>& variables);

// A correlation as it was entered. It outlives that one of its variables becomes something that
// cannot be correlated, and holds again when that changes back.
struct VariableCorrelation {
  int record = noRecord;
  int first = noRecord, second = noRecord;  // variables
  CorrelationOf entered = CorrelationOf::Values;
  InputValue coefficient;
};
std::vector<VariableCorrelation> correlationsOf(int variable);

// The correlation of two variables with both forms of its coefficient, where they can be computed.
// False: they have none.
struct CorrelationForms : VariableCorrelation {
  std::optional<double> ofValues, ofFractiles;
};
[[nodiscard]] bool PIGECR(std::string_view first, std::string_view second,
                          CorrelationForms& correlation);

// Whether a variable can be correlated.
bool PICO1D(int variable);

}  // namespace korvelt
