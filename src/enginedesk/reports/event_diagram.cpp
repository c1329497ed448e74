// Events as diagrams: the subevents of a union stand side by side, those of an intersection one
// above the other between two bars, as in a drawing of a system in series and in parallel.
#include <algorithm>
#include <array>
#include <cmath>

#include "base/messages.h"
#include "base/text.h"
#include "drawing/graph_display.h"
#include "engine/objects/events.h"
#include "enginedesk/reports/result_displays.h"
#include "graphics/kernel/output.h"

namespace korvelt {
namespace {

// In shares of the page.
constexpr double columnWidth = 0.1417, rowHeight = 0.0833;
constexpr double boxWidth = 0.1083, wideBox = 0.1417, boxHeight = 0.0667;
constexpr double stub = 0.0167;                 // from a box or a bar outwards
constexpr double halfColumn = columnWidth / 2;  // a box with its stub
constexpr double parallelPitch = 0.2717;        // from column to column of an intersection
constexpr double continuation = 0.05;           // towards the next row or column
constexpr int continued = 4;                    // the line type towards the next row or column

class Diagram {
 public:
  void addLine(double x1, double y1, double x2, double y2, int type = penDown) {
    lines_.push_back({x1, y1, x2, y2, type});
  }
  // Centred about x; smaller than `height` when it would be wider than `room`.
  void addText(double x, double baseline, double height, double room, const std::string& text) {
    if (text.empty()) return;
    const double width = std::min(height / 2, room / static_cast<double>(text.size()));
    texts_.push_back({x, baseline, width, 2 * width, text});
  }
  void addBox(double x, double y, double width, double height) {
    const double left = x - width / 2, right = x + width / 2;
    const double low = y - height / 2, high = y + height / 2;
    addLine(left, low, right, low);
    addLine(right, low, right, high);
    addLine(right, high, left, high);
    addLine(left, high, left, low);
  }

  Status draw() const {
    const Cell usual = GXQCHS();
    for (const Line& line : lines_) {
      GXPEN2(line.x1, line.y1, penUp);
      GXPEN2(line.x2, line.y2, line.type);
    }
    GXSTAL(0.5, 0);
    for (const Text& text : texts_) {
      GXSCHS(text.width, text.height);
      GXPEN2(text.x, text.y, penUp);
      GXTEXT(text.characters);
    }
    GXSTAL(0, 0);
    GXSCHS(usual.width, usual.height);
    return Status::Ok;
  }

 private:
  struct Line {
    double x1, y1, x2, y2;
    int type;
  };
  struct Text {
    double x, y, width, height;
    std::string characters;
  };
  std::vector<Line> lines_;
  std::vector<Text> texts_;
};

struct ShownEvent {
  std::string name, type;  // blank: there is no such event
  std::vector<std::string> subevents = {};

