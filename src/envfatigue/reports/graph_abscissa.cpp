#include "envfatigue/reports/graph_abscissa.h"

#include <algorithm>
#include <numbers>

#include "envfatigue/data/environment.h"
#include "physics/sea/wave_number.h"

namespace korvelt {
namespace {

using Abscissa = SeaSettings::Abscissa;

}  // namespace

void EFCAXS(double depth, std::vector<double>& frequencies,
            std::initializer_list<std::vector<double>*> ordinates) {
  const Abscissa abscissa = get(seaSettings.abscissa);
  if (abscissa != Abscissa::Period && abscissa != Abscissa::WaveLength) return;
  const auto firstWave = std::ranges::find_if(frequencies, [](double omega) { return omega > 0; });
  const auto still = firstWave - frequencies.begin();
  frequencies.erase(frequencies.begin(), firstWave);
  const double gravity = get(seaSettings.gravity);
  for (double& x : frequencies)
    x = 2 * std::numbers::pi / (abscissa == Abscissa::Period ? x : EFWNUM(x, gravity, depth));
  std::ranges::reverse(frequencies);
  for (std::vector<double>* values : ordinates) {
    values->erase(values->begin(), values->begin() + still);
    std::ranges::reverse(*values);
  }
}

std::string abscissaTitle(const std::string& ofFrequencies) {
  switch (get(seaSettings.abscissa)) {
    case Abscissa::Period:
      return "Wave period (seconds)";
    case Abscissa::WaveLength:
      return "Wave length (m)";
    default:
      return ofFrequencies;
  }
}

}  // namespace korvelt
