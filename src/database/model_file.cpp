#include "database/model_file.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <vector>

#include "base/clock.h"
#include "database/errors.h"
#include "database/open_file.h"

namespace korvelt {
namespace {

std::vector<std::unique_ptr<ModelFile>> files;
std::chrono::steady_clock::time_point lastSave;
std::string lastSuccess;  // the time on the clock

// Drops the directories of a file, or of none, out of memory.
void releaseDirectories(const ModelFile* file) {
  if (currentDirectory && currentDirectory->file == file) makeCurrent(nullptr);
  std::erase_if(openDirectories(), [&](const auto& directory) { return directory->file == file; });
}

Status closeFile(ModelFile& file, CloseMode mode) {
  if (mode == CloseMode::SaveAndStayOpen) return file.save();
  const Status status =
      mode == CloseMode::Remove ? file.remove() : file.close(mode != CloseMode::Forget);
  releaseDirectories(&file);
  std::erase_if(files, [&](const auto& open) { return open.get() == &file; });
  return status;
}

}  // namespace

ModelFile* openFile(int unit) {
  for (const auto& file : files)
    if (file->unit() == unit) return file.get();
  return nullptr;
}

void DSINIT(const DatabaseOptions& options) {
  if (options.directories < 1) DSERRO(-24, "DSINIT", {options.directories});
  databaseOptions = options;
}

DatabaseConfiguration DSCONF() { return {}; }

Opening DSDBFO(int unit, FileStatus status, const std::string& name, int& directories) {
  if (unit < 1) DSERRO(-28, "DSDBFO", {unit});
  if (openFile(unit)) DSERRO(-29, "DSDBFO", {unit});
  auto file = std::make_unique<ModelFile>(unit, name);
  Opening result;
  if (status == FileStatus::Open) {
    result = file->open();
  } else {
    if (directories < 1) DSERRO(-26, "DSDBFO", {directories});
    result = file->create(directories, status == FileStatus::Scratch);
  }
  if (!isOpen(result)) return result;
  directories = file->header().directories;
  files.push_back(std::move(file));
  lastSave = std::chrono::steady_clock::now();
  lastSuccess = UTTIME();
  return result;
}

Status DSDBFS(int unit, CloseMode mode) {
  if (mode == CloseMode::SaveAll) {
    Status status = Status::Ok;
    while (!files.empty())
      if (closeFile(*files.front(), mode) != Status::Ok) status = Status::Failed;
    releaseDirectories(nullptr);
    return status;
  }
  if (unit < 1) DSERRO(-28, "DSDBFS", {unit});
  ModelFile* file = openFile(unit);
  if (!file) return DSERRO(Status::Failed, -65, "DSDBFS", {unit});
  return closeFile(*file, mode);
}

Status savePoint(double age) {
  const auto now = std::chrono::steady_clock::now();
  if (now - lastSave < std::chrono::duration<double>(age)) return Status::Ok;
  Status status = Status::Ok;
  for (const auto& file : files)
    if (file->save() != Status::Ok) status = Status::Failed;
  lastSave = now;
  if (status == Status::Ok) lastSuccess = UTTIME();
  return status;
}

std::string timeOfLastSave() { return lastSuccess; }

void savePointBeforeWork() {
  using namespace std::chrono_literals;
  static const auto begin = std::chrono::steady_clock::now();
  static std::chrono::steady_clock::duration spent{};
  const auto now = std::chrono::steady_clock::now();
  if (spent > 300ms + (now - begin) / 20) return;
  const UntoldTrouble untold;
  (void)savePoint();
  spent += std::chrono::steady_clock::now() - now;
}

void abandonFiles() {
  while (!files.empty()) {
    releaseDirectories(files.back().get());
    (void)files.back()->pages().close();
    files.pop_back();
  }
}

}  // namespace korvelt
