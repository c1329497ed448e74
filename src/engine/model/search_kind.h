#pragma once

#include "engine/basis/options.h"
#include "engine/model/analysis_model.h"

namespace korvelt {

// Which set of search options a subproblem has. That of the system is the usual one, unless the
// analysis is nested.
inline SearchKind searchKindOf(const AnalysisModel& model, int subproblem) {
  switch (model.subproblems[static_cast<std::size_t>(subproblem)].kind) {
    case ProblemKind::GlobalEvent:
      return SearchKind::Global;
    case ProblemKind::Generated:
      return SearchKind::Generated;
    case ProblemKind::System:
    case ProblemKind::Condition:
      break;
  }
  return model.nested() ? SearchKind::System : SearchKind::Plain;
}

}  // namespace korvelt
