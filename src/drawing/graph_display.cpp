#include "drawing/graph_display.h"

#include "database/standard_settings.h"
#include "drawing/displays.h"
#include "drawing/graph.h"
#include "drawing/session.h"
#include "drawing/state.h"
#include "ui/dialogs/dialog_values.h"

namespace korvelt {
namespace {

struct LastPicture {
  std::function<int()> draw;
  int drawing = 0;  // its number
};
LastPicture& lastPicture() {
  static LastPicture picture;
  return picture;
}

}  // namespace

int drawGraph(FunctionRef<int()> contents) {
  const std::string name = get(displaySettings.graph);
  PVKCUR();
  if (PVIDIS(DisplayType::Graph, name) != 0 || PVGSET() != 0 || PVBDRW() != 0) return 1;
  constexpr int firstOwnTitle = 5, lastTitle = 8;  // those before are the person's
  for (int line = firstOwnTitle; line <= lastTitle; ++line) setPVOTIT(line, "");
  int status = 1;
  if (PVBDIS(DisplayType::Graph, name) == 0) {
    status = contents();
    PVEDIS();
  }
  return PVEDRW() == 0 ? status : 1;
}

int showDrawing(std::function<int()> draw) {
  if (const int status = draw()) return status;
  lastPicture() = {std::move(draw), drawing().number};
  return 0;
}

int showPicture(std::function<int()> contents) {
  return showDrawing([contents = std::move(contents)] { return drawGraph(contents); });
}

bool hasLastPicture() { return lastPicture().draw != nullptr; }

int showLastPicture() {
  const int status = lastPicture().draw();
  lastPicture().drawing = drawing().number;
  return status;
}

void forgetLastPicture() { lastPicture() = {}; }

void rememberDisplay(std::string_view callback, std::string_view action, bool succeeded) {
  if (!succeeded || action.starts_with("Plo") || action.starts_with("Ref")) return;
  if (lastPicture().drawing != drawing().number) forgetLastPicture();
  set(displaySettings.origin, callback);
  set(displaySettings.action, action);
  XSSETF("Plot");
}

}  // namespace korvelt
