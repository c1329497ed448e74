#include "envfatigue/dialogs/diagram_kinds.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/dialogs/dialog_parts.h"
#include "ui/dialogs/dialog_values.h"

namespace korvelt {
namespace {

const DiagramKind kinds[] = {{"Scatter Diagram",
                              statisticsType::scatter,
                              "Input",
                              piersonMoskowitzName,
                              "ScatDia",
                              {{"ProHs", "ProTz"}, "Prob"},
                              {{"OccHs", "OccTz"}, "Occur"}},
                             {"ISSC Scatter Diagram",
                              statisticsType::isscScatter,
                              "IInput",
                              isscName,
                              "IsscScat",
                              {{"IProHs", "IProT1"}, "IProb"},
                              {{"IOccHs", "IOccT1"}, "IOccur"}},
                             {"All Param Scatter",
                              statisticsType::twoPeakScatter,
                              "InpSpc",
                              "",
                              "AllParScat",
                              {{"PHss", "PTps", "PShs", "PHsw", "PTpw", "PShw"}, "AProb"},
                              {{"OHss", "OTps", "OShs", "OHsw", "OTpw", "OShw"}, "AOcc"}}};

constexpr NordenstromItem items[] = {{"NHs", 4, true},     {"NTz", 5, true},  {"NSD", 7, true},
                                     {"MaxHs", 8, false},  {"AH", 9, false},  {"BH", 10, false},
                                     {"Steep", 11, false}, {"AT", 12, false}, {"BT", 13, false},
                                     {"Cond", 14, false}};

void showNumber(const NordenstromItem& item, double number) {
  if (item.isInteger)
    XSPINT(item.ident, static_cast<int>(std::lround(number)));
  else
    XSPREA(item.ident, static_cast<float>(number));
}

// The dialog shows the panel whose state is set.
void setState(std::string_view state, bool applies) {
  if (applies)
    XSSETS(state);
  else
    XSCLRS(state);
}

void showDiagram(const DiagramKind& kind, const WaveStatisticsData& diagram) {
  const bool isCounted = inputOf(diagram) == byOccurrence;
  const DiagramColumns& idents = isCounted ? kind.occurrence : kind.probability;
  std::vector<std::vector<double>> columns(idents.cell.size());
  std::vector<double> likelihoods;
  std::vector<int> counts;
  const double total = diagram.parameters.size() > 2 ? diagram.parameters[2] : 0;
  for (const SeaStateCell& cell : diagram.cells) {
    columns[0].push_back(cell.hs);
    columns[1].push_back(cell.tz);
    SeaFunction shape;
    if (columns.size() > 2 && EFTFUN(cell.shape, shape) == Status::Ok)
      for (std::size_t i = 2; i < columns.size(); ++i)
        columns[i].push_back(i - 1 < shape.parameters.size() ? shape.parameters[i - 1] : 0);
    likelihoods.push_back(cell.probability);
    counts.push_back(static_cast<int>(std::lround(cell.probability * total)));
  }
  for (std::size_t i = 0; i < columns.size(); ++i) showReals(idents.cell[i], columns[i]);
  if (isCounted)
    XSPIVC(idents.likelihood, counts);
  else
    showReals(idents.likelihood, likelihoods);
  XSPTXT(kind.inputIdent, inputOf(diagram));
  setState("InpProb", !isCounted);
  setState("InpOccu", isCounted);
}

void showNordenstrom(std::vector<double> parameters) {
  parameters.resize(nordenstrom::room);  // a damaged model may have fewer
  for (const NordenstromItem& item : items) showNumber(item, parameters.at(item.parameter));
  XSPTXT("TzDis", tzDistributions[parameters[nordenstrom::distribution] > 0.5 ? 1 : 0]);
  const std::size_t width = std::size(nordenstrom::columns);
  const auto rows = static_cast<std::size_t>(std::lround(parameters[nordenstrom::rowCount]));
  for (std::size_t column = 0; column < width; ++column) {
    std::vector<double> numbers;
    for (std::size_t row = 0; row < std::min(rows, nordenstrom::mostRows); ++row)
      numbers.push_back(parameters.at(nordenstrom::firstRow + row * width + column));
    showReals(nordenstrom::columns[column], numbers);
  }
}

}  // namespace

std::span<const DiagramKind> diagramKinds() { return kinds; }
std::span<const NordenstromItem> nordenstromItems() { return items; }

std::string_view inputOf(const WaveStatisticsData& diagram) {
  if (diagram.input == byProbability || diagram.input == byOccurrence) return diagram.input;
  constexpr double largestProbability = 10;
  const bool isCounted =
      diagram.parameters.size() > 2 && diagram.parameters[2] > largestProbability;
  return isCounted ? byOccurrence : byProbability;
}

void showNewStatistics() {
  XSPTXT("Type", kinds[0].label);
  XSPTXT("Input", byProbability);
  for (const DiagramKind& kind : {kinds[0], kinds[1]}) {
    for (const DiagramColumns& columns : {kind.probability, kind.occurrence}) {
      std::ranges::for_each(columns.cell, XSUNDF);
      XSUNDF(columns.likelihood);
    }
  }
  std::ranges::for_each(nordenstrom::columns, XSUNDF);
  XSPTXT("TzDis", tzDistributions[0]);
  constexpr double usual[] = {11, 20, 3, 21, 1.68, 0.75, 0.143, 2.83, 0.44, 0.12};
  for (std::size_t i = 0; i < std::size(items); ++i) showNumber(items[i], usual[i]);
}

Status showChosenStatistics() {
  std::string name;
  if (!XSGTXT("Name", name)) return Status::Failed;
  if (!waveStatisticsExist(name)) {
    say(Level::Warning, "Wave statistics", name, "does not exists");
    XSNTRY(1);
    return Status::Failed;
  }
  WaveStatisticsData statistics;
  if (readWaveStatistics(name, statistics) != Status::Ok) return Status::Failed;
  XSPTXT("Descr", statistics.description);
  const auto kind = std::ranges::find(kinds, statistics.type, &DiagramKind::type);
  for (const DiagramKind& each : kinds) setState(each.state, each.type == statistics.type);
  setState("NordS", kind == std::end(kinds));
  if (kind != std::end(kinds)) {
    XSPTXT("Type", kind->label);
    showDiagram(*kind, statistics);
  } else {
    XSPTXT("Type", nordenstromLabel);
    showNordenstrom(statistics.parameters);
  }
  return Status::Ok;
}

}  // namespace korvelt
