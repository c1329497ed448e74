// A table becomes the one that is printed: page, headings and file are made ready for it.
#include <algorithm>

#include "base/listing/tables.h"
#include "base/messages.h"
#include "base/paths.h"
#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::size_t mostHeaderLines = 5;  // that are printed
constexpr std::size_t mostColumnHeadings = 15;

struct {
  ActiveTable active;
  PageBreak rule = PageBreak::EveryTable;
  PageNumbers subPages = PageNumbers::RunOn;
} state;

using Lines = std::vector<std::string>;

Lines cut(const Lines& lines, int width, std::size_t most) {
  Lines result;
  for (std::size_t i = 0; i < std::min(lines.size(), most); ++i)
    result.push_back(lines[i].substr(0, width));
  return result;
}

// Whoever prints into a file is told which. A listing may have several tables.
void tellFile(const ListingDevice& device) {
  if (device.isScreen() || state.subPages != PageNumbers::Restart) return;
  say(Level::Information, "Printing into " + fileName(device));
}

// Labels of a record that takes very many lines are left out, but never the underline.
Lines columnHeadings(const FittedRecord& record, int width) {
  Lines lines = cut(record.columnHeadings, width, record.columnHeadings.size());
  if (lines.size() > mostColumnHeadings)
    lines.erase(lines.begin() + mostColumnHeadings - 1, lines.end() - 1);
  return lines;
}

void setUpPages(const PrintTable& table, const ListingDevice& device, const FittedRecord& record,
                PageNumbers pages) {
  INIUNI(device.unit, device.isScreen() ? "" : fullFileName(fileName(device)));
  MAIHDG({});
  SUBHDG({});
  TABHDG({});

  // However short a page the user wants, one record and two blank lines fit under the headings.
  const std::size_t header = device.isScreen() ? 0 : std::min(table.header.size(), mostHeaderLines);
  const std::size_t program = device.isScreen() ? 0 : programHeading().size();
  const std::size_t columns = std::min(record.columnHeadings.size(), mostColumnHeadings);
  const int least = static_cast<int>(program + header + columns + record.lineEnds.size()) + 3;
  // The semicolons behind a text that covers several fields may need more than the width.
  const bool separated = device.kind == PrintDevice::Separated;
  INIPAG(std::max(device.lines, least), separated ? widestPage : device.width);

  if (device.isScreen()) {
    SUBHDG({}, PageNumbers::Restart);
  } else {
    MAIHDG(cut(programHeading(), mainHeadingRoom(), program), pages);
    SUBHDG(cut(table.header, subHeadingRoom(), header), state.subPages);
    state.subPages = PageNumbers::RunOn;
  }
  TABHDG(columnHeadings(record, device.width));
}

PrintStatus activate(std::string_view name, ActiveTable& active) {
  active.table = printTable(name);
  if (!active.table) return PrintStatus::UnknownTable;
  ListingDevice* device = currentDevice();
  if (!device) return PrintStatus::NoDeviceSelected;
  if (const PrintStatus status = fitRecord(*active.table, *device, active.record);
      status != PrintStatus::Ok)
    return status;

  // Somebody may have removed the file since the last print.
  const bool newFile =
      !device->isScreen() && !(device->open && UtAccess(fileName(*device), Access::Exists));
  PageNumbers pages = PageNumbers::RunOn;
  if (newFile)
    if (const PrintStatus status = beginFile(*device, pages); status != PrintStatus::Ok)
      return status;
  tellFile(*device);
  active.device = *device;
  setUpPages(*active.table, *device, active.record, pages);

  // A new file begins with a page, whatever the rule.
  active.started =
      !newFile && (state.rule == PageBreak::NoTable || state.rule == PageBreak::AllButNextTable);
  if (state.rule == PageBreak::OnlyNextTable) state.rule = PageBreak::NoTable;
  if (state.rule == PageBreak::AllButNextTable) state.rule = PageBreak::EveryTable;
  return PrintStatus::Ok;
}

}  // namespace

ActiveTable& activeTable() { return state.active; }

void PTNEWP() {
  const ListingDevice* device = currentDevice();
  if (device && device->isScreen()) startScreen();
  state.subPages = PageNumbers::Restart;
}

void PTSPBR(PageBreak rule) { state.rule = rule; }

PrintStatus PTACTV(std::string_view name) {
  ActiveTable active;
  active.status = activate(name, active);
  if (active.status != PrintStatus::Ok)
    active.table = nullptr;  // and the table before is no longer active either
  state.active = std::move(active);
  return state.active.status;
}

}  // namespace korvelt
