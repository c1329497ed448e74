// The last error of a special function: why it gave NaN, infinity or half of the digits. Recording
// one never prints anything, never stops anything and never hinders a later call.
#pragma once

#include <string_view>

namespace korvelt {

struct NumericalError {
  std::string_view text;  // begins with the routine's name; empty: there was no error
  int number = 0;         // tells the errors of one routine apart
};

// Records an error. `text` must be a literal.
void SETERR(std::string_view text, int number);

// The same for a function without a result: returns what takes its place.
double withError(double instead, std::string_view text, int number);

// Forgets the last error.
void ERROFF();

const NumericalError& lastNumericalError();

}  // namespace korvelt
