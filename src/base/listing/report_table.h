// What reports print with: a print table with one way to fail and one way to end early.
//
//   PTNEWP();
//   ReportTable table({.name = "POINTS", .header = {"FATIGUE POINTS"}, .fields = {...}});
//   table.explainFields();
//   table.headings();
//   for (const FatiguePoint& point : points) {
//     PTPCVA(1, point.name);  // the fields of the record
//     if (!table.record()) break;
//   }
//   return table.finish();
//
// After an error, or when the person has stopped the output, nothing more is printed. So a report
// asks goesOn() only where it would compute much in vain.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/listing/print_table.h"
#include "base/status.h"

namespace korvelt {

// Characters in a line of a centred report: 131 on a landscape page of a file, else 79.
int RPLWID();

bool isPrintedOnScreen();

struct ReportLayout {
  std::string name;
  std::vector<std::string> header;
  std::vector<PrintField> fields;
  std::vector<std::vector<PrintField>> furtherLines = {};  // of each record
  // Of a table that is centred on the page, and whose fields tell their columns, from 0 at its left
  // edge. 0: the fields stand side by side, from the left edge of the page.
  int width = 0;
  int textWidth = 12;
  int numberWidth = 12, decimals = 5;
  bool isPart = false;                  // of a larger report: goes on where that one has ended
  std::vector<std::string> notes = {};  // behind the explanations of the fields
};

// A centred table: gives fields their columns, one blank between them, and the table its width.
ReportLayout sideBySide(ReportLayout layout);

// Fills a field with a number, or with "Undefined".
void putNumber(int field, const std::optional<double>& number);

class ReportTable {
 public:
  explicit ReportTable(const ReportLayout& layout);

  // False: nothing more is printed.
  bool goesOn() const { return status_ == PrintStatus::Ok && !PTPEND(); }

  void line(std::string_view text = {});
  void centred(std::string_view text);
  // What only the screen shows, which has no header that tells what the report is about.
  void onScreen(const std::vector<std::string>& lines);
  void space(int lines = 1);

  // Lines in a box, the longest of which makes its width. The text of `divider` is an inner rule.
  void box(const std::vector<std::string>& lines);
  static constexpr std::string_view divider = "**** DIVIDE ****";

  // An object of the model: what it is, its name and its description, centred in a box.
  void objectBox(std::string_view kind, std::string_view name, std::string_view description);

  // Explains the fields and writes the headings of the columns, as most reports begin.
  void begin();

  void need(int lines);            // on this page, or begins a new one
  void needForRecords(int lines);  // the same, with the headings of the columns on a new page
  void headings();                 // of the columns
  void explainFields();
  bool record();  // writes it; whether there may be more

  // Error after a message when nothing more can be printed.
  Status finish();

 private:
  void note(PrintStatus status);

  std::string name_;
  PrintStatus status_ = PrintStatus::Ok;
};

}  // namespace korvelt
