#include "envfatigue/data/wave_climate.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "base/refusal.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/data/wave_directions.h"
#include "envfatigue/data/wave_statistics.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

Status shapeOf(const std::string& name, SpectrumShape& shape) {
  if (!functionExists(name))
    return refuse("Wave spectrum shape with name:", name, "does not exist.");
  SeaFunction function;
  if (EFTFUN(name, function) != Status::Ok) return Status::Failed;
  const std::vector<double>& p = function.parameters;
  if (function.type == functionType::piersonMoskowitz) {
    shape = {};
  } else if (function.type == functionType::generalGamma && p.size() >= 3) {
    shape = {.l = p[1], .n = p[2]};
  } else if (function.type == functionType::jonswap && p.size() >= 4) {
    shape = {.l = 0, .n = 0, .gamma = p[1], .sigmaA = p[2], .sigmaB = p[3]};
  } else {
    line("Wave spectrum shape type:", function.type, "may not be used.");
    return refuse("Use PIERSON-MOSKOWITZ or GENERAL-GAMMA shape.");
  }
  return Status::Ok;
}

// What is missing or unknown leaves the sea long-crested, and a message tells.
WaveSpreading spreadingOf(const std::string& name) {
  const WaveSpreading longCrested{.name = name};
  if (name.empty() || name == "NONE" || name == "$NONE") return longCrested;
  if (!functionExists(name)) {
    line("Wave spreading function:", name, "does not exist.");
    line("Long crested sea is assumed.");
    MSGUSE(Level::Note);
    return longCrested;
  }
  SeaFunction function;
  if (EFTFUN(name, function) != Status::Ok) return longCrested;
  if (function.type == functionType::cosineSpreading && !function.parameters.empty()) {
    return {
        .kind = WaveSpreading::Kind::CosinePower, .name = name, .power = function.parameters[0]};
  }
  if (function.type == functionType::tableSpreading) {
    const double sum = std::reduce(function.ordinates.begin(), function.ordinates.end());
    if (std::abs(sum - 1) > 1e-4) {
      line("The weights of wave spreading function", name, "add up to", sum);
      line("They are divided by their sum.");
      MSGUSE(Level::Note);
    }
    return {.kind = WaveSpreading::Kind::Table,
            .name = name,
            .directions = function.abscissae,
            .weights = function.ordinates};
  }
  fill("Unknown spreading function shape type $$$$$$$$$$$$$$$$", function.type);
  line("Long crested sea assumed");
  MSGUSE(Level::Warning);
  return longCrested;
}

class ClimateReader {
 public:
  explicit ClimateReader(std::span<const UsedStatistics> used) : used_(used) {
    for (const UsedStatistics& statistics : used)
      climate.statistics.push_back({.fit = statistics.fit});
  }

  Status addDirection(double angle) {
    const std::optional<WaveDirectionData> stored = EFGFDR(angle);
    if (!stored) return Status::Failed;
    WaveDirection direction{.angle = angle * degree, .probability = stored->probability};
    if (stored->probability >= leastDirectionProbability &&
        findStatistics(angle, stored->statistics, direction.statistics) != Status::Ok)
      return Status::Failed;
    climate.directions.push_back(direction);
    return Status::Ok;
  }

  WaveClimate climate;

 private:
  Status findStatistics(double angle, const std::string& name, int& index) {
    if (name.empty() || name == "NONE" || name == "$NONE") {
      line("No wave statistics has been assigned");
      return refuse("to wave direction:", angle);
    }
    if (!waveStatisticsExist(name)) return refuse("Wave statistics:", name, "does not exist.");
    const auto statistics = std::ranges::find(used_, name, &UsedStatistics::name);
    if (statistics == used_.end()) {
      line("Probabilistic variables not found");
      return refuse("for Wave statistics:", name);
    }
    index = static_cast<int>(statistics - used_.begin());
    std::vector<ScatterCell>& cells = climate.statistics[index].cells;
    return cells.empty() ? readCells(name, cells) : Status::Ok;
  }

  Status readCells(const std::string& name, std::vector<ScatterCell>& cells) {
    WaveStatisticsData stored;
    if (readWaveStatistics(name, stored) != Status::Ok) return Status::Failed;
    if (stored.type != statisticsType::scatter)
      return refuse("Wave statistics:", name, "is of type:", stored.type + ", must be SCATTER.");
    for (const SeaStateCell& cell : stored.cells) {
      ScatterCell& read = cells.emplace_back(ScatterCell{cell.hs, cell.tz, cell.probability});
      if (indexOfShape(cell.shape, read.shape) != Status::Ok) return Status::Failed;
      read.spreading = indexOfSpreading(cell.spreading);
    }
    return Status::Ok;
  }

  // Shapes and spreadings are read once, whatever the number of cells that have them.
  Status indexOfShape(const std::string& name, int& index) {
    index = static_cast<int>(std::ranges::find(shapes_, name) - shapes_.begin());
    if (index < static_cast<int>(shapes_.size())) return Status::Ok;
    shapes_.push_back(name);
    return shapeOf(name, climate.shapes.emplace_back());
  }

  int indexOfSpreading(const std::string& name) {
    const auto known = std::ranges::find(climate.spreadings, name, &WaveSpreading::name);
    if (known == climate.spreadings.end()) {
      climate.spreadings.push_back(spreadingOf(name));
      return static_cast<int>(climate.spreadings.size()) - 1;
    }
    return static_cast<int>(known - climate.spreadings.begin());
  }

  std::span<const UsedStatistics> used_;
  std::vector<std::string> shapes_;
};

}  // namespace

Status readWaveClimate(std::span<const double> angles, std::span<const UsedStatistics> used,
                       WaveClimate& climate) {
  ClimateReader reader(used);
  for (const double angle : angles)
    if (reader.addDirection(angle) != Status::Ok) return Status::Failed;
  climate = std::move(reader.climate);
  return Status::Ok;
}

}  // namespace korvelt
