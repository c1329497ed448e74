#include "database/current_directory.h"

#include "database/directories.h"

namespace korvelt {

DirectoryName DSCDIR() {
  if (!currentDirectory) return {};
  return {currentDirectory->unit, currentDirectory->number};
}

Status DSSDIR(DirectoryName directory) {
  if (directory == DirectoryName{} || directory == DSCDIR()) return Status::Ok;
  Directory* open = DSIDRL(directory.unit, directory.number);
  if (!open) return Status::Failed;
  makeCurrent(open);
  return Status::Ok;
}

int DEDIR() { return DSCDIR().number; }

void setDEDIR(int number) { (void)DSSDIR({DSCDIR().unit, number}); }

InDirectory::InDirectory(DirectoryName directory) : before_(DSCDIR()) { (void)DSSDIR(directory); }

InDirectory::~InDirectory() { (void)DSSDIR(before_); }

}  // namespace korvelt
