// The probabilistic model of a fatigue point: the engine's variables and events with which its
// analyses run. Each analysis updates them first, so they follow the point's data.
//
// An analysis may also start from an inspection of the point. Until a repair its model is that of
// the point; from a repair on the weld is a new one. What was observed is the condition of a
// failure then (observations.h).
#pragma once

#include "app/analyses/footprint.h"
#include "app/common/time_points.h"
#include "app/limitstates/function_model.h"
#include "base/status.h"
#include "engine/objects/assignments.h"

namespace korvelt {

constexpr bool isOfCracks(PointAnalysis analysis) {
  return analysis == PointAnalysis::CgLife || analysis == PointAnalysis::CgFailure;
}

// Creates or updates the variable, and for failures the event, of an analysis of a weld; and all on
// which they depend. Leaves message lines about them. Failed after a recorded error.
Status FAPPRB(PointAnalysis analysis, const Weld& weld, CurveUse use = CurveUse::Mean);

// Whether the variable of an analysis has a value where all that is random has its median. Where it
// has none, every search would fail: Failed after a recorded error, with message lines that say
// why.
Status checkAtMedians(PointAnalysis analysis, const Weld& weld);

// The same at the means, where deterministic lives are taken.
Status checkAtMeans(PointAnalysis analysis, const Weld& weld);

// That value; nothing where it has none.
std::optional<double> valueAtMedians(PointAnalysis analysis, const Weld& weld);

// The footprint of an analysis with the data that the weld has now, which the last one may not have
// had.
std::string presentLimitState(PointAnalysis analysis, const Weld& weld,
                              CurveUse use = CurveUse::Mean,
                              MadeFrom inputs = MadeFrom::Distributions);

// That of its life by the SN curve if it had the wall of another weld, as before a repair.
std::string presentSnLife(const Weld& weld, const Weld& withWall);

// The inputs of its limit state; none where some data are missing.
InputValues presentInputs(PointAnalysis analysis, const Weld& weld);

// For an analysis that is repeated for times from the start of the service life, or from an
// inspection, to the end of the service life, or to the next inspection. A negative count goes
// backwards. Failed after a recorded error.
enum class StudyUntil { EndOfLife, NextInspection };
Status FAPPST(const Weld& weld, StudyUntil until, int count, Probability probability,
              std::vector<AssignedStudy>& studies);

// How a weld gets old: from when it was made or repaired to the end of the service life, with its
// geometry, its models and the stress ranges.
Status describeWeld(FunctionModel& model, PointAnalysis analysis, const Weld& weld,
                    CurveUse use = CurveUse::Mean);

}  // namespace korvelt
