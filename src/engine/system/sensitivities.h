// How the probability of a cut set changes with the parameters of the model, and with a shift of
// each coordinate of V, from which importance factors come. The planes of FORM tell it, also after
// SORM: how curvatures change is left out.
#pragma once

#include "engine/system/cut_set.h"

namespace korvelt {

struct SensitivityChoice {
  bool importance = false;
  std::span<const SensitivityParameter> parameters;
  // Shifted planes also turn, as their limit states bend. Without that importance factors are up to
  // 6 points of 100 off. But where a limit state falls off a cliff, differences show a bend that it
  // doesn't have, and factors would be 30 points off.
  bool staysStraight = false;
};

// Adds the derivatives of ln P to the result of a cut set. Failed: a message tells why.
Status XFSENS(Analysis& analysis, const CutSets::CutSet& set, const SensitivityChoice& choice,
              CutSetResult& cutSet);

// Whether its events depend on an input, directly or through an analysis inside the model.
bool dependsOn(const AnalysisModel& model, const CutSets::CutSet& set, InputPlace place);

// Whether the steps of the parameter studies change anything in an event.
bool isStudied(const AnalysisModel& model, const CutSets& event);

}  // namespace korvelt
