// Routines filed under names, so that a menu or dialog description and other modules can call
// them. A filed routine gets a text: a dialog's action, or a name. Names compare without regard to
// case.
#pragma once

#include <optional>
#include <string_view>

namespace korvelt {

// What a filed routine answers. Any other number counts as not done.
enum class Answer {
  Done = 0,
  Refused = 1,  // a dialog stays open
  EndProgram = -1
};

using Callback = Answer (*)(std::string_view action);

// Files a routine; filing a name again replaces its routine. False when there is no name.
bool CbRegister(std::string_view name, Callback routine);

// The routine filed under the name; nullptr when there is none.
Callback CbAddress(std::string_view name);

// Calls the routine filed under the name. Nothing when none is.
std::optional<Answer> CbCallByName(std::string_view name, std::string_view action);

}  // namespace korvelt
