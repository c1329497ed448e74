#include "base/listing/page_writer.h"

#include <algorithm>
#include <map>

#include "base/clock.h"
#include "base/end_process.h"
#include "base/files.h"
#include "base/hooks.h"
#include "base/messages.h"
#include "base/number_fields.h"
#include "base/options.h"
#include "base/plain_text.h"
#include "base/text.h"
#include "base/text_list.h"

namespace korvelt {
namespace {

using Lines = std::vector<std::string>;

constexpr int narrow = 79;
constexpr int printerWidth = 132;
constexpr int widestListing = printerWidth - 1;  // beside the blank column before every record
constexpr int noPageBreaks = 100000;

struct Page {
  int unit = 6;
  int lines = 60;
  int width = printerWidth;
  int lineFeeds = 1;
  int used = noPageBreaks;             // the first line begins a page
  std::map<std::string, int> numbers;  // of the last pages, by listing
  std::string listing;
  int subNumber = 0;
  Lines mainHeading, subHeading, tableHeading;
  std::string newPage = "\f";
  bool failed = false;
  bool endsWithTableHeading = false;
};
Page page;

int headingLines() {
  return static_cast<int>(page.mainHeading.size() + page.subHeading.size() +
                          page.tableHeading.size());
}

// ---- Headings

// The main and the sub heading stay within this width, also on wider pages.
int headingWidth() { return page.width > printerWidth ? widestListing : page.width; }
bool isNarrow() { return headingWidth() <= narrow; }
int textColumn() { return isNarrow() ? 19 : 36; }

struct HeadingRule {
  std::string_view routine;
  int mostLines;
  std::string_view tooMany;
  int room;
  std::string_view tooLong;
};

void setHeading(Lines& heading, Lines lines, const HeadingRule& rule) {
  for (std::string& line : lines) line.resize(trimEnd(line).size());
  const int count = static_cast<int>(lines.size());
  if (count > rule.mostLines) ILLUSE(rule.routine, rule.tooMany, count);
  const int total = headingLines() - static_cast<int>(heading.size()) + count;
  if (total >= page.lines) ILLUSE(rule.routine, "PAGE SIZE LESS THAN HEADING SIZE", total);
  if (CsArrMaxLen(lines) > rule.room) ILLUSE(rule.routine, rule.tooLong, CsArrMaxLen(lines));
  heading = std::move(lines);
}

std::string pageNumber(int number) { return integerField(number, 6); }

Lines mainHeading() {
  Lines lines;
  for (const std::string& text : page.mainHeading)
    placeText(lines.emplace_back(), textColumn(), text);
  std::string& first = lines.front();
  if (isNarrow()) {
    placeText(first, 1, UTDATE());
    placeText(first, 13, UTTIME().substr(0, 5));
  } else {
    placeText(first, 1, "DATE: " + UTDATE());
    placeText(first, 19, "TIME: " + UTTIME());
  }
  placeText(first, headingWidth() - 11, "PAGE: ");
  placeText(first, headingWidth() - 6, pageNumber(page.numbers[page.listing]));
  return lines;
}

Lines subHeading() {
  Lines lines;
  for (const std::string& text : page.subHeading)
    placeText(lines.emplace_back(), textColumn(), text);
  placeText(lines.back(), headingWidth() - 15, "SUB PAGE: ");
  placeText(lines.back(), headingWidth() - 6, pageNumber(page.subNumber));
  return lines;
}

// ---- Writing

// A cut listing must not pass for a complete one: the first record that can't be written is told.
void write(std::string_view record) {
  const int ios = writeRecord(page.unit, record);
  if (ios == 0 || page.failed) return;
  page.failed = true;
  MSGPUT("The print listing can't be written and is not complete.");
  MSGOPR(ios);
  MSGUSE(Level::Error);
}

void writeText(std::string_view text, int width) {
  text = trimEnd(text.substr(0, width));
  write(' ' + (text.empty() ? " " : withoutControls(text)));
  ++page.used;
  page.endsWithTableHeading = false;
}

void showText(std::string_view text) {
  hooks().showPrintLine(trimEnd(text.substr(0, page.width)));
  ++page.used;
  page.endsWithTableHeading = false;
}

int listingWidth() { return page.width == printerWidth ? widestListing : page.width; }

void writeTableHeading() {
  if (page.endsWithTableHeading) return;
  for (const std::string& line : page.tableHeading) writeText(line, listingWidth());
  page.endsWithTableHeading = true;
}

void showTableHeading() {
  if (page.endsWithTableHeading) return;
  for (const std::string& line : page.tableHeading) showText(line);
  page.endsWithTableHeading = true;
}

bool fits(int lines) { return lines != 0 && lines * page.lineFeeds + page.used < page.lines; }

enum class UnderHeadings { BlankLine, Nothing };

void startPage(UnderHeadings under) {
  page.used = 0;
  page.endsWithTableHeading = false;
  write(page.newPage);
  const int width = std::min(page.width, widestListing);
  const auto writeHeading = [&](const Lines& lines) {
    for (const std::string& line : lines) writeText(line, width);
    if (under == UnderHeadings::BlankLine) writeText("", width);
  };
  if (!page.mainHeading.empty()) {
    ++page.numbers[page.listing];
    writeHeading(mainHeading());
  }
  if (!page.subHeading.empty()) {
    ++page.subNumber;
    writeHeading(subHeading());
  }
}

// How WRLINE and WRSCR begin a page by themselves.
void turnPage(int lines) {
  if (fits(lines)) return;
  startPage(UnderHeadings::Nothing);
  writeTableHeading();
}

void turnScreen(int lines) {
  if (fits(lines)) return;
  page.used = 0;
  showTableHeading();
}

}  // namespace

void PTPDEF() {
  page = {};
  if (int lines; UTOPTI("PRINT-PAGESIZE", lines)) page.lines = lines < 1 ? noPageBreaks : lines;
  std::string form;
  if (UTOPTT("PRINT-FORMFEED", form) && CsEqualNc(form, "FORTRAN")) page.newPage = '1';
}

void INIUNI(int unit, std::string_view listing) {
  if (unit < 1 || unit > 99) ILLUSE("INIUNI", "IMPERMISSIBLE FORTRAN UNIT NO.", unit);
  page.unit = unit;
  page.listing = listing;
  page.failed = false;
}

void INIPAG(int lines, int width, int lineFeeds) {
  if (headingLines() >= lines) ILLUSE("INIPAG", "PAGE SIZE LESS THAN HEADING SIZE", headingLines());
  if (width < 1 || width > widestPage) ILLUSE("INIPAG", "TOO MANY CHARACTERS PER LINE", width);
  if (lineFeeds < 1 || lineFeeds >= lines - headingLines())
    ILLUSE("INIPAG", "IMPERMISSIBLE NO. OF LINFEEDS", lineFeeds);
  page.lines = lines;
  page.width = width;
  page.lineFeeds = lineFeeds;
}

int mainHeadingRoom() { return std::max(headingWidth() - (isNarrow() ? 31 : 50), 0); }
int subHeadingRoom() { return std::max(headingWidth() - (isNarrow() ? 35 : 54), 0); }

void MAIHDG(Lines lines, PageNumbers numbers) {
  setHeading(page.mainHeading, std::move(lines),
             {"MAIHDG", 5, "TOO MANY LINES IN MAIN HEADING", mainHeadingRoom(),
              "MAIN HEADING LINE TOO LONG"});
  if (numbers == PageNumbers::Restart) page.numbers[page.listing] = 0;
}

void SUBHDG(Lines lines, PageNumbers numbers) {
  setHeading(page.subHeading, std::move(lines),
             {"SUBHDG", 5, "TOO MANY LINES IN SUB HEADING", subHeadingRoom(),
              "SUB HEADING LINE IS TOO LONG"});
  if (numbers == PageNumbers::Restart) page.subNumber = 0;
}

void TABHDG(Lines lines) {
  page.endsWithTableHeading = false;
  setHeading(
      page.tableHeading, std::move(lines),
      {"TABHDG", 15, "TOO MANY LINES IN TABLE HEADING", page.width, "TABLE HEADING LINE TOO LONG"});
}

void NEWPAG(int lines, TableHeading heading) {
  const bool room = fits(lines);
  if (!room) startPage(UnderHeadings::BlankLine);
  if (heading == TableHeading::Always || (!room && heading == TableHeading::OnNewPage))
    writeTableHeading();
}

void NEWSCR(int lines, TableHeading heading) {
  const bool room = fits(lines);
  if (!room) page.used = 0;
  if (heading == TableHeading::Always || (!room && heading == TableHeading::OnNewPage))
    showTableHeading();
}

void WRLINE(std::string_view text) {
  text = trimEnd(text);
  if (const int length = static_cast<int>(text.size()); length > page.width) {
    turnPage(5);
    page.used += 5;
    for (int i = 0; i < 3; ++i) write("");
    write("  ***WARNING*** FROM PRINT MODULE. ");
    write(" NEXT LINE HAS " + integerField(length, 4) + " CHARACTERS - TRUNCATED TO" +
          integerField(page.width, 4));
  }
  if (page.used >= page.lines) turnPage(0);
  writeText(text, listingWidth());
  for (int i = 1; i < page.lineFeeds; ++i, ++page.used) write(" ");
}

void WRSCR(std::string_view text) {
  text = trimEnd(text);
  if (static_cast<int>(text.size()) > page.width) {
    turnScreen(5);
    page.used += 5;
    hooks().showPrintLine("** Print WARNING: Next line truncated");
  }
  if (page.used >= page.lines) turnScreen(0);
  showText(text);
  for (int i = 1; i < page.lineFeeds; ++i) showText("");
}

int NLUSED() { return page.used; }
int NLPAGE() { return page.lines; }
bool endsWithTableHeading() { return page.endsWithTableHeading; }
void startScreen() {
  page.used = 0;
  page.endsWithTableHeading = false;
}
bool listingFailed() { return page.failed; }

void ILLUSE(std::string_view routine, std::string_view problem, int value) {
  const auto write = [](const std::string& text) { writeRecord(UTUNIT().output, ' ' + text); };
  write("***** ILLEGAL USE OF \"TUVESK\" MODULE *****");
  write("      SUBROUTINE: " + std::string(routine));
  write("     " + std::string(problem) + ' ' + std::to_string(value));
  fatalEnd();
}

}  // namespace korvelt
