// When a process begins, how long it lasts, and the step of a discrete one.
#pragma once

#include <optional>

#include "engine/model/draft.h"

namespace korvelt {

struct ProcessTimes {
  std::optional<StoredValue> start, duration, step;
};

// Those that the engineer assigned and that this analysis uses; none without a process.
ProcessTimes processTimes(Draft& draft);

// The value of a time variable in an analysis without a process.
std::optional<StoredValue> startWithoutProcess(int timeVariable);

// How many points of a discrete process are recorded. Failed, after a message: it has no such
// steps.
Status countPoints(double duration, double step, int& points);

// As the input of a variable. A variable that gives it must be in the draft.
ModelInput timeInput(const Draft& draft, const StoredValue& time);

}  // namespace korvelt
