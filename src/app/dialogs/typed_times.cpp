#include "app/dialogs/typed_times.h"

#include <algorithm>

#include "base/messages.h"
#include "base/refusal.h"

namespace korvelt {

bool readTimes(DialogCall& call, std::size_t most, std::vector<double>& times) {
  if (!call.get("Time", "Time points", times)) return false;
  std::ranges::sort(times);
  constexpr double same = 1e-4;
  const auto areSame = [](double first, double second) { return second - first < same; };
  if (times.size() > most)
    line("There may be", most, "time points at most");
  else if (std::ranges::adjacent_find(times, areSame) != times.end())
    line("The time points must be different");
  else
    return true;
  return (void)failed("KRVTIM"), false;
}

}  // namespace korvelt
