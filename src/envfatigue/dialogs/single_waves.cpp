// How often single waves of given heights occur.
#include <cmath>

#include "base/numbers.h"
#include "base/refusal.h"
#include "base/text.h"
#include "envfatigue/data/wave_directions.h"
#include "envfatigue/dialogs/commands.h"
#include "envfatigue/dialogs/dialog_parts.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {
namespace {

bool readWaves(DialogCall& call, double& angle, SingleWaves& waves) {
  if (EFGDDL().empty()) {
    say(Level::Warning, "No deterministic wave directions exist");
    return false;
  }
  float chosen = 0;
  if (!call.get("WavDir", "Wave direction", chosen)) return false;
  angle = GRR2DP(chosen);
  if (const auto found = readSingleWaves(angle)) {
    waves = *found;
    return true;
  }
  fill("Wave direction $$$$$$$F$$$ does not exist", angle);
  MSGUSE(Level::Warning);
  return false;
}

Status show(const SingleWaves& waves) {
  const bool hasWaves = !waves.occurrences.empty() && waves.occurrences.front() > 0;
  XSPVAL("OccVec", -1);
  XSPTXT("Distr", waves.distribution);
  if (hasWaves)
    XSPREA("Total", static_cast<float>(waves.occurrences.front()));
  else
    XSUNDF("Total");
  showReals("OccVec", hasWaves ? waves.occurrences : std::vector<double>{});
  return Status::Ok;
}

// The number of waves above a height falls evenly, on a logarithmic scale, from all of them at
// height 0 to one at the first height.
std::vector<double> linearOccurrences(double total, const std::vector<double>& heights) {
  std::vector<double> occurrences(heights.size(), 0);
  if (total < 1 || heights.empty()) return occurrences;
  occurrences[0] = total;
  for (std::size_t i = 1; i < heights.size(); ++i)
    occurrences[i] = total - std::pow(total, 1 - heights[i] / heights[0]);
  return occurrences;
}

// Tells every pair that does not descend.
bool descends(const SingleWaves& waves) {
  bool isDescending = true;
  for (std::size_t i = 1; i < waves.occurrences.size(); ++i) {
    if (waves.occurrences[i] < waves.occurrences[i - 1]) continue;
    isDescending = false;
    fill("N (H <= $$$$$$$G$$$ ) = $$$$$$$G$$$ is greater than", waves.heights[i],
         waves.occurrences[i]);
    fill("N (H <= $$$$$$$G$$$ ) = $$$$$$$G$$$", waves.heights[i - 1], waves.occurrences[i - 1]);
    MSGUSE(Level::Warning);
  }
  return isDescending;
}

Status accept(DialogCall& call, double angle, SingleWaves& waves) {
  std::string distribution;
  if (!call.get("Distr", "Distribution", distribution)) return Status::Failed;
  waves.distribution = CsUpper(distribution);
  if (waves.distribution == "LINEAR") {
    float total = 0;
    if (!call.get("Total", "Total number of waves", total)) return Status::Failed;
    if (!waves.heights.empty() && waves.heights[0] <= 0)
      return refuseNow("The first wave height must be positive. It is", waves.heights[0]);
    waves.occurrences = linearOccurrences(GRR2DP(total), waves.heights);
  } else if (waves.distribution == "PIECEWISE") {
    (void)getColumn("OccVec", waves.occurrences);  // its length is checked here
    if (waves.occurrences.size() != waves.heights.size())
      return refuseNow("There are", waves.heights.size(), "wave heights and",
                       waves.occurrences.size(), "numbers of waves");
    if (!descends(waves)) {
      fill("Wave direction $$$$$F$$ is NOT updated since occurrences not descending.", angle);
      line("Cumulative distribution must be specified.");
      MSGUSE(Level::Note);
      return Status::Failed;
    }
  } else {
    return refuseNow("Waves cannot have the distribution", distribution);
  }
  writeSingleWaves(angle, waves);
  fill("Wave direction $$$$$$$F$$ updated", angle);
  MSGUSE(Level::Information);
  return Status::Ok;
}

}  // namespace

Answer EFAINW(std::string_view action) {
  return dialogCallback("EFAINW", action, [](DialogCall& call) {
    if (call.action == "Ass+IWa+Upd") {
      XSPVAL("OccVec", 0);
      return Status::Ok;
    }
    double angle = 0;
    SingleWaves waves;
    if (!readWaves(call, angle, waves)) return Status::Failed;
    if (call.has("+Acc")) return accept(call, angle, waves);
    if (call.has("+Dir+Upd")) return show(waves);
    if (!call.has("+Occ+Fil")) return call.unknownAction();
    std::vector<std::string> prompts;
    for (const double height : waves.heights)
      prompts.push_back("Number of waves with H <= " + CSDBLT(height, 3, 10));
    XSPTVC("OccVec", prompts);
    return Status::Ok;
  });
}

}  // namespace korvelt
