#include "drawing/colours.h"

#include <vector>

#include "base/keywords.h"
#include "base/messages.h"
#include "drawing/state.h"
#include "graphics/kernel/output.h"

namespace korvelt {
namespace {

struct NamedColour {
  std::string_view name;
  double hue, lightness, saturation;  // degrees with blue at 0; per cent
  operator std::string_view() const { return name; }
};

constexpr NamedColour standard[] = {
    {"BACKGROUND", 0, 0, 0},
    {"ANTI-BACKGROUND", 0, 100, 0},
    {"RED", 120, 50, 100},
    {"GREEN", 240, 50, 100},
    {"BLUE", 0, 50, 100},
    {"CYAN", 300, 50, 100},
    {"MAGENTA", 60, 50, 100},
    {"YELLOW", 180, 50, 100},
    {"ORANGE", 150, 50, 100},
    {"YELLOW-GREEN", 210, 50, 100},
    {"TURQUOISE", 270, 50, 100},
    {"CYAN-BLUE", 330, 50, 100},
    {"VIOLET", 30, 50, 100},
    {"PURPLE", 90, 50, 100},
    {"DARK-GREY", 0, 33, 0},
    {"LIGHT-GREY", 0, 66, 0},
    {"REDDISH-BROWN", 120, 50, 50},
    {"ABSINTHE", 180, 50, 50},
    {"GREYISH-GREEN", 240, 50, 50},
    {"STEEL-GREY", 300, 50, 50},
    {"LAVENDER", 0, 50, 50},
    {"GREYISH-MAGENTA", 60, 50, 50},
    {"DARK-RED", 120, 25, 100},
    {"DARK-GREEN", 240, 25, 100},
    {"DARK-BLUE", 0, 25, 100},
    {"DIM-RED", 120, 75, 100},
    {"DIM-GREEN", 240, 75, 100},
    {"DIM-BLUE", 0, 75, 100},
    {"VERY-DARK-GREY", 0, 14, 0},
    {"MEDIUM-DARK-GREY", 0, 44, 0},
    {"MEDIUM-LIGHT-GREY", 0, 56, 0},
    {"VERY-LIGHT-GREY", 0, 86, 0},
    {"BLACK", 0, 0, 0},
    {"WHITE", 0, 100, 0},
};

constexpr int firstOwn = 2;  // the device keeps its paper and its ink
static_assert(std::size(standard) == firstGrey);

// The colours of numbered objects in turn, and those of each ObjectKind. A screen is black: yellow
// and cyan, which come first there, could hardly be seen on paper. Those of the screen begin with
// seven different pens.
struct UsualColours {
  int cycle[13];
  int ofKind[9];
};
constexpr UsualColours onScreen{{7, 5, 3, 1, 6, 2, 4, 8, 9, 10, 11, 12, 13},
                                {1, 1, 1, 1, 1, 7, 5, 2, 1}};
constexpr UsualColours onPaper{{4, 2, 23, 1, 6, 8, 12, 16, 11, 13, 10, 14, 24},
                               {1, 1, 1, 1, 1, 4, 23, 2, 1}};

const UsualColours& usual() {
  return drawing().isOnPaper && !drawing().hasPens ? onPaper : onScreen;
}

int shown(int colour) { return drawing().hasColour || colour == background ? colour : foreground; }

}  // namespace

std::optional<int> colourNumber(std::string_view name) {
  if (const int position = CsArrAbbrev(standard, name); position >= 0) return position;
  if (CsAbbrev("DEFAULT", name) != Match::None) return usualColour;
  say(Level::Warning, "PVOCOL called with illegal COLOUR:", name);
  return std::nullopt;
}

void loadStandardColours() {
  std::vector<Hls> table;
  for (const NamedColour& colour : std::span(standard).subspan(firstOwn))
    table.push_back({colour.hue - 120, colour.lightness / 100, colour.saturation / 100});
  GXSCHL(firstOwn, table);
}

void loadGreys(int count) {
  constexpr double lightest = 0.86, darkest = 0.14;
  std::vector<Hls> table;
  for (int i = 0; i < count; ++i)
    table.push_back({0, lightest + (darkest - lightest) * i / (count - 1), 0});
  GXSCHL(firstGrey, table);
}

int colourOfKind(int kind, int colour) {
  return shown(colour >= 0 ? colour : usual().ofKind[kind]);
}

int colourOfCurve(int m, int colour) {
  return shown(colour >= 0 ? colour : usual().cycle[(m - 1) % std::size(usual().cycle)]);
}

}  // namespace korvelt
