#include "envfatigue/dialogs/lists.h"

#include <algorithm>

#include "base/numbers.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/data/sn_curves.h"
#include "envfatigue/data/wave_directions.h"
#include "envfatigue/data/wave_statistics.h"
#include "envfatigue/dialogs/dialog_parts.h"
#include "ui/dialogs/dialog_callback.h"
#include "ui/dialogs/list_shortcuts.h"

namespace korvelt {
namespace {

using Names = std::vector<std::string>;

Names spreadingsOrNone() {
  Names names = functionNames(functionType::spreadings);
  names.insert(names.begin(), "NONE");
  return names;
}

struct NameList {
  std::string_view ident;
  Names (*names)();
};
constexpr NameList nameLists[] = {
    {"SNCurve", [] { return snCurveNames(SnCurvesOf::Everybody); }},
    {"SNCuser", [] { return snCurveNames(SnCurvesOf::User); }},
    {"WaveStat", [] { return waveStatisticsNames(); }},
    {"WaveScat", [] { return waveStatisticsNames(statisticsType::scatter); }},
    {"WaveSpr", [] { return functionNames(functionType::spreadings); }},
    {"WaveSprN", spreadingsOrNone},
    {"EQDamp", [] { return functionNames(functionType::earthquakeDampings); }},
    {"EQSpec", [] { return functionNames(functionType::earthquakeSpectra); }},
    {"WaveSpec", [] { return functionNames(functionType::wholeSpectra); }}};

struct AngleList {
  std::string_view ident;
  std::vector<double> (*angles)();
};
constexpr AngleList angleLists[] = {{"WaveDirec", EFGFDL}, {"WaveDirD", EFGDDL}};

// Fills an item with what a named list holds. False when there is no such list.
bool offer(std::string_view ident, std::string_view list) {
  const auto names = std::ranges::find(nameLists, list, &NameList::ident);
  const auto angles = std::ranges::find(angleLists, list, &AngleList::ident);
  if (names != std::end(nameLists))
    showTexts(ident, names->names());
  else if (angles != std::end(angleLists))
    showReals(ident, angles->angles());
  else
    return false;
  return true;
}

struct DialogList {
  std::string_view action, ident, list;
};
constexpr DialogList dialogLists[] = {
    {"Ass+WDP+Dir+Fil", "WavDir", "WaveDirec"}, {"Ass+WSS+Nam+Fil", "StaNam", "WaveStat"},
    {"Ass+WSF+Sta+Fil", "StaNam", "WaveStat"},  {"Ass+WSF+Spr+Fil", "SprNam", "WaveSprN"},
    {"Ass+IWa+Dir+Fil", "WavDir", "WaveDirD"},  {"Cha+WSt+Nam+Fil", "Name", "WaveStat"},
    {"Cha+WSF+Nam+Fil", "Name", "WaveSpr"},     {"Del+WaS+Nam+Fil", "Name", "WaveStat"},
    {"Del+Spr+Nam+Fil", "Name", "WaveSpr"},     {"Del+EqS+Nam+Fil", "Name", "EQSpec"},
    {"Del+EqD+Nam+Fil", "Name", "EQDamp"},      {"Dis+SNC+MNm+Fil", "MName", "SNCurve"},
    {"Dis+WSF+Nam+Fil", "Name", "WaveSpr"},     {"Dis+WSP+MNm+Fil", "MName", "WaveSpec"},
    {"Dis+EqS+MNm+Fil", "MName", "EQSpec"},     {"Pri+SNC+Nam+Fil", "Name", "SNCurve"},
    {"Pri+WST+Nam+Fil", "Name", "WaveStat"},    {"Pri+WSF+Nam+Fil", "Name", "WaveSpr"},
    {"Pri+WSP+MNm+Fil", "MName", "WaveSpec"},   {"Pri+WSP+SNm+Fil", "SName", "WaveSpec"},
    {"Pri+EqS+Nam+Fil", "Name", "EQSpec"},      {"Pri+EqD+Nam+Fil", "Name", "EQDamp"}};

}  // namespace

Answer EFCLST(std::string_view action) {
  return dialogCallback("EFCLST", action, [](DialogCall& call) {
    const std::string_view ident = call.action.substr(0, call.action.find('+'));
    return offer(ident, ident) ? Status::Ok : call.unknownAction();
  });
}

void fileDirectionShortcut() {
  const auto find = [](std::string_view typed) -> std::optional<std::string> {
    double angle = 0;
    if (!CsToDbl(typed, angle)) return {};
    for (const double known : EFGFDL())
      if (sameWaveDirection(known, angle, 0.005)) return CsFromDble(known);
    return {};
  };
  fileListShortcut("WaveDirec", {.any = [] { return !EFGFDL().empty(); }, .find = find});
}

bool fillDialogList(std::string_view action) {
  const auto dialog = std::ranges::find(dialogLists, action, &DialogList::action);
  return dialog != std::end(dialogLists) && offer(dialog->ident, dialog->list);
}

}  // namespace korvelt
