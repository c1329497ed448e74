#include "database/page_file.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "base/files.h"
#include "base/io_status.h"
#include "base/record_files.h"
#include "database/file_layout.h"

namespace korvelt {
namespace {

// An undo file: these words, the numbers of the pages, their contents, and the checksum.
struct UndoHead {
  int32_t mark = 0x4f444e55;  // "UNDO"
  int32_t timesOpened = 0;    // by which it is known whether it belongs to this file
  int32_t filePages = 0;
  int32_t pages = 0;
};
constexpr int headWords = sizeof(UndoHead) / 4;
constexpr int checksumWords = 2;

// The word of page 1 that stays the same between an opening and a close.
constexpr int timesOpenedWord = 4;

void appendChecksum(std::vector<int32_t>& words) {
  uint64_t sum = 14695981039346656037u;  // FNV-1a, a word at a time
  for (const int32_t word : words) sum = (sum ^ static_cast<uint32_t>(word)) * 1099511628211u;
  words.push_back(static_cast<int32_t>(sum));
  words.push_back(static_cast<int32_t>(sum >> 32));
}

// The words of an undo file; nothing when there is none or it isn't whole.
std::vector<int32_t> readUndo(const std::string& name) {
  DiscFile file;
  int64_t bytes = 0;
  size_t got = 0;
  if (file.open(name, DiscFile::Open::ReadOnly) || file.size(bytes)) return {};
  if (bytes < 4 * (headWords + checksumWords) || bytes % 4 != 0) return {};
  std::vector<int32_t> words(bytes / 4);
  if (file.read(0, words.data(), bytes, got) || static_cast<int64_t>(got) != bytes) return {};
  std::vector<int32_t> known(words.begin(), words.end() - checksumWords);
  appendChecksum(known);
  const int64_t pages = words[headWords - 1];
  const bool whole = known == words && words[0] == UndoHead{}.mark && pages >= 0 &&
                     std::ssize(words) == headWords + pages * (1 + pageWords) + checksumWords;
  return whole ? words : std::vector<int32_t>();
}

// Whether the system would refuse the name of the undo file.
bool leavesNoRoomForUndo(const std::string& name) {
  constexpr size_t longestName = 255;
  return std::filesystem::path(name + ".undo").filename().string().size() > longestName;
}

int removeFile(const std::string& name) {
  std::error_code error;
  if (!std::filesystem::remove(name, error)) return ioStatus(error.value());
  return ioStatus(syncFolderOf(name));
}

}  // namespace

int PageFile::open(const std::string& name) {
  if (leavesNoRoomForUndo(name)) return ios::badFileName;
  if (int status = UTOPDA(unit_, "", name, "", RecordFileStatus::Old, pageWords)) return status;
  int status = lock(name);
  if (status == 0) status = undo(Length::restore);
  if (status != 0) (void)close();
  committedPages_ = pages();
  return status;
}

int PageFile::create(const std::string& name) {
  if (leavesNoRoomForUndo(name)) return ios::badFileName;
  if (mayAccess(name, Access::Exists)) {
    // Nobody may lose the file under his hands, and its backup must be whole.
    PageFile old(unit_);
    const int status = old.open(name);
    if (status != 0 && status != ios::accessNotAllowed) return status;
    const int moved = UTBACK(name, name + ".bak");
    (void)old.close();
    if (moved != 0) return moved < 0 ? ios::accessNotAllowed : moved;
  }
  if (int status = UTOPDA(unit_, "", name, "", RecordFileStatus::New, pageWords)) return status;
  int status = lock(name);
  // What a file that once had this name has left behind is none of this one's business.
  if (status == 0) status = removeFile(undoName_);
  if (status != 0) (void)close();
  return status;
}

int PageFile::createScratch() {
  return UTOPDA(unit_, "", "", "", RecordFileStatus::Scratch, pageWords);
}

int PageFile::begin(std::span<const int32_t> words) {
  const int error = recordFile(unit_)->write(0, words.data(), words.size_bytes());
  committedPages_ = pages();
  return ioStatus(error);
}

int PageFile::lock(const std::string& name) {
  // Beside the file itself, where everyone finds it who opens the file by another name.
  std::error_code error;
  const std::filesystem::path path = std::filesystem::canonical(name, error);
  undoName_ = path.string() + ".undo";
  if (error) return ioStatus(error.value());
  DiscFile& file = *recordFile(unit_);
  return file.lock() || !file.hasItsName() ? ios::locked : 0;
}

int PageFile::pages() const {
  const DiscFile* file = recordFile(unit_);
  int64_t bytes = 0;
  if (!file || file->size(bytes)) return 0;
  return static_cast<int>(std::min<int64_t>(bytes / pageBytes, INT32_MAX));
}

int PageFile::read(int firstPage, int count, int32_t* words) {
  for (int i = 0; i < count; ++i, words += pageWords)
    if (int status = UTRWDA(Transfer::Read, unit_, firstPage + i, {words, pageWords}))
      return status;
  return 0;
}

int PageFile::reserve(int firstPage, int count) {
  static std::vector<int32_t> empty(pageWords);
  for (int page = firstPage; page < firstPage + count; ++page)
    if (int status = UTRWDA(Transfer::Write, unit_, page, empty)) return status;
  return 0;
}

int PageFile::commit(std::span<const Change> changes) {
  if (brokenOff_)
    if (int status = undo(Length::keep)) return status;
  if (int status = writeUndo(changes)) return status;
  int status = writePages(changes);
  if (status == 0 && !undoName_.empty()) status = removeFile(undoName_);
  if (status != 0) {
    brokenOff_ = true;
    (void)undo(Length::keep);
    return status;
  }
  committedPages_ = pages();
  return 0;
}

int PageFile::writeUndo(std::span<const Change> changes) {
  if (undoName_.empty()) return 0;
  UndoHead head;
  head.filePages = committedPages_;
  std::vector<int32_t> words(headWords);
  for (const Change& change : changes)
    if (change.page <= committedPages_) words.push_back(change.page);
  head.pages = static_cast<int32_t>(words.size()) - headWords;
  const size_t contents = words.size();
  words.resize(contents + static_cast<size_t>(head.pages) * pageWords);
  for (int i = 0; i < head.pages; ++i)
    if (int status = read(words[headWords + i], 1, &words[contents + size_t{pageWords} * i]))
      return status;
  int32_t firstWords[timesOpenedWord + 1] = {};
  if (int status = UTRWDA(Transfer::Read, unit_, 1, firstWords)) return status;
  head.timesOpened = firstWords[timesOpenedWord];
  std::copy_n(reinterpret_cast<const int32_t*>(&head), headWords, words.begin());
  appendChecksum(words);

  DiscFile file;
  std::error_code error;
  std::filesystem::remove(undoName_, error);
  int failed = file.open(undoName_, DiscFile::Open::New);
  if (failed) return ioStatus(failed);
  // Whoever may not read the model may not read its old pages either.
  const auto allowed = std::filesystem::status(recordFile(unit_)->path(), error).permissions();
  std::filesystem::permissions(undoName_, allowed, error);
  failed = file.write(0, words.data(), words.size() * 4);
  if (!failed) failed = file.sync();
  if (!failed) failed = syncFolderOf(undoName_);
  if (failed) std::filesystem::remove(undoName_, error);
  return ioStatus(failed);
}

int PageFile::writePages(std::span<const Change> changes) {
  DiscFile& file = *recordFile(unit_);
  for (const auto& [page, words] : changes)
    if (int error = file.write(int64_t{pageBytes} * (page - 1), words, pageBytes))
      return ioStatus(error);
  return undoName_.empty() ? 0 : ioStatus(file.sync());
}

// Puts the state before a broken commit back, if there is an undo file for it.
int PageFile::undo(Length length) {
  if (!mayAccess(undoName_, Access::Exists)) return 0;
  const std::vector<int32_t> words = readUndo(undoName_);
  int32_t firstWords[timesOpenedWord + 1] = {};
  if (!words.empty() && UTRWDA(Transfer::Read, unit_, 1, firstWords) == 0) {
    UndoHead head;
    std::copy_n(words.begin(), headWords, reinterpret_cast<int32_t*>(&head));
    const int32_t* numbers = &words[headWords];
    const int32_t* contents = numbers + head.pages;
    std::vector<Change> changes;
    if (head.timesOpened == firstWords[timesOpenedWord])
      for (int i = 0; i < head.pages; ++i, contents += pageWords)
        changes.push_back({numbers[i], contents});
    if (int status = writePages(changes)) return status;
    if (!changes.empty() && length == Length::restore) {
      DiscFile& file = *recordFile(unit_);
      if (int error = file.resize(int64_t{pageBytes} * head.filePages)) return ioStatus(error);
      if (int error = file.sync()) return ioStatus(error);
    }
  }
  brokenOff_ = false;
  return removeFile(undoName_);
}

int PageFile::writeWord(int index, int32_t word) {
  return ioStatus(recordFile(unit_)->write(4 * index, &word, 4));
}

int PageFile::close() { return UTCLDA(unit_); }

int PageFile::remove() {
  const int status = UTCLDA(unit_, CloseFile::Delete);
  std::error_code error;
  std::filesystem::remove(undoName_, error);
  return status;
}

}  // namespace korvelt
