// Creating, opening and closing the directories of model files. Unit 0 stands for directories that
// live in memory only.
#pragma once

#include <string>

#include "base/status.h"
#include "database/directory.h"

namespace korvelt {

// What comes of opening a file, or a directory of it. A message has told of all but Done.
enum class Opening {
  Done,
  NotClosedBefore,  // the file is open; who had it before hasn't closed it
  NoAccess,         // another program has it, or it may not be read and written
  NoModel,          // or a damaged one, or one of another version
  Failed
};
constexpr bool isOpen(Opening result) { return result <= Opening::NotClosedBefore; }

struct DirectoryShape {
  std::string title;
  // Room for tables and fields, and the largest size of the records in words. Values below 1 give
  // these defaults.
  int tables = 48;
  int fields = 144;
  int words = 16777216;
};

// Creates directory `number` of the file with the given shape, or opens it and tells its shape.
// The directory becomes the current one.
[[nodiscard]] Opening DSDIRO(int unit, int number, DirectoryMode mode, DirectoryShape& shape);

// To be called after all tables and fields were defined: closes the directory again, without
// saving, when there were errors in their descriptions.
Status DSDIRU(int unit, int number);

enum class CloseMode {
  SaveAll,  // all directories of all files; for a single directory like `Save`
  Save,
  SaveAndStayOpen,
  Forget,  // what was changed since the last save point is lost
  Remove,  // forget it, and remove it from the file
};

// Closes one directory. The one that was current before stays current if it is still open.
Status DSDIRS(int unit, int number, CloseMode mode);

struct DirectoryInquiry {
  std::string title;
  bool defined = false;
  int directories = 0;  // how many the file has room for
};

// Tells what directory `number` of an open file is, without opening it.
Status DSDIRI(int unit, int number, DirectoryInquiry& result);

// The open directory of this unit and number, nullptr when it isn't open.
Directory* DSIDRL(int unit, int number);

}  // namespace korvelt
