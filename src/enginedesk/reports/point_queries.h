// Single values for the "Get" commands: design points and sensitivities of the current result, and
// points of an event's model.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/evaluation/analysis.h"

namespace korvelt {

enum class PointSpace {
  X,  // values
  V,  // their standard normal fractiles
  U   // the independent coordinates that these come from: the design point is nearest in them
};

// The coordinates of a variable at the design point of a single event in a cut set (from 1); none
// where the variable has no such coordinates.
Status PIGELP(PointSpace space, const StoredResult& result, int cutSet, std::string_view event,
              std::string_view variable, std::vector<double>& values);

// Computes the values X of coordinates of an event's model from their standard normal fractiles U,
// or back. A coordinate is a variable, or one with a hyphen and a number.
struct NamedCoordinate {
  std::string name;
  double x = 0, u = 0;
};
Status PIXTOU(TargetSpace target, std::string_view event, std::span<NamedCoordinate> coordinates);

// The parameters by which the current result has sensitivities: "X-Mean".
struct SensitivityName {
  std::string text;
  int parameter = 0;  // where the name of the parameter begins in it, from 1; 0: there is none
};
std::vector<SensitivityName> PISNNM(const StoredResult& result);

}  // namespace korvelt
