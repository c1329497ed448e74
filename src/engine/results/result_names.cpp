#include "engine/results/result_names.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/text.h"
#include "database/directory.h"
#include "engine/basis/schema.h"

namespace korvelt {
namespace {

// Texts that no result has in its name. One that is found is found soon, as many have it.
std::vector<std::string>& missingTexts() {
  static std::vector<std::string> missing;
  static long stamp = -1;
  if (stamp != currentDirectory->stamp()) missing.clear();
  stamp = currentDirectory->stamp();
  return missing;
}

}  // namespace

bool isInResultNames(std::string_view text) {
  if (std::ranges::count(missingTexts(), text) > 0) return false;
  for (const int result : recordsOf(resultRecord))
    if (get(result, resultRecord.key).find(text) != std::string::npos) return true;
  missingTexts().emplace_back(text);
  return false;
}

void noteResultName(std::string_view name) {
  const std::string key = CsUpper(name);
  std::erase_if(missingTexts(),
                [&](const std::string& text) { return key.find(text) != key.npos; });
}

}  // namespace korvelt
