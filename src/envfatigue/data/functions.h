// Named functions of the sea: the shapes of wave spectra, the spreading of waves, and the spectra
// and damping of earthquakes. Their names have up to 8 characters. The type says what a function
// is; its first letters give the family.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"

namespace korvelt {

namespace functionType {
// Shapes of the wave spectrum of a sea state. The first parameter counts the functions of a type.
inline constexpr std::string_view piersonMoskowitz = "WAV-SHA-PM";
inline constexpr std::string_view issc = "WAV-SHA-ISSC";
inline constexpr std::string_view jonswap = "WAV-SHA-JONSWAP";     // number, gamma, sigma A and B
inline constexpr std::string_view generalGamma = "WAV-SHA-GAMMA";  // number, L, N
// Number, shape of the swell; height, peak period and shape of the wind sea.
inline constexpr std::string_view ochiHubble = "WAV-SHA-OCHIHUBB";

inline constexpr std::string_view spreadings = "WAV-SPR";
inline constexpr std::string_view cosineSpreading = "WAV-SPR-COS";  // the power
inline constexpr std::string_view tableSpreading = "WAV-SPR-USER";  // number of points

inline constexpr std::string_view wholeSpectra = "WAV-SPC";
inline constexpr std::string_view earthquakeSpectra = "EQU-SPC";
inline constexpr std::string_view earthquakeDampings = "EQU-DMP";
inline constexpr std::string_view constantDamping = "EQU-DMP-CON";  // the share of the critical one
}  // namespace functionType

// Defines their table; at every opening of a model.
void EFTBFU();

struct SeaFunction {
  std::string type{};
  std::array<std::string, 3> texts{};  // description; titles of the abscissa and the ordinate
  std::vector<double> parameters{};
  std::vector<double> abscissae{}, ordinates{};  // of a tabulated function; angles in radians
};

// Whether there is such a function, in this family when one is given.
bool functionExists(std::string_view name, std::string_view family = "");

// All functions of a family; of whole spectra in natural order, S2 before S10.
std::vector<std::string> functionNames(std::string_view family);

// Fail after a message when there is no such function, when a damaged model has lost its
// parameters, or when there is no room for it. Writing creates the function or replaces it.
Status EFTFUN(std::string_view name, SeaFunction& function);
Status setEFTFUN(std::string_view name, const SeaFunction& function);
void deleteFunction(std::string_view name);

// The number for the next function of a type whose first parameter counts them.
int nextFunctionNumber(std::string_view type);

// The shapes without numbers of their own have one function each, which scatter diagrams share.
// Creates it unless it is there.
Status provideOnlyShape(std::string_view type);
inline constexpr std::string_view piersonMoskowitzName = "PDPM1", isscName = "PDIS";

}  // namespace korvelt
