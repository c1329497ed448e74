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
  std::function<Status()> draw;
  int drawing = 0;  // its number
  bool isFollowedByRefusal = false;
};
LastPicture& lastPicture() {
  static LastPicture picture;
  return picture;
}

}  // namespace

Status drawGraph(FunctionRef<Status()> contents) {
  const std::string name = get(displaySettings.graph);
  PVKCUR();
  if (PVIDIS(DisplayType::Graph, name) != Status::Ok || PVGSET() != Status::Ok ||
      PVBDRW() != Status::Ok)
    return Status::Failed;
  constexpr int firstOwnTitle = 5, lastTitle = 8;  // those before are the person's
  for (int line = firstOwnTitle; line <= lastTitle; ++line) setPVOTIT(line, "");
  Status status = Status::Failed;
  if (PVBDIS(DisplayType::Graph, name) == Status::Ok) {
    status = contents();
    PVEDIS();
  }
  return PVEDRW(status);
}

Status showDrawing(std::function<Status()> draw) {
  const Status status = draw();
  if (status == Status::Ok) lastPicture() = {.draw = std::move(draw), .drawing = drawing().number};
  return status;
}

Status showPicture(std::function<Status()> contents) {
  return showDrawing([contents = std::move(contents)] { return drawGraph(contents); });
}

bool hasLastPicture() { return lastPicture().draw != nullptr; }

Status showLastPicture() {
  const Status status = lastPicture().draw();
  lastPicture().drawing = drawing().number;
  return status;
}

void forgetLastPicture() { lastPicture() = {}; }

void rememberDisplay(std::string_view callback, std::string_view action, bool succeeded) {
  if (action.starts_with("Plo") || action.starts_with("Ref")) return;
  if (!succeeded) {
    lastPicture().isFollowedByRefusal = true;
    return;
  }
  if (lastPicture().drawing != drawing().number) forgetLastPicture();
  set(displaySettings.origin, callback);
  set(displaySettings.action, action);
  XSSETF("Plot");
}

bool hasRefusedDisplay() { return lastPicture().isFollowedByRefusal; }

}  // namespace korvelt
