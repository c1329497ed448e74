#include "base/listing/report_table.h"

#include <algorithm>

#include "base/listing/devices.h"
#include "base/messages.h"
#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::size_t widestBox = 75;

}  // namespace

ReportLayout sideBySide(ReportLayout layout) {
  layout.width = 0;
  for (PrintField& field : layout.fields) {
    field.column = layout.width;
    layout.width += field.width + 1;
  }
  --layout.width;
  return layout;
}

int RPLWID() {
  constexpr int landscape = 131, portrait = 79;
  const ListingDevice* device = currentDevice();
  const bool isWide = device && device->kind == PrintDevice::Listing && device->width == landscape;
  return isWide ? landscape : portrait;
}

bool isPrintedOnScreen() { return currentDevice() && currentDevice()->isScreen(); }

ReportTable::ReportTable(const ReportLayout& layout) : name_(layout.name) {
  const bool isCentred = layout.width > 0;
  PTDELT(name_);  // it may have been made for another page
  PTDEFT(name_, isCentred ? Placement::Given : Placement::Columns);
  for (const std::string& text : layout.header) PTTHDR(text);
  PTDCHR(layout.textWidth);
  PTDDBL(layout.numberWidth, layout.decimals);
  const int first = isCentred ? std::max(1, (RPLWID() - layout.width) / 2) : 0;
  int line = 1;
  const auto define = [&](const std::vector<PrintField>& fields) {
    for (PrintField field : fields) {
      field.column += first;
      PTDFLD(std::move(field), line);
    }
    ++line;
  };
  define(layout.fields);
  for (const std::vector<PrintField>& fields : layout.furtherLines) define(fields);
  for (const std::string& text : layout.notes) PTNTXT(text);
  note(PTTEND());
  if (status_ != PrintStatus::Ok) return;
  if (layout.isPart) PTSPBR(PageBreak::AllButNextTable);
  note(PTACTV(name_));
}

void putNumber(int field, const std::optional<double>& number) {
  if (number)
    PTPDVA(field, *number);
  else
    PTPFTX(field, "Undefined");
}

void ReportTable::note(PrintStatus status) {
  if (status_ == PrintStatus::Ok) status_ = status;
}

void ReportTable::line(std::string_view text) {
  if (status_ == PrintStatus::Ok) note(PTWLIN(text));
}
void ReportTable::centred(std::string_view text) { line(CSEDIT(text, Edit::Centre, RPLWID())); }
void ReportTable::onScreen(const std::vector<std::string>& lines) {
  if (!isPrintedOnScreen()) return;
  for (const std::string& text : lines) line(text);
}
void ReportTable::space(int lines) {
  for (; lines > 0; --lines) line();
}

void ReportTable::box(const std::vector<std::string>& lines) {
  std::size_t width = 0;
  for (const std::string& text : lines)
    if (text != divider) width = std::max(width, text.size());
  width = std::min(width, widestBox);
  const std::string rule = '+' + std::string(width + 2, '-') + '+';
  centred(rule);
  for (const std::string& text : lines)
    centred(text == divider ? rule : "! " + padded(text, static_cast<int>(width)) + " !");
  centred(rule);
}

void ReportTable::objectBox(std::string_view kind, std::string_view name,
                            std::string_view description) {
  std::vector<std::string> lines{std::string(kind), std::string(divider), std::string(name)};
  if (!CsIsBlank(description)) lines.emplace_back(description);
  std::size_t width = 0;
  for (std::string& text : lines) {
    if (text == divider) continue;
    text = trimEnd(std::string_view(text).substr(0, widestBox));
    width = std::max(width, text.size());
  }
  for (std::string& text : lines)
    if (text != divider) text = CSEDIT(text, Edit::Centre, static_cast<int>(width));
  box(lines);
}

void ReportTable::begin() {
  explainFields();
  line();
  headings();
}

void ReportTable::need(int lines) {
  if (status_ == PrintStatus::Ok) note(PTNEED(lines));
}
void ReportTable::needForRecords(int lines) {
  if (status_ == PrintStatus::Ok) note(PTNEED(lines, true));
}
void ReportTable::headings() {
  if (status_ == PrintStatus::Ok) note(PTNPAG(PageStep::ColumnHeadings));
}
void ReportTable::explainFields() {
  if (status_ == PrintStatus::Ok) note(PTWNOM());
}

bool ReportTable::record() {
  if (status_ == PrintStatus::Ok) note(PTWREC());
  return goesOn();
}

Status ReportTable::finish() {
  if (status_ == PrintStatus::Ok) return Status::Ok;
  PTDELT(name_);
  // What is wrong with a file has been told with its name.
  if (status_ != PrintStatus::OpenFailed && status_ != PrintStatus::TitlePageFailed)
    say(Level::StrongWarning, PTMTXT(status_));
  return Status::Error;
}

}  // namespace korvelt
