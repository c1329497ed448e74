#include "drawing/view_dialog.h"

#include <algorithm>
#include <array>
#include <optional>

#include "base/held_messages.h"
#include "base/hooks.h"
#include "base/numbers.h"
#include "base/refusal.h"
#include "drawing/state.h"
#include "drawing/view.h"
#include "graphics/drivers/devices.h"
#include "graphics/kernel/output.h"
#include "graphics/kernel/segments.h"
#include "graphics/kernel/workstations.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {
namespace {

using Values = std::array<float, 4>;

struct ViewAction {
  std::string_view name, journal;
  int picks;                                // points that are marked in the picture
  std::vector<std::string_view> items;      // values of the commands' dialog (ViL)
  std::vector<std::string_view> inWindows;  // of the windows' dialog (ViG), where they differ
  Values remembered;                        // the last values fill the dialog again
  bool (*carryOut)(const Values& values);
};

PagePoint first(const Values& v) { return {v[0], v[1]}; }
PagePoint second(const Values& v) { return {v[2], v[3]}; }
SpacePoint vector(const Values& v) { return {v[0], v[1], v[2]}; }

// Turns by an angle about an axis in this direction.
template <TurnAbout axes, int x, int y, int z>
bool turn(const Values& v) {
  return PVWROT(axes, v[0] * SpacePoint{x, y, z});
}

constexpr auto model = TurnAbout::ModelAxes, screen = TurnAbout::ScreenAxes;

ViewAction actions[] = {
    {"Zom+In",
     "XYZOOM IN",
     2,
     {},
     {},
     {},
     [](auto& v) { return PVWZOM(Zoom::In, first(v), second(v)); }},
    {"Zom+Out",
     "XYZOOM OUT",
     2,
     {},
     {},
     {},
     [](auto& v) { return PVWZOM(Zoom::Out, first(v), second(v)); }},
    {"Fra", "FRAME", 0, {}, {}, {}, [](auto&) { return PVWFRA(); }},
    {"Pan", "XYPAN", 2, {}, {}, {}, [](auto& v) { return PVWPAN(first(v), second(v)); }},
    {"Rot+Up", "ROTATE UP", 0, {"AngleU"}, {"AngleUD"}, {10}, turn<screen, -1, 0, 0>},
    {"Rot+Dwn", "ROTATE DOWN", 0, {"AngleD"}, {"AngleUD"}, {10}, turn<screen, 1, 0, 0>},
    {"Rot+Lft", "ROTATE LEFT", 0, {"AngleL"}, {"AngleLR"}, {10}, turn<screen, 0, -1, 0>},
    {"Rot+Rgt", "ROTATE RIGHT", 0, {"AngleR"}, {"AngleLR"}, {10}, turn<screen, 0, 1, 0>},
    {"Rot+Clk", "ROTATE CLOCKWISE", 0, {"AngleC"}, {}, {10}, turn<screen, 0, 0, -1>},
    {"Rot+Xax", "ROTATE X-AXIS", 0, {"AngleX"}, {}, {10}, turn<model, 1, 0, 0>},
    {"Rot+Yax", "ROTATE Y-AXIS", 0, {"AngleY"}, {}, {10}, turn<model, 0, 1, 0>},
    {"Rot+Zax", "ROTATE Z-AXIS", 0, {"AngleZ"}, {}, {10}, turn<model, 0, 0, 1>},
    {"Rot+To",
     "ROTATE TO",
     0,
     {"AngleTX", "AngleTY", "AngleTZ"},
     {},
     {-20, -20, 0},
     [](auto& v) { return turnTo(vector(v)); }},
    {"Pos",
     "POSITION",
     0,
     {"Xpos", "Ypos", "Zpos"},
     {},
     {1, 1, 1},
     [](auto& v) { return lookFrom(vector(v)); }},
    {"XYZ+In",
     "XYZOOM IN",
     0,
     {"IX1", "IY1", "IX2", "IY2"},
     {},
     {},
     [](auto& v) { return PVWZOM(Zoom::In, first(v), second(v)); }},
    {"XYZ+Out",
     "XYZOOM OUT",
     0,
     {"OX1", "OY1", "OX2", "OY2"},
     {},
     {},
     [](auto& v) { return PVWZOM(Zoom::Out, first(v), second(v)); }},
    {"XYP",
     "XYPAN",
     0,
     {"PX1", "PY1", "PX2", "PY2"},
     {},
     {},
     [](auto& v) { return PVWPAN(first(v), second(v)); }},
};

const std::vector<std::string_view>& itemsOf(const ViewAction& action, bool inWindows) {
  return inWindows && !action.inWindows.empty() ? action.inWindows : action.items;
}

// The dialog of one action, or that of all, whose text names none.
void fillDialog(std::string_view text, bool inWindows) {
  for (const ViewAction& action : actions) {
    if (!inWindows && text.find('+' + std::string(action.name) + '+') == text.npos) continue;
    const std::vector<std::string_view>& items = itemsOf(action, inWindows);
    for (std::size_t i = 0; i < items.size(); ++i) XSPREA(items[i], action.remembered[i]);
  }
}

// Marks a place of the page with a small cross.
void mark(PagePoint at) {
  constexpr double half = 0.01;
  const auto draw = [](PagePoint from, PagePoint to) {
    GXPEN3(GXW2VP({from.x, from.y, 0.5}), penUp);
    GXPEN3(GXW2VP({to.x, to.y, 0.5}), penDown);
  };
  GXPSHT();
  GXRSTR();
  GXOPSG(1);
  draw({at.x - half, at.y}, {at.x + half, at.y});
  draw({at.x, at.y - half}, {at.x, at.y + half});
  GXCLSG();
  GXPOPT();
}

// Lets the user mark the points of an action. False when it was cancelled.
bool pickPoints(const ViewAction& action, Values& values) {
  showHeldMessages();
  if (action.name == "Pan")
    line("Pick point to pan from and point to pan to.");
  else
    line("Pick two corners of zoom window.");
  line("Escape leaves the view as it is.");
  const auto shape = action.name == "Pan" ? RubberBand::Shape::Line : RubberBand::Shape::Box;
  std::optional<RubberBand> band;
  for (int k = 0; k < action.picks; ++k) {
    say(Level::Information, "Mark point", k + 1, "of", action.picks, "within graphics display.");
    const std::optional<PagePoint> point = GXRLOC(band);
    if (!point) {
      say(Level::Information, "The view has not been changed.");
      return false;
    }
    mark(*point);
    band = {shape, *point};
    values[2 * k] = static_cast<float>(point->x);
    values[2 * k + 1] = static_cast<float>(point->y);
  }
  return true;
}

std::string journalLine(const ViewAction& action, const Values& values, std::size_t count) {
  std::string text = "VIEW " + std::string(action.journal);
  for (std::size_t i = 0; i < count; ++i) text += ' ' + CSREAT(values[i]);
  return text;
}

}  // namespace

