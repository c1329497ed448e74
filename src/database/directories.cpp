#include "database/directories.h"

#include <algorithm>
#include <utility>

#include "base/io_status.h"
#include "base/packed_text.h"
#include "base/record_files.h"
#include "database/errors.h"
#include "database/model_file.h"
#include "database/open_file.h"

namespace korvelt {
namespace {

// Creates the directory in memory and takes the file pages for its head.
Status createDirectory(ModelFile* file, int number, const DirectoryShape& shape,
                       std::unique_ptr<Directory>& directory) {
  auto created = std::make_unique<Directory>(shape.tables, shape.fields, shape.words);
  if (file) {
    int firstPage;
    if (file->reserve(pagesFor(std::ssize(created->headPages())), firstPage) != Status::Ok)
      return Status::Failed;
    UTPACK(created->control().created, timeStamp());
    for (auto* stamp :
         {&created->control().unusedStamp, &created->control().written, &created->control().opened})
      UTPACK(*stamp, "");
    DirectoryEntry& entry = file->entry(number);
    entry.firstPage = firstPage;
    entry.controlWords = created->controlWords();
    entry.spaceWords = shape.words;
    packText(entry.title, shape.title, 4 * std::size(entry.title));
  }
  directory = std::move(created);
  return Status::Ok;
}

Opening openDirectory(ModelFile& file, int number, std::unique_ptr<Directory>& directory) {
  const std::string damage = loadDirectory(file, number, directory);
  if (!damage.empty()) {
    file.refuse();
    return DSERRO(Opening::NoModel, -13, "DSDIRO", {recordMissing}, file.name() + '\n' + damage);
  }
  if (file.countOpening() != Status::Ok) return Opening::Failed;
  UTPACK(directory->control().opened, timeStamp());
  return Opening::Done;
}

// Ends the program when the file has no place for the directory, or it isn't what the mode needs.
void checkEntry(ModelFile& file, int number, DirectoryMode mode) {
  const int unit = file.unit(), last = file.header().directories;
  if (number < 1 || number > last) DSERRO(-62, "DSDIRO", {unit, number, number, last});
  const bool defined = file.entry(number).firstPage != 0;
  if (mode == DirectoryMode::Create && defined) DSERRO(-61, "DSDIRO", {unit, number});
  if (mode != DirectoryMode::Create && !defined) DSERRO(-63, "DSDIRO", {unit, number});
}

}  // namespace

std::vector<std::unique_ptr<Directory>>& openDirectories() {
  static std::vector<std::unique_ptr<Directory>> directories;
  return directories;
}

Directory* DSIDRL(int unit, int number) {
  for (const auto& directory : openDirectories())
    if (directory->unit == unit && directory->number == number) return directory.get();
  return nullptr;
}

Status DSDIRI(int unit, int number, DirectoryInquiry& result) {
  ModelFile* file = openFile(unit);
  if (!file) return Status::Failed;
  const int last = file->header().directories;
  if (number < 1 || number > last) return Status::Failed;
  const DirectoryEntry& entry = file->entry(number);
  const bool defined = entry.firstPage != 0;
  result = {.title = defined ? UTUNPK(entry.title) : "", .defined = defined, .directories = last};
  return Status::Ok;
}

Opening DSDIRO(int unit, int number, DirectoryMode mode, DirectoryShape& shape) {
  if (unit < 0) DSERRO(-28, "DSDIRO", {unit});
  ModelFile* file = openFile(unit);
  const bool create = mode == DirectoryMode::Create;
  if (unit == 0 && !create) DSERRO(-27, "DSDIRO", {static_cast<int>(mode)});
  if (unit != 0 && !file) DSERRO(-67, "DSDIRO", {unit, number});
  const int most = databaseOptions.directories;
  if (std::ssize(openDirectories()) >= most) DSERRO(-64, "DSDIRO", {unit, number, most});
  if (DSIDRL(unit, number)) DSERRO(-66, "DSDIRO", {unit, number});
  if (file) checkEntry(*file, number, mode);

  std::unique_ptr<Directory> directory;
  if (create) {
    const DirectoryShape standard;
    if (shape.tables < 1) shape.tables = standard.tables;
    if (shape.fields < 1) shape.fields = standard.fields;
    if (shape.words < 1) shape.words = standard.words;
    if (shape.words > largestSpace) DSERRO(-39, "DSDIRO", {shape.words, 4, 3});
    shape.words = pagesFor(shape.words) * pageWords;
    if (createDirectory(file, number, shape, directory) != Status::Ok) return Opening::Failed;
  } else {
    const Opening opened = openDirectory(*file, number, directory);
    if (opened != Opening::Done) return opened;
    shape = {.title = UTUNPK(file->entry(number).title),
             .tables = directory->control().tableSlots,
             .fields = directory->control().fieldSlots,
             .words = directory->spaceWords()};
  }
  directory->unit = unit;
  directory->number = number;
  directory->file = file;
  directory->mode = mode;
  directory->title = shape.title;
  makeCurrent(directory.get());
  openDirectories().push_back(std::move(directory));
  return Opening::Done;
}

Status DSDIRU(int unit, int number) {
  const Directory* directory = DSIDRL(unit, number);
  if (!directory) return DSERRO(Status::Failed, -67, "DSDIRU", {unit, number});
  if (directory->descriptionErrors == 0) return Status::Ok;
  DSERRO(-60, "DSDIRU", {directory->descriptionErrors, unit, number});
  (void)DSDIRS(unit, number, CloseMode::Forget);
  return Status::Failed;
}

Status DSDIRS(int unit, int number, CloseMode mode) {
  const bool saving = mode != CloseMode::Forget && mode != CloseMode::Remove;
  if (unit < 0 || (unit == 0 && saving)) DSERRO(-28, "DSDIRS", {unit});
  Directory* directory = DSIDRL(unit, number);
  if (!directory) return DSERRO(Status::Failed, -67, "DSDIRS", {unit, number});
  ModelFile* file = directory->file;
  if (saving)
    if (file->save() != Status::Ok) return Status::Failed;
  if (mode == CloseMode::SaveAndStayOpen) return Status::Ok;

  if (mode == CloseMode::Forget && file) file->forgetEntry(number);
  if (mode == CloseMode::Remove && file) file->entry(number) = {};
  if (currentDirectory == directory) makeCurrent(nullptr);
  std::erase_if(openDirectories(), [&](const auto& open) { return open.get() == directory; });
  return Status::Ok;
}

}  // namespace korvelt
