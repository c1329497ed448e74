#include "enginedesk/reports/event_texts.h"

#include "base/numbers.h"

namespace korvelt {

std::string definitionOfEvent(const StoredPart& common, int event) {
  const int relation = common.value(item::singleEventRelation, event).value_or(1);
  std::string text = common.value(item::singleEventVariable, event).value_or("");
  text += relation == 1 ? " < " : relation == 2 ? " = " : " > ";
  return text + asText(common.value(item::singleEventThreshold, event).value_or(0));
}

}  // namespace korvelt
