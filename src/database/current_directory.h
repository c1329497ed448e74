#pragma once

#include "base/status.h"

namespace korvelt {

// A model file holds up to ten directories, each with tables of its own. Every routine of the
// database works on the current one; opening a directory makes it current.
struct DirectoryName {
  int unit = 0;
  int number = 0;  // 0: none

  bool operator==(const DirectoryName&) const = default;
};

// The current directory.
DirectoryName DSCDIR();

// Makes an open directory current. Fails when it is not open; "none" does nothing.
Status DSSDIR(DirectoryName directory);

// The number of the current directory, and the change to another one of the same file. One that is
// not open leaves the current one.
int DEDIR();
void setDEDIR(int number);

// Makes a directory current for as long as this object lives.
class InDirectory {
 public:
  explicit InDirectory(DirectoryName directory);
  ~InDirectory();
  InDirectory(const InDirectory&) = delete;
  InDirectory& operator=(const InDirectory&) = delete;

 private:
  DirectoryName before_;
};

}  // namespace korvelt
