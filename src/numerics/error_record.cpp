#include "numerics/error_record.h"

namespace korvelt {

namespace {
NumericalError lastError;
}

void SETERR(std::string_view text, int number) { lastError = {text, number}; }

double withError(double instead, std::string_view text, int number) {
  SETERR(text, number);
  return instead;
}

void ERROFF() { lastError = {}; }

const NumericalError& lastNumericalError() { return lastError; }

}  // namespace korvelt
