// An open model file: its pages, and in memory its first words with the table of directories.
// For the database itself; model_file.h is the way in for everybody else.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "database/directories.h"
#include "database/page_file.h"

namespace korvelt {

class ModelFile {
 public:
  ModelFile(int unit, std::string name) : unit_(unit), name_(std::move(name)), pages_(unit) {}

  Opening create(int directories, bool scratch);
  Opening open();

  int unit() const { return unit_; }
  const std::string& name() const { return name_; }
  PageFile& pages() { return pages_; }
  FileHeader& header() { return *reinterpret_cast<FileHeader*>(front_.data()); }
  DirectoryEntry& entry(int number) {
    return reinterpret_cast<DirectoryEntry*>(front_.data() + sizeof(FileHeader) / 4)[number - 1];
  }

  // Puts an entry back to what the file holds: a directory that was never saved doesn't exist.
  void forgetEntry(int number);

  // Takes new pages at the end of the file.
  Status reserve(int count, int& firstPage);

  // Counts the opening in the file itself, once. A file that is refused before was never counted
  // and stays as it was, to the byte.
  Status countOpening();
  void refuse() { refused_ = true; }

  // Makes the file hold all that was changed in its directories.
  Status save() { return save(false); }
  // Closes the file; a failure leaves it closed as the last save point left it.
  Status close(bool saving);
  Status remove() { return pages_.remove() == 0 ? Status::Ok : Status::Failed; }

 private:
  Status save(bool closing);
  bool leavesRoomToSave(int newPages) const;

  int unit_;
  std::string name_;
  PageFile pages_;
  std::vector<int32_t> front_;  // header and table of directories, whole pages
  bool openingCounted_ = false;
  bool refused_ = false;
};

// The open file of a unit, nullptr when there is none.
ModelFile* openFile(int unit);

// All open directories, in the order of their opening.
std::vector<std::unique_ptr<Directory>>& openDirectories();

// The date and time as a model file shows them: "05-MAR-27 09:07:03".
std::string timeStamp();

// Reads a directory with all its records and checks everything: what comes from a file is trusted
// after this. Returns what is wrong with it, or nothing.
std::string loadDirectory(ModelFile& file, int number, std::unique_ptr<Directory>& directory);

}  // namespace korvelt
