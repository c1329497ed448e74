// How likely an event is that needs no design point: that a weld has failed by some time. The plane
// at the nearest point tells it or, where that would mislead, an integral over lines does.
//
// Such a probability never falls with time, but plane and integral differ a little. So the first
// step of a parameter study, which is one of times, chooses for all, after a look at two others.
// Only where the point of a later step is in doubt, the integral takes over there.
#pragma once

#include "engine/system/cut_set.h"

namespace korvelt {

// Finds the planes of the present step and, where the integral serves, ln P. `last` is the result
// of the step before; nullptr: there is none. Failed: neither serves. Nothing is told; who looks
// for the planes again hears why.
Status findPlaneOrIntegral(Analysis& analysis, const CutSets::CutSet& set, NearestPoint point,
                           const CutSetResult* last, CutSetResult& result,
                           std::optional<double>& log);

// Searches and lines tell places only so well. Where the probability falls by so little, at most a
// twentieth, that it is for this alone, it stays as it was.
void keepFromFalling(const Analysis& analysis, const CutSetResult& last, CutSetResult& result);

}  // namespace korvelt
