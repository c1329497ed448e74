// Model files as a whole: opening, creating, saving and closing them.
//
// A model file is never half written. Between save points all changes stay in memory; a save point
// makes the file hold them all, and whenever the program is killed, the file is found as the last
// save point left it (page_file.h tells how).
#pragma once

#include <string>

#include "base/banners.h"
#include "database/directories.h"

namespace korvelt {

inline constexpr Banner databaseBanner{"DS", "", "6.5-09", "", "", " 6-OCT-2010"};

struct DatabaseOptions {
  int directories = 10;  // that can be open at a time
  int errorUnit = 6;
  int dumpUnit = 14;  // where a dump is written before a fatal end
};
inline DatabaseOptions databaseOptions;  // set by DSINIT, read by everyone

// Initialises the database, once in a run, before any file is opened.
void DSINIT(const DatabaseOptions& options = {});

// The fixed numbers of the database.
struct DatabaseConfiguration {
  int version = newHeader.version;
  int integerBytes = newHeader.integerBytes;
  int realBytes = newHeader.realBytes;
  int doubleBytes = newHeader.doubleBytes;
  int longestTextKey = korvelt::longestTextKey;
  int pages = 64;  // in memory at least
  int pageWords = korvelt::pageWords;
};
DatabaseConfiguration DSCONF();

enum class FileStatus { Create, Open, Scratch };

// Creates a model file with room for `directories` directories, keeping an existing file as
// ".bak", or opens one and tells its room.
[[nodiscard]] Opening DSDBFO(int unit, FileStatus status, const std::string& name,
                             int& directories);

// Closes the file of a unit with all its directories; CloseMode::SaveAll (with unit 0) all files.
// CloseMode::Remove deletes the file, and one that it replaced when it was created comes back.
Status DSDBFS(int unit, CloseMode mode);

// Saves all that was changed in all open files, if the last save is at least `age` seconds old.
// To be called between commands, never inside one. A failure is reported, leaves the file as it
// was, and everything is tried again at the next save point.
Status savePoint(double age = 0);
// When the last save point that didn't fail was made, as 09:07:03.
std::string timeOfLastSave();

// Saves before work that may take long and may be killed, but not where that would happen so often
// that saving takes a considerable share of the time. The save point behind the work tells of a
// failure.
void savePointBeforeWork();

// For a fatal end: lets go of all files without writing to them.
void abandonFiles();

}  // namespace korvelt
