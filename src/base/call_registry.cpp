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

int CbRegister(std::string_view name, Callback routine) {
  if (name.empty()) return 1;
  routines()[CsUpper(name)] = routine;
  return 0;
}

Callback CbAddress(std::string_view name) {
  const auto found = routines().find(CsUpper(name));
  return found == routines().end() ? nullptr : found->second;
}

int CbCallByName(std::string_view name, std::string_view action, int& status) {
  const Callback routine = CbAddress(name);
  if (!routine) return 1;
  status = routine(action);
  return 0;
}

}  // namespace korvelt
