// What the runs of all analyses of fatigue points have in common.
#pragma once

#include <string>
#include <string_view>

#include "app/common/temporary_settings.h"
#include "app/tables/welds.h"
#include "engine/driver/run.h"

namespace korvelt {

enum class RunMode { Probabilistic, Deterministic, OnlyUpdate };

// The level of the messages about the variables and events of a point.
inline constexpr int informOfModel = 9;

// Has the engine use what the engineer has chosen for these analyses.
struct ChosenAnalysis {
  std::string method;
  bool importance, sensitivities;
};
void chooseMethod(TemporarySettings& settings, const ChosenAnalysis& chosen);

// Has the engine use FORM and compute nothing beside the probability: for searches, which run many
// analyses.
void chooseOnlyForm(TemporarySettings& settings);

// "of fatigue point W1", or "from inspection I1".
std::string analysedFrom(const Weld& weld, std::string_view ofPoint);

// Stores the current result, with the settings of the analysis, under the name of what was
// analysed, and tells.
[[nodiscard]] int saveResult(const std::string& name, const std::string& description);

// While it lives, an analysis may change the form of the limit states.
class UsualLimitStateForm {
 public:
  UsualLimitStateForm();
  ~UsualLimitStateForm();
  UsualLimitStateForm(const UsualLimitStateForm&) = delete;
  UsualLimitStateForm& operator=(const UsualLimitStateForm&) = delete;
};

// Where the search fails with one form of the limit state, it may succeed with the other. Returns
// the status of the run.
[[nodiscard]] int runWithEitherForm(const AnalysisRequest& request);

// For those whose welds never fail, or at once.
inline constexpr std::string_view askForUnits = "Do all lengths and stresses have the same units?";

// Leaves message lines when a weld holds, or has failed, whatever values its variables have: then
// no analysis finds a probability.
void tellCertainty(const std::string& failure, const Weld& weld);

// Runs an analysis and stores its result so. Not 0: the status of the run.
[[nodiscard]] int runAndSave(RunType run, ModelObject kind, const std::string& name,
                             const std::string& description);

// The same for the time until failure: its distribution, or its value at the means of all others.
[[nodiscard]] int runLife(RunMode mode, const std::string& variable,
                          const std::string& description);

}  // namespace korvelt
