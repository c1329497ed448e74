#include "base/messages.h"
#include "engine/driver/run.h"

namespace korvelt {

Occurrence occurrenceOf(std::string_view event) {
  constexpr int all = 5;
  const HiddenMessages quiet(all);
  std::unique_ptr<Analysis> analysis;
  Occurrence occurrence = Occurrence::Somewhere;
  if (DRPREP(RunType::Probability, PDFIRE(ModelObject::Event, event), analysis) != Status::Ok ||
      analysis->system().problem().events.size() != 1 ||
      findOccurrence(*analysis, 0, occurrence) != Status::Ok)
    return Occurrence::Somewhere;
  return occurrence;
}

}  // namespace korvelt
