// The long-term sea at the site: scatter diagrams, whose cells tell how likely each sea state is,
// and parametric models of wave height and period. Their names have up to 8 characters.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"

namespace korvelt {

namespace statisticsType {
inline constexpr std::string_view scatter = "SCATTER";
inline constexpr std::string_view isscScatter = "ISSC-SCATTER";          // with mean periods
inline constexpr std::string_view twoPeakScatter = "ALL-PARAM-SCATTER";  // swell and wind sea
inline constexpr std::string_view nordenstrom = "NORDENSTROM";
}  // namespace statisticsType

// Defines their table; at every opening of a model.
void EFTBWS();

// Significant height and period, in m and s; of two peaks those of the swell. The period is the
// zero up-crossing period, the mean or the peak period, as the type of the diagram says.
struct SeaStateCell {
  double hs = 0, tz = 0;
  double probability = 0;
  std::string shape{};             // the function that gives the spectrum its shape
  std::string spreading = "NONE";  // the function that spreads the waves
};

struct WaveStatisticsData {
  std::string type{}, description{};
  std::string input{};     // how the engineer gives the cells: "Probability" or "Occurence"
  std::string spectrum{};  // of two-peak diagrams
  // Of a diagram: how many different heights and periods it has, and the sum of what was given.
  std::vector<double> parameters{};
  std::vector<SeaStateCell> cells{};
};

bool waveStatisticsExist(std::string_view name);

// All of them, or those whose type begins so.
std::vector<std::string> waveStatisticsNames(std::string_view type = "");

// Fail after a message when there are none of that name, or no room. Writing creates the statistics
// or replaces them.
Status readWaveStatistics(std::string_view name, WaveStatisticsData& statistics);
Status writeWaveStatistics(std::string_view name, const WaveStatisticsData& statistics);
void deleteWaveStatistics(std::string_view name);

}  // namespace korvelt
