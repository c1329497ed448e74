#include "drawing/state.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"

namespace korvelt {
namespace {

struct Check {
  bool (*holds)(const Drawing&);
  std::string_view otherwise;
};

bool isSelected(const Drawing& d, DisplayType type) {
  return d.selected && d.selected->type == type;
}

constexpr Check checks[] = {
    // by Need
    {[](const Drawing& d) { return d.isReady; }, "Ploven has not been initialized"},
    {[](const Drawing& d) { return !d.hasBegun; }, "PVBDRW has already been called"},
    {[](const Drawing& d) { return d.hasBegun; }, "PVBDRW has not been called"},
    {[](const Drawing& d) { return !d.isInDisplay; }, "A display is currently being drawn"},
    {[](const Drawing& d) { return d.isInDisplay; }, "A display is not being drawn"},
    {[](const Drawing& d) { return d.isInDisplay && isSelected(d, DisplayType::Graph); },
     "Not drawing in a graph display"},
    {[](const Drawing& d) { return d.isInDisplay && isSelected(d, DisplayType::View3D); },
     "Not drawing in a 3D display"},
    {[](const Drawing& d) { return d.selected != nullptr; }, "No display is currently selected"},
    {[](const Drawing& d) { return isSelected(d, DisplayType::Graph); },
     "No graph display is selected"},
};

void include(Box& box, SpacePoint p) {
  const auto widen = [](Range& range, double value) {
    range.low = std::min(range.low, value);
    range.high = std::max(range.high, value);
  };
  widen(box.x, p.x);
  widen(box.y, p.y);
  widen(box.z, p.z);
}

}  // namespace

Drawing& drawing() {
  static Drawing state;
  return state;
}

bool lacks(Need need, std::string_view routine) {
  const Check& check = checks[static_cast<int>(need)];
  if (check.holds(drawing())) return false;
  say(Level::Warning,
      {"Programming error using Ploven routine: " + std::string(routine), check.otherwise});
  return true;
}

void Extent::add(SpacePoint point, bool isVisible) {
  const Box only{{point.x, point.x}, {point.y, point.y}, {point.z, point.z}};
  if (count_++ == 0) all_ = only;
  include(all_, point);
  if (!isVisible) return;
  if (visibleCount_++ == 0) visible_ = only;
  include(visible_, point);
}

}  // namespace korvelt
