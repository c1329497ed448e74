#include <algorithm>

#include "app/dialogs/frame.h"
#include "app/reports/frame_display.h"
#include "app/structure/imported_model.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "database/standard_settings.h"
#include "drawing/displays.h"
#include "drawing/graph_display.h"
#include "drawing/session.h"
#include "drawing/view.h"
#include "frame/display/frame_display.h"
#include "ui/dialogs/dialog_callback.h"

namespace korvelt {
namespace {

constexpr std::string_view displayName = "IMD 3D";

// What is drawn, also when the display is repeated.
struct FrameSelection {
  enum class What { Nothing, Members, Joints, Superelement } what = What::Nothing;
  std::string selector{};
};
FrameSelection drawn;

FrameSelection::What whatOf(const DialogCall& call) {
  using enum FrameSelection::What;
  return call.has("+Sup+")   ? Superelement
         : call.has("+Jnt+") ? Joints
         : call.has("+Mem+") ? Members
                             : Nothing;
}

bool readSelection(DialogCall& call, FrameSelection& selection) {
  selection = {whatOf(call), "ALL"};
  if (selection.what == FrameSelection::What::Superelement) return true;
  const bool areJoints = selection.what == FrameSelection::What::Joints;
  std::string type;
  if (!call.get("Type", "Selection", type)) return false;
  if (type.starts_with("One"))
    return call.get("Name", areJoints ? "Joint name" : "Member name", selection.selector);
  return !type.starts_with("Set") ||
         call.get("Set", areJoints ? "Joint set" : "Member set", selection.selector);
}

// The display shows the whole frame until the person changes the view. A results file without a
// frame may be another one than before.
Status prepareDisplay() {
  static bool isNew = true;
  const bool hasFrame = IMDCHK(FrameFact::HasFrame);
  if (isNew && PVNDIS(DisplayType::View3D, displayName) != Status::Ok) return Status::Failed;
  if (!isNew && hasFrame) return Status::Ok;
  isNew = false;
  const std::vector<std::array<float, 3>> places = hasFrame ? placesOfJoints() : placesOfNodes();
  const FrameBox box = FGTBOX(places);
  if (box.empty) return Status::Ok;
  if (PVGSET() != Status::Ok) return Status::Failed;  // the first selection looks from the eye
  // The window of a selected display cannot be changed.
  if (PVSDIS(DisplayType::Graph, get(displaySettings.graph)) != Status::Ok) return Status::Failed;
  const double half = roomForLabels * box.halfSize;
  const auto range = [&](int k) { return Range{box.centre[k] - half, box.centre[k] + half}; };
  if (PVSWIN(DisplayType::View3D, displayName, {range(0), range(1), range(2)}) != Status::Ok ||
      PVSDIS(DisplayType::View3D, displayName) != Status::Ok)
    return Status::Failed;
  std::vector<SpacePoint> points;
  for (const auto& [x, y, z] : places) points.push_back({x, y, z});
  centreView(points);
  return Status::Ok;
}

Status drawContents(const FrameSelection& selection) {
  switch (selection.what) {
    case FrameSelection::What::Members:
      return IMDDMM(selection.selector);
    case FrameSelection::What::Joints:
      return IMDDJN(selection.selector);
    default:
      return IMDDSU();
  }
}

Status draw(const FrameSelection& selection) {
  if (PVGSET() != Status::Ok || PVBDRW() != Status::Ok) return Status::Failed;
  Status status = Status::Failed;
  if (PVBDIS(DisplayType::View3D, displayName) == Status::Ok) {
    status = drawContents(selection);
    PVEDIS();
  }
  return PVEDRW(status);
}

// Returns the status of the display; message lines tell why there is none.
Status display(DialogCall& call, bool isRepeated) {
  if (isRepeated && drawn.what == FrameSelection::What::Nothing) {
    line("Cannot refresh display of model.");
    line("It has not been drawn");
    return Status::Failed;
  }
  const bool isThere =
      IMDCHK(whatOf(call) == FrameSelection::What::Superelement ? FrameFact::HasResultsFile
                                                                : FrameFact::HasFrame);
  if (!isThere) {
    line("Model does not exist.");
    return Status::Failed;
  }
  FrameSelection selection = drawn;
  if (!isRepeated && (!readSelection(call, selection) || prepareDisplay() != Status::Ok))
    return Status::Failed;
  if (draw(selection) != Status::Ok) return Status::Failed;
  drawn = selection;
  return Status::Ok;
}

}  // namespace

Answer IMDDIX(std::string_view action) {
  return dialogCallback("IMDDIX", action, [](DialogCall& call) {
    const bool isRepeated = call.action.starts_with("Plo") || call.action.starts_with("Ref");
    const bool isKnown = (isRepeated || call.action.starts_with("Dis+")) && call.has("+Acc") &&
                         whatOf(call) != FrameSelection::What::Nothing;
    if (!isKnown) return call.unknownAction();
    // A results file without a frame has no other tables.
    std::optional<InSuperelement> inside;
    if (IMDCHK(FrameFact::HasFrame) && !inside.emplace()) return failed("IMDDIX");
    const Status status = display(call, isRepeated);
    rememberDisplay("IMDDIX", call.action, status == Status::Ok);
    if (status == Status::Ok) return Status::Ok;
    if (!call.action.starts_with("Plo")) {  // what PLOT has repeated is still on the screen
      drawn = {};
      forgetDrawnFrame();
    }
    return failed("IMDDIX", "Cannot display model");
  });
}

}  // namespace korvelt
