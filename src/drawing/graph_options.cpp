// The options of graphs and their curves.
#include <algorithm>

#include "base/messages.h"
#include "drawing/colours.h"
#include "drawing/graph.h"
#include "drawing/state.h"

namespace korvelt {
namespace {

constexpr std::size_t longestTitle = 80, mostTexts = 20, longestText = 26;

template <typename Value>
void setForCurve(std::string_view routine, int curve, Value CurveEntry::*option, Value value) {
  if (lacks(Need::GraphSelected, routine)) return;
  // The latest entry: a curve may stand in the list more than once.
  std::vector<CurveEntry>& entries = selectedGraph().curves;
  const auto entry = std::find_if(entries.rbegin(), entries.rend(),
                                  [curve](const CurveEntry& e) { return e.curve == curve; });
  if (entry != entries.rend()) (*entry).*option = value;
}

// The options of an axis of the selected graph; nullptr without one.
GraphAxis* axisOptions(Axis axis, std::string_view routine) {
  if (lacks(Need::GraphSelected, routine)) return nullptr;
  return &selectedGraph().axes[static_cast<int>(axis)];
}

}  // namespace

void setPVOTYP(int curve, CurveLine line) { setForCurve("PVOTYP", curve, &CurveEntry::line, line); }
void setPVOTYP(int curve, CurveMarker marker) {
  setForCurve("PVOTYP", curve, &CurveEntry::marker, marker);
}
void setPVOTYP(int curve, CurveFill fill) { setForCurve("PVOTYP", curve, &CurveEntry::fill, fill); }

void setPVOCOL(int curve, std::string_view colour) {
  if (const std::optional<int> number = colourNumber(colour))
    setForCurve("PVOCOL", curve, &CurveEntry::colour, *number);
}

std::string PVOTIT(int line) { return line < 1 || line > 8 ? "" : drawing().titles[line - 1]; }

void setPVOTIT(int line, std::string_view text) {
  if (line >= 1 && line <= 8) drawing().titles[line - 1] = text.substr(0, longestTitle);
}

std::string PVOATI(Axis axis) {
  const GraphAxis* const options = axisOptions(axis, "PVOATI");
  return options ? options->title : "";
}

void setPVOATI(Axis axis, std::string_view title) {
  GraphAxis* const options = axisOptions(axis, "PVOATI");
  if (options && !options->titleIsFixed) options->title = title.substr(0, longestTitle);
}

std::optional<AxisLimits> PVOALM(Axis axis) {
  const GraphAxis* const options = axisOptions(axis, "PVOALM");
  return options && options->isFixed ? std::optional(options->limits) : std::nullopt;
}

void setPVOALM(Axis axis, std::optional<AxisLimits> limits) {
  GraphAxis* const options = axisOptions(axis, "PVOALM");
  if (!options) return;
  options->isFixed = limits.has_value();
  if (limits) options->limits = *limits;
}

Spacing PVOASP(Axis axis) {
  const GraphAxis* const options = axisOptions(axis, "PVOASP");
  return options ? options->spacing : Spacing::Linear;
}

void setPVOASP(Axis axis, Spacing spacing) {
  if (GraphAxis* const options = axisOptions(axis, "PVOASP")) options->spacing = spacing;
}

void setPVOGAD(Margins margins) {
  if (!lacks(Need::GraphSelected, "PVOGAD")) selectedGraph().margins = margins;
}

void setPVOLTI(std::string_view legendTitle) {
  if (!lacks(Need::GraphSelected, "PVOLTI"))
    selectedGraph().legendTitle = legendTitle.substr(0, longestTitle);
}

void setPVOPTX(TextList lines) {
  if (lacks(Need::GraphSelected, "PVOPTX")) return;
  std::vector<std::string>& texts = selectedGraph().texts;
  texts.clear();
  for (std::size_t i = 0; i < std::min(lines.size(), mostTexts); ++i)
    texts.emplace_back(lines[i].substr(0, longestText));
}

void setPVOCON(const ContourLevels& levels) {
  if (lacks(Need::GraphSelected, "PVOCON")) return;
  std::vector<CurveEntry>& entries = selectedGraph().curves;
  if (entries.empty()) {
    say(Level::Warning,
        "PVOCON called while no curve is active. Setting of contour levels ignored.");
    return;
  }
  if (!((levels.highest - levels.lowest) * levels.step > 0)) {
    line("PVOCON called with unusable contour levels:");
    line("Min:", levels.lowest, " Max:", levels.highest, " Step:", levels.step);
    line("This setting is ignored.");
    MSGUSE(Level::Warning);
    return;
  }
  entries.back().contours = levels;
}

PieOptions PVOPIE() {
  return lacks(Need::GraphSelected, "PVOPIE") ? PieOptions() : selectedGraph().pie;
}

void setPVOPIE(const PieOptions& options) {
  if (!lacks(Need::GraphSelected, "PVOPIE")) selectedGraph().pie = options;
}

char PVOESC() { return '@'; }

}  // namespace korvelt
