// The functions of the application: the sub-library "KORVELT" of the engine. Each is a limit state
// of a fatigue point or of an inspection, made of groups of inputs (inputs.h) and a formula of
// physics/.
#pragma once

#include <string_view>

#include "app/limitstates/inputs.h"

namespace korvelt {

namespace libraryName {
inline constexpr std::string_view snFailure = "KRV-SNFail";
inline constexpr std::string_view snLife = "KRV-SNLife";
inline constexpr std::string_view stressFit = "KRV-StresFit";
inline constexpr std::string_view crackFailure = "KRV-CGFail";
inline constexpr std::string_view crackLife = "KRV-CGLife";
}  // namespace libraryName

// Files the sub-library; once, at the start of the program.
void fileFunctionLibrary();

// The inputs that one of them has with these options, or with the defaults.
InputLists inputsOf(std::string_view function, const FunctionOptions& options = {});

}  // namespace korvelt
