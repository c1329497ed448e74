// Print tables from the inside: their definitions, and the one that is being printed.
#pragma once

#include <list>
#include <string>
#include <string_view>
#include <vector>

#include "base/listing/devices.h"
#include "base/listing/page_writer.h"
#include "base/listing/print_status.h"
#include "base/listing/print_table.h"

namespace korvelt {

// ---- Definitions

// A field in the layout of its table, where nothing limits the width. Its cell holds the value and
// the label; columns count from 1.
struct TableField : PrintField {
  int leadingDigits = 1;
  int cellStart = 0;
  int cellWidth = 0;
};

struct PrintTable {
  std::string name;
  Placement placement = Placement::Columns;
  std::vector<std::string> header;
  std::vector<std::string> notes;
  std::vector<std::vector<TableField>> lines;  // of the record

  int textWidth = 8;
  int integerWidth = 8;
  int realWidth = 10;
  int realDecimals = 3;
  int leadingDigits = 1;

  bool listsFields = true;
  bool listsNotes = true;
};

// The tables that are defined, the oldest first.
const std::list<PrintTable>& printTables();
PrintTable* printTable(std::string_view name);
void forgetTables();

// A field of the record, counted from 0. One that isn't there means that the module is broken: its
// state is written to the dump file and the program ends.
const TableField& PTGFPR(const PrintTable& table, std::size_t line, std::size_t field);

// Writes all tables and devices to the file PTDUMP.DMP, as well as it can.
void PTDUMP();

// Places the fields of all lines in their cells.
[[nodiscard]] PrintStatus layOut(PrintTable& table);

// ---- The active table

// Where a field lies on the device.
struct TableCell {
  int output;  // the line of the record as it is printed, counted from 0
  int start;
  int width;
  int value;              // column of the value's first character
  std::string text = {};  // the value; it may run over the fields behind its own
};

// The record as it fits on the device, which may take more lines than the table defines.
struct FittedRecord {
  std::vector<std::vector<TableCell>> cells;  // by line and field, as in the table
  std::vector<int> lineEnds;                  // last column of each output line
  std::vector<std::string> columnHeadings;    // the last one is the underline
};
[[nodiscard]] PrintStatus fitRecord(const PrintTable& table, const ListingDevice& device,
                                    FittedRecord& record);

// An output line with what its cells hold. For spreadsheets each cell but the last has a semicolon
// behind it, and a text that is longer than its cell moves what follows.
std::string composeLine(const FittedRecord& record, int output, PrintDevice kind);
std::string withoutSemicolons(std::string_view text);

struct ActiveTable {
  PrintTable* table = nullptr;
  ListingDevice device;
  FittedRecord record;
  bool started = false;  // whatever comes first begins a new page
  bool stopped = false;  // by the user, or because the file can't be written
  PrintStatus status = PrintStatus::TableNotActive;
};
ActiveTable& activeTable();

// Begin the table's first page and make room for so many lines; false when nothing may be written.
bool startOutput(TableHeading heading);
bool makeRoom(int lines, TableHeading heading);

// Writes a line of text where there is room. For spreadsheets it has commas in place of semicolons,
// which are in no line but those of the table.
void writeLine(std::string_view text);

}  // namespace korvelt
