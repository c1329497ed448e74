#include "base/record_files.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <vector>

#include "base/files.h"
#include "base/io_status.h"

namespace korvelt {
namespace {

constexpr std::int64_t wordBytes = 4;

struct RecordFile {
  DiscFile file;
  std::int64_t recordWords = 0;
};
std::map<int, RecordFile> files;

DiscFile::Open howToOpen(RecordFileStatus status) {
  switch (status) {
    case RecordFileStatus::Old:
      return DiscFile::Open::Existing;
    case RecordFileStatus::New:
      return DiscFile::Open::New;
    case RecordFileStatus::Scratch:
      return DiscFile::Open::Temporary;
    case RecordFileStatus::Unknown:
      break;
  }
  return DiscFile::Open::Either;
}

}  // namespace

int UTOPDA(int unit, std::string_view prefix, std::string_view name, std::string_view extension,
           RecordFileStatus status, int recordWords) {
  const std::string fileName = UTFNAM(prefix, name, extension);
  if (recordWords < 1) return ios::badRecordLength;
  if (status != RecordFileStatus::Scratch && !isFileName(fileName)) return ios::badFileName;
  if (!recordFile(unit) && unitIsOpen(unit)) return ios::unitAlreadyOpen;
  if (int error = UTCLDA(unit)) return error;
  // When the old file can't be moved away it stays, and the opening fails because it exists.
  if (status == RecordFileStatus::New) (void)UTBACK(fileName, fileName + ".bak");
  DiscFile file;
  if (int error = file.open(fileName, howToOpen(status))) return ioStatus(error);
  files[unit] = {std::move(file), recordWords};
  return 0;
}

int UTRWDA(Transfer transfer, int unit, int record, std::span<std::int32_t> words) {
  auto found = files.find(unit);
  if (found == files.end()) return ios::unitNotOpen;
  auto& [file, recordWords] = found->second;
  if (record < 1) return ios::recordOutsideRange;
  if (std::ssize(words) > recordWords) return ios::badRecordLength;

  const std::int64_t position = (record - 1) * recordWords * wordBytes;
  if (transfer == Transfer::Write)
    return ioStatus(file.write(position, words.data(), words.size_bytes()));
  // Into a buffer first: a record that isn't whole leaves the caller's words alone.
  std::vector<std::int32_t> buffer(words.size());
  std::size_t got = 0;
  if (int error = file.read(position, buffer.data(), words.size_bytes(), got))
    return ioStatus(error);
  if (got < words.size_bytes()) return recordMissing;
  std::copy(buffer.begin(), buffer.end(), words.begin());
  return 0;
}

int UTCLDA(int unit, CloseFile close) {
  auto found = files.find(unit);
  if (found == files.end()) return 0;
  DiscFile file = std::move(found->second.file);
  files.erase(found);
  // Removed while it is still open: a lock on it holds until it is gone.
  std::error_code error;
  if (close == CloseFile::Delete && !file.path().empty())
    std::filesystem::remove(file.path(), error);
  int closing = file.close();
  return error ? ioStatus(error.value()) : ioStatus(closing);
}

DiscFile* recordFile(int unit) {
  auto found = files.find(unit);
  return found == files.end() ? nullptr : &found->second.file;
}

}  // namespace korvelt
