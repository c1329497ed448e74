// Print tables, on the screen or in the listing file. Reports make and write them with ReportTable
// (report_table.h), and fill their fields with the routines under "Printing". Behind it:
//
//   if (PTDEFT("POINTS", Placement::Columns)) {
//     PTTHDR("FATIGUE POINTS");
//     PTDFLD({"Name", "Name of the fatigue point", FieldForm::Text, 8});
//     PTDFLD({"Life", "Fatigue life in years", FieldForm::Fixed, 10, 2});
//     (void)PTTEND();                     // PTACTV tells when there is no table
//   }
//   if (PTACTV("POINTS") != PrintStatus::Ok) ...
//   PTWNOM();                             // explains the columns
//   PTNPAG(PageStep::ColumnHeadings);
//   for (const FatiguePoint& point : points) {
//     PTPCVA(1, point.name);
//     PTPDVA(2, point.life);
//     if (PTWREC() != PrintStatus::Ok || PTPEND()) break;
//   }
//
// No call needs a check of its own: after the first error of a definition the rest of it does
// nothing and PTTEND returns the error; after the first error of an activated table nothing more
// is printed, and every later call that returns a status returns that error.
#pragma once

#include <string>
#include <string_view>

#include "base/listing/print_status.h"

namespace korvelt {

// The text of a status, for a message.
std::string PTMTXT(PrintStatus status);

// ---- Defining

enum class Placement {
  Given,    // each field says its column
  Packed,   // side by side; shorter lines of a record end with the longest
  Columns,  // fields of all lines stand centred in common columns
};

enum class FieldForm { Text, Integer, Fixed, Exponent };

struct PrintField {
  std::string label;        // column heading, at most 60 characters
  std::string explanation;  // for PTWNOM; ".BR." in it begins a new line, ".SP." leaves one free
  FieldForm form = FieldForm::Text;
  int width = 0;     // in characters; 0: as PTDCHR, PTDINT or PTDDBL say
  int decimals = 0;  // 0: as PTDDBL says
  int column = 0;    // of its first character, counted from 1; only for Placement::Given
};

// Begins the definition of a table, name of at most 10 characters. False when there is one of that
// name already: it can be used, or deleted and defined anew. Of six tables the oldest goes.
bool PTDEFT(std::string_view name, Placement placement);

// Adds a line to the table's header (the first 5 are printed) or to its nomenclature.
void PTTHDR(std::string_view text);
void PTNTXT(std::string_view text);

// Adds the next field to a line of the record: at most 8 lines of 36 fields.
void PTDFLD(PrintField field, int line = 1);

// Set the form of the table's fields that don't tell theirs. Without these calls: texts and
// integers have 8 characters, real numbers 10 with 3 decimals and 1 digit before the point of the
// exponent form.
void PTDCHR(int width);
void PTDINT(int width);
void PTDDBL(int width, int decimals, int leadingDigits = 1);

// Whether PTWNOM lists the fields and the lines of PTNTXT; without this call it lists both. Also
// for a table that is active.
void PTTOPT(bool fields, bool lines);

// Ends the definition. After an error there is no such table.
[[nodiscard]] PrintStatus PTTEND();

// Deletes a table, if there is one of that name.
PrintStatus PTDELT(std::string_view name);

// ---- Activating

// A new listing: the next table's sub pages count from 1.
void PTNEWP();

// Which of the tables activated from now on begin on a new page; without this call all do.
enum class PageBreak { EveryTable, NoTable, OnlyNextTable, AllButNextTable };
void PTSPBR(PageBreak rule);

// Fits a table to the device that is selected and makes it the one that the calls below print.
[[nodiscard]] PrintStatus PTACTV(std::string_view name);

// ---- Printing

// Put a value into a field of the current record, counted from 1. A text that is too long is cut,
// a number that is too long shows as stars.
void PTPCVA(int field, std::string_view value, int line = 1);
void PTPIVA(int field, int value, int line = 1);
void PTPDVA(int field, double value, int line = 1);

// Puts a text into a field of any form, such as "Undefined" in place of a number.
enum class TextRoom { Field, RestOfLine };
void PTPFTX(int field, std::string_view text, TextRoom room = TextRoom::Field, int line = 1);

// Writes the record, which is blank afterwards. It never parts at the end of a page.
PrintStatus PTWREC();

// Writes a line of text.
PrintStatus PTWLIN(std::string_view text = {});

// Writes the nomenclature: each field's label and explanation, then the lines of PTNTXT. The
// screen does without.
PrintStatus PTWNOM();

// Begins a new page, with or without the column headings, when so many lines don't fit any more. Of
// more than half a page only the beginning stays together.
PrintStatus PTNEED(int lines, bool columnHeadings = false);

enum class PageStep {
  ColumnHeadings,         // writes them here, or on a new page when they don't fit
  NewPage,                // with column headings
  RoomForColumnHeadings,  // a new page when they would not fit; doesn't write them
};
PrintStatus PTNPAG(PageStep step);

// True when nothing more will be printed because the user stopped the output on the screen or the
// file can't be written: asked after each output, so that a long report ends soon.
bool PTPEND();

}  // namespace korvelt
