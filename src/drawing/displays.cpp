#include "drawing/displays.h"

#include <algorithm>

#include "base/refusal.h"
#include "drawing/colours.h"
#include "drawing/state.h"
#include "drawing/view.h"
#include "graphics/charts/axes.h"
#include "graphics/kernel/output.h"
#include "graphics/kernel/segments.h"
#include "graphics/kernel/workstations.h"

namespace korvelt {
namespace {

constexpr std::string_view typeNames[] = {"GRAPH", "2D", "3D"};
constexpr long mostDisplays[] = {6, 4, 4};  // by DisplayType; the first graph is the page's own

std::string_view nameOf(DisplayType type) { return typeNames[static_cast<int>(type)]; }

bool isWholePage(const NamedDisplay& display) { return &display == &drawing().displays.front(); }

// The display, or nullptr and a message.
NamedDisplay* knownDisplay(DisplayType type, std::string_view name, std::string_view routine) {
  if (NamedDisplay* const found = findDisplay(type, name)) return found;
  line("There is no", nameOf(type), "display with name:", name);
  line("Please call PVNDIS before", std::string(routine) + ".");
  MSGUSE(Level::Warning);
  return nullptr;
}

Status refuseDisplay(std::string_view what, DisplayType type, std::string_view name,
                     std::string_view why) {
  line(what, nameOf(type), "display with name:", name);
  return refuseNow(why);
}

// A range that can be divided: in the right order, and not empty.
Range sound(Range range) {
  if (!std::isfinite(range.width())) return {0, 1};
  if (range.low > range.high) std::swap(range.low, range.high);
  const double smallest = 1E-9 * std::max(std::abs(range.low), std::abs(range.high));
  if (range.width() > smallest) return range;
  return {range.centre() - 0.5, range.centre() + 0.5};
}

void showBox(NamedDisplay& display, const Box& box) {
  display.frame = display.window = box;
  display.centre = box.centre();
}

void initialise(NamedDisplay& display) {
  display = {.type = display.type, .name = std::move(display.name)};
  display.colours.fill(usualColour);
  const bool isGraph = display.type == DisplayType::Graph;
  const Range range{isGraph ? 0.0 : -1.0, 1};
  showBox(display, {range, range, range});
  display.eyeIsPending = !isGraph;
}

// The cube around everything that was drawn, so that no rotation leads out of it.
Box fittedExtent(const NamedDisplay& display) {
  const Box& all = drawing().extent.all();
  const double diagonal = length({all.x.width(), all.y.width(), all.z.width()});
  if (drawing().extent.count() <= 2 || !(diagonal > 0)) {
    Box box = drawing().shown;
    moveBox(box, GXITR3(box.centre()) - box.centre());
    return box;
  }
  const SpacePoint c = all.centre();
  const double half = roomForLabels * diagonal / 2;
  Box box{{c.x - half, c.x + half}, {c.y - half, c.y + half}, {c.z - half, c.z + half}};
  fitWindow(display.viewport, box);
  return box;
}

// The directions of the axes, in the lower left corner.
void drawTriad(bool inSpace) {
  const Rectangle& area = drawing().area;
  const double x = area.x.low + 0.05 * area.x.width(), y = area.y.low + 0.05 * area.y.width();
  const SpacePoint corner = GXW2VP({x, y, 0.5});
  const double size = length(GXW2VP({x + 0.03 * area.x.width(), y, 0.5}) - corner);
  const SpacePoint start = GXITR3(corner);
  GXSCOL(foreground);
  const auto draw = [&](SpacePoint direction, std::string_view name) {
    const SpacePoint end = start + size * direction;
    GXPEN3(start, penUp);
    GXPEN3(end, penDown);
    writeUpright(end, name);
  };
  draw({1, 0, 0}, "X");
  draw({0, 1, 0}, "Y");
  if (inSpace) draw({0, 0, 1}, "Z");
}

}  // namespace

NamedDisplay* findDisplay(DisplayType type, std::string_view name) {
  for (NamedDisplay& display : drawing().displays)
    if (display.type == type && display.name == name) return &display;
  return nullptr;
}

bool hasDisplay(DisplayType type, std::string_view name) { return findDisplay(type, name); }

Status PVNDIS(DisplayType type, std::string_view name) {
  std::deque<NamedDisplay>& all = drawing().displays;
  if (findDisplay(type, name))
    return refuseDisplay("Cannot initialize new", type, name,
                         "There is another display with the same name.");
  if (std::ranges::count(all, type, &NamedDisplay::type) == mostDisplays[static_cast<int>(type)]) {
    say(Level::Warning, {"No more " + std::string(nameOf(type)) + " displays available.",
                         "Cannot initialize new display."});
    return Status::Failed;
  }
  all.push_back({.type = type, .name = std::string(name)});
  initialise(all.back());
  return Status::Ok;
}

Status PVIDIS(DisplayType type, std::string_view name) {
  NamedDisplay* const display = knownDisplay(type, name, "PVIDIS");
  if (!display) return Status::Failed;
  Drawing& d = drawing();
  const bool isSelected = d.selected == display;
  if (d.isInDisplay && !isSelected) {
    say(Level::Warning, {"Programming error using Ploven routine PVIDIS",
                         "Cannot initialize a display while it is being drawn"});
    return Status::Failed;
  }
  if (isSelected) d.selected = nullptr;
  initialise(*display);
  if (isSelected) selectDisplay(*display);
  return Status::Ok;
}

Status PVSWIN(DisplayType type, std::string_view name, const Box& world) {
  NamedDisplay* const display = knownDisplay(type, name, "PVSWIN");
  if (!display) return Status::Failed;
  if (display == drawing().selected)
    return refuseDisplay(
        "Illegal attempt to change the window of", type, name,
        "The window cannot be changed while the display is selected or being drawn.");
  showBox(*display, {sound(world.x), sound(world.y), sound(world.z)});
  display->eyeIsPending = type != DisplayType::Graph;
  return Status::Ok;
}

Status PVSVPT(DisplayType type, std::string_view name, const Rectangle& page) {
  NamedDisplay* const display = knownDisplay(type, name, "PVSVPT");
  if (!display) return Status::Failed;
  if (drawing().isInDisplay && display == drawing().selected)
    return refuseDisplay("Illegal attempt to change the viewport of", type, name,
                         "The viewport cannot be changed while the display is being drawn.");
  if (!(page.x.low < page.x.high && page.y.low < page.y.high)) {
    line("Attempt to set viewport with illegal coordinates:");
    line("   VPT(1) = Xlo =", page.x.low);
    line("   VPT(2) = Xhi =", page.x.high);
    line("   VPT(3) = Ylo =", page.y.low);
    return refuseNow("   VPT(4) = Yhi =", page.y.high);
  }
  display->viewport = page;
  return Status::Ok;
}

// Widens the narrower side. Depth follows, so that a rotated view is not cut; it is never taken
// away.
void fitWindow(const Rectangle& viewport, Box& window) {
  constexpr double tolerance = 1.001;
  const auto widen = [](Range& range, double width) {
    const double add = (width - range.width()) / 2;
    if (add > 0) range = {range.low - add, range.high + add};
  };
  const double perX = viewport.x.width() / window.x.width();
  const double perY = viewport.y.width() / window.y.width();
  if (perY > tolerance * perX) {
    widen(window.y, viewport.y.width() / perX);
    widen(window.z, 1 / perX);
  } else if (perX > tolerance * perY) {
    widen(window.x, viewport.x.width() / perY);
    widen(window.z, 1 / perY);
  }
}

Rectangle scaledViewport(const NamedDisplay& display) {
  const double share = isWholePage(display) ? 1 : drawing().pageHeight;
  return {display.viewport.x, {display.viewport.y.low * share, display.viewport.y.high * share}};
}

void selectDisplay(NamedDisplay& display) {
  Drawing& d = drawing();
  if (d.selected) d.selected->transformation = GXQTRM();
  d.selected = &display;
  GXPTRM(display.transformation);
  const Rectangle viewport = scaledViewport(display);
  d.shown = display.window;
  fitWindow(viewport, d.shown);
  GXSVP3(d.shown);
  GXSWIN(viewport);
  if (display.eyeIsPending) {
    display.eyeIsPending = false;
    lookFrom(d.eye);
  }
}

Status PVSDIS(DisplayType type, std::string_view name) {
  NamedDisplay* const display = knownDisplay(type, name, "PVSDIS");
  if (!display) return Status::Failed;
  if (drawing().isInDisplay && display != drawing().selected)
    return refuseDisplay("Cannot select", type, name, "Another display is currently being drawn.");
  selectDisplay(*display);
  return Status::Ok;
}

Status PVBDIS(DisplayType type, std::string_view name) {
  Drawing& d = drawing();
  if (lacks(Need::Drawing, "PVBDIS") || lacks(Need::NoDisplayDrawn, "PVBDIS"))
    return Status::Failed;
  NamedDisplay* const display = knownDisplay(type, name, "PVBDIS");
  if (!display) return Status::Failed;
  selectDisplay(*display);
  d.isInDisplay = true;
  const Rectangle share = scaledViewport(*display);
  const auto part = [](const Range& whole, const Range& shares) {
    return Range{whole.low + shares.low * whole.width(), whole.low + shares.high * whole.width()};
  };
  d.area = {part(d.surface.x, share.x), part(d.surface.y, share.y)};
  GXSWIN(d.area);
  if (!isWholePage(*display)) loadStandardColours();
  GXOPSG(1);
  d.extent = {};
  d.labels.clear();
  GXSCOL(foreground);
  setTextSize(display->characterFactor);
  return Status::Ok;
}

void PVEDIS() {
  if (lacks(Need::DisplayDrawn, "PVEDIS")) return;
  Drawing& d = drawing();
  NamedDisplay& display = *d.selected;
  if (display.type != DisplayType::Graph) {
    drawTriad(display.type == DisplayType::View3D);
    display.centre =
        d.extent.visibleCount() > 0 ? d.extent.visible().centre() : GXITR3(d.shown.centre());
    display.frame = fittedExtent(display);
  }
  display.transformation = GXQTRM();
  GXCLSG();
  d.area = d.surface;
  GXSWIN(d.area);
  d.isInDisplay = false;
}

void moveBox(Box& box, SpacePoint by) {
  const auto move = [](Range& range, double distance) {
    range.low += distance;
    range.high += distance;
  };
  move(box.x, by.x);
  move(box.y, by.y);
  move(box.z, by.z);
}

void addToExtent(std::span<const SpacePoint> points) {
  Drawing& d = drawing();
  for (const SpacePoint& point : points) {
    const SpacePoint seen = GXTR3D(point);
    d.extent.add(point, seen.x >= d.shown.x.low && seen.x <= d.shown.x.high &&
                            seen.y >= d.shown.y.low && seen.y <= d.shown.y.high);
  }
}

// Cells are twice as high as wide, also where a display takes only a strip of the page. On a small
// screen the letters take more of it, so that they can be read.
void setTextSize(double factor) {
  constexpr double usual = 0.01, smallest = 1.6;  // of the display; millimetres on a screen
  const Drawing& d = drawing();
  d.selected->characterFactor = factor;
  const double perMillimetre = GCQSCL() / d.area.x.width();
  const double share =
      d.fontSize == Drawing::FontSize::Millimetres
          ? d.fontMillimetres * perMillimetre
          : d.fontFactor * (d.isOnPaper ? usual : std::max(usual, smallest * perMillimetre));
  const double width = share * d.shown.x.width() * factor;
  GXSCHS(width, 2 * width);
}

void writeUpright(SpacePoint at, std::string_view text) {
  const SpacePoint seen = GXTR3D(at);
  GXPSHT();
  GXRSTR();
  GXPEN3(seen, penUp);
  GXSFNT(drawing().selected->font);
  GXTEXT(text);
  GXPOPT();
}

}  // namespace korvelt
