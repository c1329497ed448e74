// Models made by an engineer, and what the set-up of an analysis makes of them.
#pragma once

#include <gmock/gmock.h>

#include "engine/model/set_up.h"
#include "engine/objects/objects_fixture.h"

namespace korvelt {

class ModelTest : public ObjectTest {
 protected:
  // The model of an event or, when there is none with this name, of a variable.
  const AnalysisModel& read(std::string_view object, RunType run = RunType::Probability) {
    status = tryToRead(object, run);
    EXPECT_EQ(status, Status::Ok) << shown.text();
    return model;
  }
  Status tryToRead(std::string_view object, RunType run = RunType::Probability) {
    model = {};
    AnalysisOptions options = DROPTS(run);
    change(options);
    const int event = PDFIRE(ModelObject::Event, object);
    return readAnalysisModel({event == noRecord ? record(object) : event, options, studiesToRun()},
                             model);
  }

  int index(std::string_view name) const {
    const auto found = std::ranges::find(model.variables, name, &ModelVariable::name);
    return found == model.variables.end() ? -1 : static_cast<int>(found - model.variables.begin());
  }
  const ModelVariable& variable(std::string_view name) const {
    return model.variables.at(static_cast<std::size_t>(index(name)));
  }
  const Subproblem& system() const {
    return model.subproblems.at(static_cast<std::size_t>(model.system));
  }

  // "A B C"
  std::string names(const std::vector<int>& variables) const {
    std::string text;
    for (const int each : variables)
      text += (text.empty() ? "" : " ") + model.variables.at(static_cast<std::size_t>(each)).name;
    return text;
  }

  AnalysisModel model;
  Status status = Status::Ok;
  std::function<void(AnalysisOptions&)> change = [](AnalysisOptions&) {};
};

}  // namespace korvelt
