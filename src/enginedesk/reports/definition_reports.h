// Prints of what the engineer has defined: variables, events, correlations, functions, starting
// points and parameter studies.
//
// They fail when an object could not be printed, after a message for each. A person who stops the
// output ends a report; that is no failure.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"

namespace korvelt {

Status RPVARS(const std::vector<std::string>& variables);
Status RPEVNT(const std::vector<std::string>& events);

// The correlations between variables; of a single one those with all others.
Status RPCORR(const std::vector<std::string>& variables);

// At which a distribution is shown when no others are asked for.
inline constexpr double usualProbabilities[] = {0.001, 0.01, 0.05, 0.1,  0.15, 0.2,  0.25,
                                                0.3,   0.4,  0.5,  0.6,  0.7,  0.75, 0.8,
                                                0.85,  0.9,  0.95, 0.99, 0.999};

// Where the values, probabilities and densities of a distribution are printed.
struct DistributionPoints {
  enum class Given {
    UsualProbabilities,
    Steps,          // so many, even on the scale of normal fractiles
    Samples,        // every value of a simulation
    Probabilities,  // these
    Values          // these
  } given = Given::UsualProbabilities;
  int steps = 0;
  std::vector<double> points = {};
};
Status RPDIST(const std::string& variable, const DistributionPoints& points);

// ---- Functions

Status RPFLIB(const std::vector<std::string>& subLibraries);
Status RPFDES(const std::vector<std::string>& functions);
Status RPFFOR(const std::vector<std::string>& formulas);
Status RPFRSU(const std::vector<std::string>& responseSurfaces);

// A function at one point: its values, or its derivatives too.
Status RPFVAL(const std::string& function, int coordinates, const std::vector<double>& arguments);
enum class DerivativesBy { Differences, Formulas, Both };
Status RPFGRD(DerivativesBy way, const std::string& function, int coordinates,
              const std::vector<double>& arguments);

// ---- What analyses start from

Status RPSPVR(const std::vector<std::string>& variables);
Status RPSPEV(const std::vector<std::string>& events);
Status RPPSTD();  // the parameter study

}  // namespace korvelt
