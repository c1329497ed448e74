// Files by unit number: the caller chooses a small number and reads or writes whole records with
// it. Listings, dumps, traces and plot files are made here.
//
//   if (int ios = UTOPEN(14, "", "dsdump", ".dmp", FileMode::New, FileForm::Formatted)) ...
//   writeRecord(14, " Number of tables: 5");
//   if (int ios = UTCLSQ(14)) ...              // also tells of an earlier write that failed
//
// The status is 0 or an I/O status number; UTIOER (base/io_status.h) gives its text.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

enum class FileMode {
  Old,      // an existing file, from its start
  Read,     // the same, for reading only
  Append,   // an existing file, writes go to its end
  New,      // a new file; an existing one is kept as NAME.bak
  Scratch,  // a temporary file without a name
  Unknown,  // opened when it exists, created otherwise
};

enum class FileForm {
  Formatted,    // text: a record is a line
  Unformatted,  // bytes: a record stands between two 4-byte lengths
};

// The file name that three pieces make, each without its trailing blanks.
std::string UTFNAM(std::string_view prefix, std::string_view name, std::string_view extension);

// False for names that are too long or hold what no name may hold; they are never opened.
bool isFileName(std::string_view name);

// Opens the file on this unit; what the unit had open before is closed, but never a record file
// (base/record_files.h): ios::unitAlreadyOpen. With a record length, longer records are refused.
[[nodiscard]] int UTOPEN(int unit, std::string_view prefix, std::string_view name,
                         std::string_view extension, FileMode mode, FileForm form,
                         int recordLength = 0);

// UTOPEN for a print file.
[[nodiscard]] int UTOPPR(int unit, std::string_view prefix, std::string_view name,
                         std::string_view extension, FileMode mode);

// Closes the unit; nothing happens when it isn't open. Returns the first write error since the
// opening, if there was one.
[[nodiscard]] int UTCLSQ(int unit);
[[nodiscard]] inline int UTCLOS(int unit) { return UTCLSQ(unit); }

bool unitIsOpen(int unit);

// Writes one record. After a failure nothing more is written, and every later write and UTCLSQ
// give the same status: a caller that writes many records may ask only at the end.
int writeRecord(int unit, std::string_view record);

// Reads the next record; ios::endOfFile after the last.
[[nodiscard]] int readRecord(int unit, std::string& record);

// Goes back to the first record, to read what was written. A write ends the file after its record.
[[nodiscard]] int rewindUnit(int unit);

// Gives the file `from` the name `to`, which replaces an older file `to` in one step. 1 when there
// is no file `from`, -1 when the system refuses, ios::badFileName when a name is too long.
[[nodiscard]] int UTBACK(std::string_view from, std::string_view to);

// The units that stand for the standard input and output: 5 and 6 until set.
struct StandardUnits {
  int input = 5;
  int output = 6;
};
StandardUnits UTUNIT();
void UTUNIT(StandardUnits units);

}  // namespace korvelt
