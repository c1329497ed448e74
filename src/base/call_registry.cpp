#include "base/call_registry.h"

#include <string>
#include <unordered_map>

#include "base/text.h"

namespace korvelt {
namespace {

// Filled by every start of the program, never emptied: a name filed again is only re-pointed.
std::unordered_map<std::string, Callback>& routines() {
  static std::unordered_map<std::string, Callback> byUpperCaseName;
  return byUpperCaseName;
}

}  // namespace

bool CbRegister(std::string_view name, Callback routine) {
  if (name.empty()) return false;
  routines()[CsUpper(name)] = routine;
  return true;
}

Callback CbAddress(std::string_view name) {
  const auto found = routines().find(CsUpper(name));
  return found == routines().end() ? nullptr : found->second;
}

std::optional<Answer> CbCallByName(std::string_view name, std::string_view action) {
  const Callback routine = CbAddress(name);
  return routine ? std::optional(routine(action)) : std::nullopt;
}

}  // namespace korvelt
