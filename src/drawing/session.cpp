#include "drawing/session.h"

#include <algorithm>

#include "base/clock.h"
#include "base/text.h"
#include "drawing/output.h"
#include "drawing/polygon_store.h"
#include "drawing/state.h"
#include "graphics/charts/axes.h"
#include "graphics/kernel/output.h"
#include "graphics/kernel/segments.h"
#include "graphics/kernel/workstations.h"

namespace korvelt {
namespace {

constexpr std::string_view pageDisplay = "PLOVEN RESERVED";

// In heights of its letters' cells, from the top of the page.
constexpr double headerBaseline = 1.1, headerRule = 1.5;

bool hasHeader() { return !drawing().header.empty() || !drawing().company.empty(); }

std::string headerLine() {
  const Drawing& d = drawing();
  const auto shows = [&](std::string_view keyword) {
    return d.header.find(keyword) != d.header.npos;
  };
  std::string line;
  if (shows("TALVO")) line = "TALVO ";
  if (shows("PROG")) line += d.program;
  if (shows("VERS")) line += (shows("PROG") ? "  " : "") + d.version;
  return line;
}

std::string dateAndTime() {
  const Drawing& d = drawing();
  const bool showsTime = d.header.find("TIME") != d.header.npos;
  if (!showsTime && d.header.find("DATE") == d.header.npos) return "";
  std::string text = UTDATE();
  std::ranges::replace(text, '-', ' ');
  constexpr std::size_t hoursAndMinutes = 5;
  return showsTime ? text + ' ' + UTTIME().substr(0, hoursAndMinutes) : text;
}

// The letters of the header: smaller than others where program and date would meet.
Cell headerCell() {
  constexpr std::size_t gaps = 5;
  const Cell usual = GXQCHS();
  const auto cells = static_cast<double>(headerLine().size() + dateAndTime().size() + gaps);
  const double width = std::min(usual.width, 1 / cells);
  return {width, width / usual.width * usual.height};
}

// The header line of the page: the program, the company, date and time.
void drawHeader() {
  const Cell cell = headerCell();
  GXSCHS(cell.width, cell.height);
  const auto width = [&](std::string_view text) {
    return cell.width * static_cast<double>(text.size());
  };
  const auto write = [&](double x, std::string_view text, double share = 0) {
    GXPEN2(x, 1 - headerBaseline * cell.height, penUp);
    GXSTAL(share, 0);
    GXTEXT(text);
    GXSTAL(0, 0);
  };
  const std::string line = headerLine(), date = dateAndTime();
  const double dateStart = 1 - width(date) - cell.width;
  write(cell.width, line);
  write(1 - cell.width, date, 1);

  // In the middle of the page; a long name in the middle of the gap, without the words that have no
  // room.
  const double gapStart = width(line) + 4 * cell.width, gapEnd = dateStart - 3 * cell.width;
  const auto room = static_cast<std::size_t>(std::max(0.0, (gapEnd - gapStart) / cell.width));
  std::string company = drawing().company;
  if (company.size() > room) {
    const std::size_t blank = company.rfind(' ', room);
    company.resize(blank == company.npos ? room : blank);
  }
  const double start = (1 - width(company)) / 2;
  write(std::clamp(start, gapStart, std::max(gapStart, gapEnd - width(company))), company);

  GXPEN2(0, 1 - headerRule * cell.height, penUp);
  GXPEN2(1, 1 - headerRule * cell.height, penDown);
}

void beginPageDisplay() { (void)PVBDIS(DisplayType::Graph, pageDisplay); }

// Gives the selection back after the library has drawn into its own display.
class KeptSelection {
 public:
  KeptSelection() : selected_(drawing().selected) {}
  ~KeptSelection() {
    if (selected_) selectDisplay(*selected_);
  }
  KeptSelection(const KeptSelection&) = delete;
  KeptSelection& operator=(const KeptSelection&) = delete;

 private:
  NamedDisplay* selected_;
};

// The other displays stay below the header line.
void makeRoomForHeader() {
  constexpr double smallestPage = 0.5;  // with letters of any size
  drawing().pageHeight = 1;
  if (!hasHeader()) return;
  const KeptSelection kept;
  beginPageDisplay();
  drawing().pageHeight = std::max(smallestPage, 1 - headerRule * headerCell().height);
  PVEDIS();
}

}  // namespace

void PVINIT(std::string_view program, std::string_view version, std::string_view header) {
  Drawing& d = drawing();
  d = {};
  d.program = program;
  d.version = version;
  d.header = header;
  d.isReady = true;
  GXSESC(PVOESC());
  GXRSTR();
  PVKCUR();
  forgetLastPicture();
  plotSettings() = {.prefix = "", .name = std::string(program)};
  (void)PVNDIS(DisplayType::Graph, pageDisplay);
}

Status PVBDRW() {
  if (lacks(Need::Started, "PVBDRW") || lacks(Need::NoDrawing, "PVBDRW")) return Status::Failed;
  if (openOutput() != Status::Ok) return Status::Failed;
  Drawing& d = drawing();
  d.hasBegun = true;
  ++d.number;
  d.isOnPaper = outputIsOnPaper();
  d.hasPens = outputHasPens();
  if (!d.isOnPaper) forgetShapes();
  d.hasColour = d.isOnPaper ? d.plotColour : d.displayColour;
  d.surface = d.area = outputSurface();
  GXSWIN(d.area);
  makeRoomForHeader();
  return Status::Ok;
}

Status PVEDRW(Status drawn) {
  if (lacks(Need::NoDisplayDrawn, "PVEDRW")) return Status::Failed;
  if (lacks(Need::Drawing, "PVEDRW")) return Status::Failed;
  {
    const KeptSelection kept;
    beginPageDisplay();
    GCFRAM({drawing().shown.x, drawing().shown.y});
    if (hasHeader()) drawHeader();
    PVEDIS();
  }
  drawing().hasBegun = false;
  if (drawn == Status::Ok && !drawing().isOnPaper) letPickDrawing();
  return finishPage(drawn);
}

void PVEXIT() {
  Drawing& d = drawing();
  if (!d.isReady) return;
  // After a fatal error a display may still be open: nothing more is drawn into it.
  if (d.isInDisplay) GXCLSG();
  d.isInDisplay = d.hasBegun = false;
  closeOutput();
}

}  // namespace korvelt
