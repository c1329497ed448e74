#include "ui/tokens/words.h"

#include <algorithm>

#include "base/keywords.h"
#include "base/text.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"

namespace korvelt {

std::string QuWordNorm(std::string_view label) {
  std::string word(CsTrim(label));
  std::replace(word.begin(), word.end(), ' ', '-');
  return word;
}

std::string QuWordUpper(std::string_view label) { return CsUpper(QuWordNorm(label)); }

Strings QuWordList(std::string_view pattern, const Strings& names) {
  if (pattern.empty()) return names;
  Strings matching;
  for (const std::string& name : names)
    if (CsMatch(name, pattern)) matching.push_back(name);
  return matching;
}

void QuWordListShow(const Strings& names, std::string_view pattern) {
  if (names.empty() && !pattern.empty())
    QuHelpLine("There is no item matching or starting with: " + std::string(pattern));
  else
    QuMsgColumns(names);
}

}  // namespace korvelt
