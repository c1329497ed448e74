// Variables whose distribution is fitted to data. They keep the data and what was asked of the fit,
// so that a person can look at both and fit again; nothing else ever fits them anew.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/fitting/fit.h"

namespace korvelt {

struct VariableFit {
  std::string family, sequence;  // by name
  // One text for each parameter: a number that it keeps; or "FIT", a start value, and bounds behind
  // "L" and "U", such as "FIT 1.5 L1 U4", each of which may be missing.
  std::vector<std::string> parameters;
  FitData data;
  bool isWeighted = false;  // whether the person gave weights, or how often a value was observed
};

// When one fails, nothing has been created or changed. `values` brings the parameters of the fitted
// distribution.
Status PICRFT(std::string_view name, std::string_view description, const VariableFit& fit,
              std::vector<double>& values);
Status PICHFT(std::string_view name, std::string_view description, const VariableFit& fit,
              std::vector<double>& values);

// Also of a plain distribution variable, which then has no data. Texts have at most 25 characters.
Status PIGEFT(std::string_view name, VariableFit& fit);

}  // namespace korvelt
