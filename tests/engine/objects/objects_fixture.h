// A model in which variables and events can be made.
#pragma once

#include "engine/functions/function_fixture.h"
#include "engine/objects/assignments.h"
#include "engine/objects/correlations.h"
#include "engine/objects/events.h"
#include "engine/objects/life.h"
#include "engine/objects/points.h"
#include "engine/objects/values.h"
#include "engine/objects/variables.h"

namespace korvelt {

class ObjectTest : public FunctionTest {
 protected:
  static int record(std::string_view variable) { return PDFIRE(ModelObject::Variable, variable); }
  static int event(std::string_view name) { return PDFIRE(ModelObject::Event, name); }

  static Status normal(std::string_view name, const InputValue& mean, const InputValue& deviation) {
    return PICRDV(name, "", "Normal", "Mean-StD", {mean, deviation});
  }

  static std::string labels(std::string_view variable) {
    std::vector<std::string> values;
    EXPECT_EQ(PIFLVL(variable, values), Status::Ok);
    std::string text;
    for (const std::string& each : values) text += (each.empty() ? "?" : each) + " ";
    return text;
  }

  static std::string textOfEvent(std::string_view name) {
    std::string text;
    EXPECT_EQ(PIEVTX(name, text), Status::Ok);
    return text;
  }

  // Whether this was in a message. Long ones go on in a new line.
  bool wasTold(std::string_view part) const {
    constexpr std::string_view newLine = "\n      ";
    std::string all = shown.text();
    for (std::size_t i; (i = all.find(newLine)) != std::string::npos;)
      all.replace(i, newLine.size(), " ");
    return all.find(part) != std::string::npos;
  }

  // How many records there are in the tables that hold objects and what belongs to them: a request
  // that is refused leaves none behind.
  static std::vector<int> counts() {
    std::vector<int> counts;
    for (const Table* table : std::initializer_list<const Table*>{
             &variableRecord, &valueRecord, &eventRecord, &coordinateNameRecord,
             &functionOptionRecord, &correlationRecord, &stepUpdateRecord, &incrementRecord,
             &searchIntervalRecord, &variableStartRecord, &eventStartRecord, &protectionRecord})
      counts.push_back(DSNREC(*table));
    return counts;
  }
};

}  // namespace korvelt
