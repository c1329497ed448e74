// The dialog items in which scatter diagrams of each kind are given and shown.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "envfatigue/data/wave_statistics.h"

namespace korvelt {

inline constexpr std::string_view byProbability = "Probability", byOccurrence = "Occurence";
inline constexpr std::string_view nordenstromLabel = "Nordenstrom";
inline constexpr std::string_view tzDistributions[] = {"Normal", "Log Normal"};

// The columns that describe a cell, then how likely it is.
struct DiagramColumns {
  std::vector<std::string_view> cell;
  std::string_view likelihood;
};

struct DiagramKind {
  std::string_view label, type;
  std::string_view inputIdent;  // says how likely cells are given
  std::string_view shape;       // of a new diagram's spectra
  std::string_view state;       // what the dialog is in while it shows such a diagram
  DiagramColumns probability, occurrence;
};
std::span<const DiagramKind> diagramKinds();

// How the cells of a stored diagram were given; old ones only tell by the sum of what was given.
std::string_view inputOf(const WaveStatisticsData& diagram);

// The parametric model in the parameters of its statistics: items with one number each, and the
// weather data, whose columns stand side by side from `firstRow` on.
struct NordenstromItem {
  std::string_view ident;
  std::size_t parameter;  // counted from 0
  bool isInteger;
};
std::span<const NordenstromItem> nordenstromItems();
namespace nordenstrom {
inline constexpr std::size_t room = 215, rowCount = 3, distribution = 6, firstRow = 15,
                             mostRows = 20;
inline constexpr std::string_view columns[] = {"Tv", "ProTv", "H0", "HcH0", "Gamma"};
}  // namespace nordenstrom

// Fill the dialogs: what new statistics begin with, and the statistics that the item "Name"
// chooses.
void showNewStatistics();
Status showChosenStatistics();

}  // namespace korvelt
