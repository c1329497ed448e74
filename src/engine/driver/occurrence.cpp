#include "base/messages.h"
#include "engine/driver/run.h"

namespace korvelt {

Occurrence occurrenceOf(std::string_view event, LimitStateForm form) {
  const HiddenMessages quiet(Hidden::All);
  AnalysisOptions options = DROPTS(RunType::Probability);
  setMethod(options, AnalysisMethod::Form);
  options.limitStateForm = form;
  std::unique_ptr<Analysis> analysis;
  Occurrence occurrence = Occurrence::Somewhere;
  if (DRPREP({PDFIRE(ModelObject::Event, event), options}, analysis) != Status::Ok ||
      analysis->system().problem().events.size() != 1 ||
      findOccurrence(*analysis, 0, occurrence) != Status::Ok)
    return Occurrence::Somewhere;
  return occurrence;
}

}  // namespace korvelt
