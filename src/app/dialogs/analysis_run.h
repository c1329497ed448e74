// How the dialogs of SN and of crack growth analyses start a run.
#pragma once

#include <string>
#include <string_view>

#include "app/analyses/point_runs.h"
#include "app/dialogs/owner.h"
#include "base/status.h"
#include "database/setting_groups.h"

namespace korvelt {

struct AnalysisRoutines {
  std::string kind;           // as messages tell it: "SN"
  std::string_view callback;  // of the dialog
  Status (*failure)(RunMode, const Weld&);
  Status (*lifeTime)(RunMode, const Weld&);
  PointAnalysis failureResult;
  const Setting<bool>& sensitivities;  // of failure analyses
  bool goesOn = false;  // failure analyses: from each later inspection of the point, too
};

// Runs what the dialog asks for: an update of the engine's model, a failure probability or a life.
Status runAnalysis(DialogCall& call, const Weld& weld, const AnalysisRoutines& routines);

}  // namespace korvelt
