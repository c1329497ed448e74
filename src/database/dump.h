// A readable report of the database as it is in memory, for whoever looks for the reason of a fatal
// error.
#pragma once

namespace korvelt {

// The sections of the report; all but the first tell of the current directory.
enum class DumpSection {
  All,  // everything of every open directory but the deleted areas
  Overview,
  Directory,
  Tables,
  Fields,
  RecordAccess,
  Blocks,
  DeletedAreas,
  Descriptions,
};

// Writes the report to a new file "dsdump.dmp" through this unit. A negative unit stands for one
// that is open, and stays so.
void writeDump(int unit, DumpSection section = DumpSection::All);

}  // namespace korvelt
