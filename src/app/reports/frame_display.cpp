#include "app/reports/frame_display.h"

#include <map>

#include "app/structure/imported_model.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/owner_lists.h"
#include "base/refusal.h"
#include "base/trace.h"
#include "database/settings.h"
#include "drawing/model_view.h"
#include "frame/display/frame_display.h"
#include "frame/model/selections.h"
#include "frame/model/superelements.h"
#include "graphics/charts/axes.h"
#include "graphics/kernel/output.h"

namespace korvelt {
namespace {

FrameLabels chosenLabels() {
  return {.joints = IMDCHK(FrameFact::ShowsJointNames),
          .members = IMDCHK(FrameFact::ShowsMemberNames),
          .roles = IMDCHK(FrameFact::ShowsChordsAndBraces)};
}

}  // namespace

Status IMDDMM(std::string_view selector) {
  const Traced trace("IMDDMM", selector);
  const MemberLook look{.solid = get(frameSettings.look).starts_with('H'),
                        .resolution = get(frameSettings.resolution)};
  if (SELMEM(selector) != Status::Ok || !DSPMSL(look, chosenLabels())) return failed("IMDDMM");
  if (!look.solid) FAPDRW();  // faces would cover them
  return Status::Ok;
}

Status IMDDJN(std::string_view selector) {
  const Traced trace("IMDDJN", selector);
  if (SELJNT(selector) != Status::Ok || !DSPJSL(chosenLabels())) return failed("IMDDJN");
  FAPDRW();
  return Status::Ok;
}

Status IMDDSU() {
  const Traced trace("IMDDSU");
  // A person may have taken a transfer function from another one.
  if (IMDCHK(FrameFact::HasFrame) && !FCSELS("")) return failed("IMDDSU");
  if (!DSPSEL(chosenLabels()))
    return failed("IMDDSU", "The results file has no elements that can be drawn");
  FAPDRW();
  return Status::Ok;
}

// Points at the same place have their names below each other.
void FAPDRW() {
  constexpr double markerSize = 5;
  if (!IMDCHK(FrameFact::ShowsFatiguePoints)) return;
  const InDirectory first(DASDIR());
  std::map<std::array<float, 3>, std::vector<std::string>> namesAt;
  for (const std::string& name : FAPLST("FAPall")) {
    const std::optional<HotSpot> spot = hotSpotOf(recordNamed<fatiguePoints>(name));
    std::array<float, 3> place{};
    if (!spot || IMDHCO(*spot, place) != Status::Ok) continue;
    namesAt[place].push_back("   " + name);  // beside the marker
  }
  for (const auto& [place, names] : namesAt) {
    const SpacePoint at{place[0], place[1], place[2]};
    GXPEN3(at, penUp);
    GXSCOL(1);
    GXSMKS(markerSize * GCQSCL());
    GXMARK(MarkerType::Diamond);
    PVD3TX(at, names);
  }
}

}  // namespace korvelt