Answer PVVIEW(std::string_view text) {
  return dialogCallback("PVVIEW", text, [](DialogCall& call) {
    const bool inWindows = call.action.starts_with("ViG");
    if (!inWindows && !call.action.starts_with("ViL")) return call.unknownAction();
    if (call.has("+Upd")) {
      fillDialog(call.action, inWindows);
      return Status::Ok;
    }
    const std::string_view rest = call.action.substr(4);
    const auto action =
        std::ranges::find(actions, rest.substr(0, rest.find("+Acc")), &ViewAction::name);
    if (action == std::end(actions)) return call.unknownAction();

    if (!drawing().selected || drawing().selected->type == DisplayType::Graph)
      return refuseAt(Level::Note,
                      "There is no frame in the picture: the view of a graph cannot be changed.");
    Values values = action->remembered;
    const std::vector<std::string_view>& items = itemsOf(*action, inWindows);
    for (std::size_t i = 0; i < items.size(); ++i)
      if (!call.get(items[i], items[i], values[i])) return Status::Failed;
    if (action->picks > 0 && !hooks().canvas())
      return refuseAt(Level::Note,
                      "There is no screen where points can be marked. Type their places.");
    const bool isGivenUp = action->picks > 0 && !pickPoints(*action, values);
    if (!isGivenUp && !action->carryOut(values)) return Status::Failed;
    if (!items.empty()) action->remembered = values;
    XSPTXT("JnlTextReplace",
           isGivenUp ? "" : journalLine(*action, values, items.size() + 2 * action->picks));
    XSPTXT("NextCallback", "DISPLAY_REFRESH");
    XSPTXT("NextAction", "View+Refresh");
    return Status::Ok;
  });
}

}  // namespace korvelt
