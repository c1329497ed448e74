// Displays of the engine: distributions, functions, events, importance factors and parameter
// studies. All return 0, or 1 after a message; then the last picture stays the one to plot.
#pragma once

#include <string>
#include <vector>

#include "enginedesk/reports/histograms.h"
#include "enginedesk/reports/result_reports.h"

namespace korvelt {

// ---- Distributions

// The names of what is shown beside variables: of the result, and of distributions with the moments
// of its samples. Case does not matter.
namespace shownDistribution {
inline constexpr std::string_view empirical = "Empirical", meanValueForm = "Mean-V-FORM",
                                  normalFit = "Normal_Fit", hermiteFit = "Hermite_Fit";
}

// Each as a curve. Those that can't be shown are told and left out. `abscissa` says what the values
// are.
Status RPPLDF(DistributionForm form, std::vector<std::string> distributions,
              const StoredResult& result = {}, const std::string& abscissa = "");

// The same of one coordinate of an analysed object with several.
Status RPPLRD(DistributionForm form, std::vector<std::string> distributions,
              const std::string& coordinate, const StoredResult& result);

// A distribution that was fitted to data, or goes through points, with what it was made from.
Status RPPLFT(const std::string& variable);
Status RPPLSP(const std::string& variable);

// ---- Functions

// A function between the arguments `from` and another value of one argument, or of two.
struct ShownFunction {
  std::string name;
  int coordinate = 1;
  std::vector<double> from;
  struct Side {
    int argument = 1;  // from 1
    double to = 0;
  };
  std::vector<Side> sides;                   // one: a curve; two: a surface or contours
  std::optional<ContourLevels> levels = {};  // of contours; nothing: a surface
};
Status RPPLFC(const ShownFunction& function);  // one side
Status RPPLFS(const ShownFunction& function);  // two

// ---- Events, and results

enum class EventLayers { Single = 1, Multiple };
Status RPEVPL(const std::string& event, EventLayers layers);

// A pie for each of these steps of a parameter study; none: of a result without one.
Status RPIMPL(const StoredResult& result, const std::vector<int>& steps);

// Values over all steps: a curve for each, or the first one as a surface over two parameters.
// `coordinate` tells which one of the analysed object they belong to, where it has several.
Status RPPSLP(const StoredResult& result, StudiedItem kind, const std::string& coordinate,
              const StudyColumns& columns);
Status RPPSSF(const StoredResult& result, StudiedItem kind, const std::string& coordinate,
              const StudyColumns& columns);

}  // namespace korvelt
