// Records and lines of the active table.
#include <algorithm>

#include "base/hooks.h"
#include "base/listing/tables.h"
#include "base/number_fields.h"
#include "base/text.h"

namespace korvelt {
namespace {

struct Place {
  const TableField& field;
  const TableCell& cell;
  OutputLine& output;
};

// Finds a field of the record and lets `put` write there; `put` returns a status.
template <typename Put>
void fill(int field, int line, Put put) {
  ActiveTable& active = activeTable();
  if (active.status) return;
  std::vector<std::vector<TableCell>>& cells = active.record.cells;
  if (line < 1 || line > std::ssize(cells)) {
    active.status = printStatus::noSuchLine;
    return;
  }
  if (field < 1 || field > std::ssize(cells[line - 1])) {
    active.status = printStatus::noSuchField;
    return;
  }
  const TableCell& cell = cells[line - 1][field - 1];
  active.status = put(
      Place{PTGFPR(*active.table, line - 1, field - 1), cell, active.record.output[cell.output]});
}

int putNumber(const Place& place, const std::string& number) {
  placeText(place.output.text, place.cell.value, number);
  return 0;
}

std::string realField(const TableField& field, double value) {
  return field.form == FieldForm::Fixed
             ? fixedField(value, field.width, field.decimals)
             : exponentField(value, field.width, field.decimals,
                             {.leadingDigits = field.leadingDigits, .exponentDigits = 2});
}

}  // namespace

void PTPCVA(int field, std::string_view value, int line) {
  fill(field, line, [&](const Place& place) {
    if (place.field.form != FieldForm::Text) return printStatus::notAText;
    if (!trimEnd(value).empty())
      placeText(place.output.text, place.cell.value, padded(value, place.field.width));
    return 0;
  });
}

void PTPIVA(int field, int value, int line) {
  fill(field, line, [&](const Place& place) {
    if (place.field.form != FieldForm::Integer) return printStatus::notAnInteger;
    return putNumber(place, integerField(value, place.field.width));
  });
}

void PTPDVA(int field, double value, int line) {
  fill(field, line, [&](const Place& place) {
    const FieldForm form = place.field.form;
    if (form != FieldForm::Fixed && form != FieldForm::Exponent) return printStatus::notAReal;
    return putNumber(place, realField(place.field, value));
  });
}

void PTPFTX(int field, std::string_view text, TextRoom room, int line) {
  fill(field, line, [&](const Place& place) {
    OutputLine& output = place.output;
    const int start = place.cell.value;
    const int most = room == TextRoom::Field ? place.field.width : output.end - start + 1;
    const std::string_view used = trimEnd(text).substr(0, most);
    if (used.empty()) return 0;
    placeText(output.text, start, used);
    if (room == TextRoom::RestOfLine) {
      output.freeTextStart = start;
      output.freeTextEnd = start + static_cast<int>(used.size()) - 1;
    }
    return 0;
  });
}

bool makeRoom(int lines, TableHeading heading) {
  ActiveTable& active = activeTable();
  if (active.status || active.stopped) return false;
  if (active.device.isScreen()) {
    // The end of a screen is where the user can stop the output.
    if (lines == 0 || NLUSED() + lines >= NLPAGE()) active.stopped = hooks().interrupted();
    if (!active.stopped) NEWSCR(lines, heading);
  } else {
    NEWPAG(lines, heading);
    active.stopped = listingFailed();
  }
  return !active.stopped;
}

bool startOutput(TableHeading heading) {
  ActiveTable& active = activeTable();
  const bool begins = !active.started && !active.device.isScreen();
  active.started = true;
  return begins ? makeRoom(0, heading) : active.status == 0 && !active.stopped;
}

void writeLine(std::string_view text) {
  if (activeTable().device.isScreen())
    WRSCR(text);
  else
    WRLINE(text);
}

int PTWREC() {
  ActiveTable& active = activeTable();
  FittedRecord& record = active.record;
  if (startOutput(TableHeading::OnNewPage) &&
      makeRoom(static_cast<int>(record.output.size()), TableHeading::OnNewPage)) {
    for (std::size_t i = 0; i < record.output.size(); ++i) {
      OutputLine& line = record.output[i];
      if (active.device.kind == PrintDevice::Separated) placeSeparators(record, i, line.text);
      writeLine(line.text);
      line = {.text = {}, .end = line.end};
    }
  }
  return active.status;
}

int PTWLIN(std::string_view text) {
  if (startOutput(TableHeading::None) && makeRoom(1, TableHeading::None))
    writeLine(text.substr(0, activeTable().device.width));
  return activeTable().status;
}

int PTNEED(int lines, bool columnHeadings) {
  const TableHeading heading = columnHeadings ? TableHeading::OnNewPage : TableHeading::None;
  if (startOutput(heading)) makeRoom(std::max(lines, 0), heading);
  return activeTable().status;
}

int PTNPAG(PageStep step) {
  const ActiveTable& active = activeTable();
  if (!active.started && !active.device.isScreen()) {
    // The table's first output begins a new page, which has room.
    if (step != PageStep::RoomForColumnHeadings) startOutput(TableHeading::OnNewPage);
    return active.status;
  }
  const int headings = static_cast<int>(active.record.columnHeadings.size());
  switch (step) {
    case PageStep::ColumnHeadings:
      makeRoom(headings, TableHeading::Always);
      break;
    case PageStep::NewPage:
      makeRoom(0, TableHeading::OnNewPage);
      break;
    case PageStep::RoomForColumnHeadings:
      makeRoom(headings, TableHeading::None);
      break;
  }
  return active.status;
}

bool PTPEND() {
  const ActiveTable& active = activeTable();
  return active.stopped || (active.status == 0 && !active.device.isScreen() && listingFailed());
}

}  // namespace korvelt