  bool isUnion() const { return type == eventType::unionOf; }
  bool isIntersection() const { return type == eventType::intersection; }
  bool hasParts() const { return isUnion() || isIntersection(); }
  int count() const { return static_cast<int>(subevents.size()); }
  // What it takes when its subevents are shown.
  int columns() const { return isUnion() ? std::max(count(), 1) : 1; }
  int rows() const { return isIntersection() ? std::max(count(), 1) : 1; }
};

ShownEvent eventCalled(const std::string& name) {
  ShownEvent event{name, PIGETY(ModelObject::Event, name)};
  if (!event.type.empty() && event.type != eventType::single &&
      PIGESE(name, event.subevents) != Status::Ok)
    event.subevents.clear();
  return event;
}

// A box with the name and the type of an event.
void addNamed(Diagram& diagram, const std::string& name, double x, double y, double scale) {
  const std::string type = PIGETY(ModelObject::Event, name);
  const double width = boxWidth * scale, height = boxHeight * scale, low = y - height / 2;
  diagram.addBox(x, y, width, height);
  for (const double side : {-1.0, 1.0})
    diagram.addLine(x + side * width / 2, y, x + side * halfColumn * scale, y);
  const double letters = 0.0167 * scale, room = 0.95 * width;
  diagram.addText(x, low + 0.0417 * scale, letters, room, name);
  diagram.addText(x, low + 0.0125 * scale, letters, room,
                  type.empty() ? "No event" : CSEDIT(type, Edit::Initial));
}

// Side by side, in lines of so many.
void addSeries(Diagram& diagram, const std::vector<std::string>& names, int perLine, double x,
               double y, double scale) {
  const int count = static_cast<int>(names.size()), lines = (count + perLine - 1) / perLine;
  for (int row = 0; row < lines; ++row) {
    const int boxes = std::min(perLine, count - row * perLine);
    const double height = y + ((lines - 1) / 2.0 - row) * rowHeight * scale;
    const double first = x - (boxes - 1) / 2.0 * columnWidth * scale;
    for (int i = 0; i < boxes; ++i)
      addNamed(diagram, names[static_cast<std::size_t>(row * perLine + i)],
               first + i * columnWidth * scale, height, scale);
    const double left = first - halfColumn * scale;
    const double right = left + boxes * columnWidth * scale, end = continuation * scale;
    if (row > 0) diagram.addLine(left, height, left - end, height, continued);
    if (row + 1 < lines) diagram.addLine(right, height, right + end, height, continued);
  }
}

// One above the other, in columns of so many, each between two bars.
void addParallel(Diagram& diagram, const std::vector<std::string>& names, int perColumn, double x,
                 double y, double scale) {
  const double end = continuation * scale;
  const int count = static_cast<int>(names.size()), columns = (count + perColumn - 1) / perColumn;
  for (int column = 0; column < columns; ++column) {
    const int boxes = std::min(perColumn, count - column * perColumn);
    const double centre = x + (column - (columns - 1) / 2.0) * parallelPitch * scale;
    const double top = y + (boxes - 1) / 2.0 * rowHeight * scale;
    const double bottom = top - (boxes - 1) * rowHeight * scale;
    for (int i = 0; i < boxes; ++i)
      addNamed(diagram, names[static_cast<std::size_t>(column * perColumn + i)], centre,
               top - i * rowHeight * scale, scale);
    for (const double side : {-1.0, 1.0}) {
      const double bar = centre + side * halfColumn * scale;
      diagram.addLine(bar, top, bar, bottom);
      diagram.addLine(bar, y, bar + side * stub * scale, y);
      if (column > 0) diagram.addLine(bar, top, bar, top + end, continued);
      if (column + 1 < columns) diagram.addLine(bar, bottom, bar, bottom - end, continued);
    }
  }
}

// One event with what it consists of, about a point.
void addEvent(Diagram& diagram, const ShownEvent& event, double x, double y, double scale) {
  if (event.isUnion())
    addSeries(diagram, event.subevents, std::max(event.count(), 1), x, y, scale);
  else if (event.isIntersection())
    addParallel(diagram, event.subevents, std::max(event.count(), 1), x, y, scale);
  else
    addNamed(diagram, event.name, x, y, scale);
}

// Few boxes are larger, many smaller.
double scaleFor(double columns, double rows) {
  constexpr double mostColumns = 6, mostRows = 10, largest = 1.6;
  return std::min({largest, mostColumns / columns, mostRows / rows});
}

// ---- One layer: the event alone, as large as the page allows

// A single event: what is compared. A conditioned one: both events.
std::array<std::string, 3> definitionOf(const ShownEvent& event) {
  if (event.type == eventType::conditioned && event.count() == 2)
    return {event.subevents[0], "given", event.subevents[1]};
  EventComparison comparison;
  if (event.type != eventType::single || PIGESS(event.name, comparison) != Status::Ok) return {};
  return {PIGEVC(comparison.left), comparison.relation, PIGEVC(comparison.right)};
}

void addDefinition(Diagram& diagram, const ShownEvent& event) {
  constexpr double scale = 2.4, centre = 0.5, letters = 0.04;
  constexpr double width = wideBox * scale, height = boxHeight * scale;
  diagram.addBox(centre, centre, width, height);
  for (const double side : {-1.0, 1.0})
    diagram.addLine(centre + side * width / 2, centre, centre + side * (width / 2 + stub * scale),
                    centre);
  constexpr double baselines[] = {0.045, 0.0267, 0.0083};
  const std::array<std::string, 3> lines = definitionOf(event);
  for (std::size_t i = 0; i < lines.size(); ++i)
    diagram.addText(centre, centre - height / 2 + baselines[i] * scale, letters, 0.95 * width,
                    lines[i]);
}

// The first ones, after a message when there are more than the page can show.
std::vector<std::string> shownSubevents(const ShownEvent& event, std::size_t each,
                                        std::size_t groups) {
  std::vector<std::string> names = event.subevents;
  const std::size_t most = each * groups;
  if (names.size() <= most) return names;
  const bool isUnion = event.isUnion();
  line("The maximum number of events in", isUnion ? "a union" : "an intersection",
       "that can be plotted is limited to:", each, isUnion ? "on one line" : "in one column",
       "and a total of", groups, isUnion ? "lines." : "columns.");
  line(event.name, "consists of", names.size(), "events. Only the first", most,
       "events are shown.");
  MSGUSE(Level::NoteInBox);
  names.resize(most);
  return names;
}

void addAlone(Diagram& diagram, const ShownEvent& event) {
  if (event.isUnion()) {
    constexpr int perLine = 6, mostLines = 10;
    const std::vector<std::string> names = shownSubevents(event, perLine, mostLines);
    const int count = static_cast<int>(names.size()), lines = (count + perLine - 1) / perLine;
    const double columns = std::min(count, perLine) + 2 * continuation / columnWidth;
    addSeries(diagram, names, perLine, 0.5, 0.5, scaleFor(columns, lines));
  } else if (event.isIntersection()) {
    constexpr int perColumn = 10, mostColumns = 4;
    const std::vector<std::string> names = shownSubevents(event, perColumn, mostColumns);
    const int count = static_cast<int>(names.size()), groups = (count + perColumn - 1) / perColumn;
    const double columns = 1 + (groups - 1) * parallelPitch / columnWidth;
    const int rows = std::min(count, perColumn) + 1;  // with what leads to the next column
    addParallel(diagram, names, perColumn, 0.5, 0.5, scaleFor(columns, rows));
  } else {
    addDefinition(diagram, event);
  }
}

// ---- Two layers: the subevents with what they consist of

void addUnionOf(Diagram& diagram, const std::vector<ShownEvent>& events) {
  double columns = 0;
  int rows = 1;
  for (const ShownEvent& event : events) {
    columns += event.columns() + (event.isIntersection() ? 2 * stub / columnWidth : 0);
    rows = std::max(rows, event.rows());
  }
  const double scale = scaleFor(columns, rows);
  double x = 0.5 - columns * halfColumn * scale;
  for (const ShownEvent& event : events) {
    const double margin = event.isIntersection() ? stub * scale : 0;
    const double half = event.columns() * halfColumn * scale + margin;
    addEvent(diagram, event, x + half, 0.5, scale);
    x += 2 * half;
  }
}

void addIntersectionOf(Diagram& diagram, const std::vector<ShownEvent>& events) {
  int columns = 1, rows = 0;
  for (const ShownEvent& event : events) {
    columns = std::max(columns, event.columns());
    rows += event.rows();
  }
  const double scale = scaleFor(columns + 4 * stub / columnWidth, rows);
  // Intersections within have bars of their own.
  const double half = (columns * halfColumn + stub) * scale;
  double top = 0.5 + rows * rowHeight * scale / 2, first = 0, last = 0;
  for (std::size_t i = 0; i < events.size(); ++i) {
    const ShownEvent& event = events[i];
    const double height = event.rows() * rowHeight * scale, y = top - height / 2;
    const double margin = event.isIntersection() ? stub * scale : 0;
    addEvent(diagram, event, 0.5, y, scale);
    for (const double side : {-1.0, 1.0})
      diagram.addLine(0.5 + side * half, y,
                      0.5 + side * (event.columns() * halfColumn * scale + margin), y);
    top -= height;
    if (i == 0) first = y;
    last = y;
  }
  const double middle = (first + last) / 2;
  for (const double side : {-1.0, 1.0}) {
    diagram.addLine(0.5 + side * half, first, 0.5 + side * half, last);
    diagram.addLine(0.5 + side * half, middle, 0.5 + side * (half + stub * scale), middle);
  }
}

bool exists(const ShownEvent& event) {
  if (!event.type.empty()) return true;
  say(Level::WarningInBox, event.name, "is not an event");
  return false;
}

}  // namespace

Status RPEVPL(const std::string& name, EventLayers layers) {
  const ShownEvent event = eventCalled(name);
  if (!exists(event)) return Status::Failed;
  Diagram diagram;
  if (layers == EventLayers::Single || !event.hasParts()) {
    addAlone(diagram, event);
  } else {
    std::vector<ShownEvent> subevents;
    for (const std::string& each : event.subevents) {
      subevents.push_back(eventCalled(each));
      if (!exists(subevents.back())) return Status::Failed;
    }
    // Without a second layer the first one may take several lines.
    if (std::ranges::none_of(subevents, &ShownEvent::hasParts))
      addAlone(diagram, event);
    else if (event.isUnion())
      addUnionOf(diagram, subevents);
    else
      addIntersectionOf(diagram, subevents);
  }
  constexpr double room = 0.9;
  diagram.addText(0.5, 0.052, 0.025, room, name);
  diagram.addText(0.5, 0.025, 0.02, room, PIGEDE(ModelObject::Event, name));
  return showPicture([diagram = std::move(diagram)] { return diagram.draw(); });
}

}  // namespace korvelt
