#include "database/open_file.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <span>

#include "base/clock.h"
#include "base/io_status.h"
#include "base/number_fields.h"
#include "base/packed_text.h"
#include "base/record_files.h"
#include "database/errors.h"

namespace korvelt {
namespace {

constexpr int lastUnreadableVersion = 870122;

// Adds those pages of `words`, which stand from `firstPage` on, that the file holds otherwise.
void addDifferences(PageFile& file, int firstPage, std::span<const int32_t> words,
                    std::vector<PageFile::Change>& changes) {
  std::vector<int32_t> stored(pageWords);
  for (int page = firstPage; !words.empty(); ++page, words = words.subspan(pageWords))
    if (file.read(page, 1, stored.data()) != 0 ||
        !std::equal(stored.begin(), stored.end(), words.begin()))
      changes.push_back({page, words.data()});
}

// Whether something was changed in a directory since the last save. Raised access counters alone
// are no change.
bool wasChanged(PageFile& file, int firstPage, Directory& directory) {
  if (!directory.changedPages().empty()) return true;
  const std::vector<int32_t>& head = directory.headPages();
  std::vector<int32_t> stored(head.size());
  if (file.read(firstPage, pagesFor(head.size()), stored.data()) != 0) return true;
  for (int table = 1; table <= directory.control().tableSlots; ++table) {
    const int32_t& accesses = directory.access(table).accesses;
    stored[&accesses - head.data()] = accesses;
  }
  return stored != head;
}

bool isEmpty(PageFile& file, int page) {
  std::vector<int32_t> words(pageWords);
  return file.read(page, 1, words.data()) == 0 && std::ranges::count(words, 0) == pageWords;
}

// Names a file in messages about room on the disc and about closing.
std::string unitAndName(int unit, const std::string& name) {
  return "FORTRAN UNIT " + integerField(unit, 3) + '\n' + name;
}

}  // namespace

std::string timeStamp() {
  const std::string date = UTDATE();
  return date.substr(0, 7) + date.substr(9) + ' ' + UTTIME();
}

Opening ModelFile::create(int directories, bool scratch) {
  if (int status = scratch ? pages_.createScratch() : pages_.create(name_))
    return DSERRO(Opening::NoAccess, -11, "DSDBFO", {status}, name_);
  front_.resize(size_t{pageWords} * frontPages(directories));
  header() = newHeader;
  header().directories = directories;
  header().lastPage = frontPages(directories);
  if (int status = pages_.begin(front_)) {
    (void)pages_.remove();
    return DSERRO(Opening::Failed, -12, "DSDBFO", {status}, unitAndName(unit_, name_));
  }
  openingCounted_ = true;
  return Opening::Done;
}

Opening ModelFile::open() {
  if (int status = pages_.open(name_))
    return DSERRO(Opening::NoAccess, -11, "DSDBFO", {status}, name_);
  auto refused = [&](int error, std::initializer_list<int> values) {
    (void)pages_.close();
    return DSERRO(Opening::NoModel, error, "DSDBFO", values, name_);
  };
  front_.resize(pageWords);
  if (int status = pages_.read(1, 1, front_.data())) return refused(-13, {status});
  const FileHeader& h = header();
  if (h.codeWord != newHeader.codeWord) return refused(-16, {});
  if (h.version <= lastUnreadableVersion) return refused(-17, {h.version, newHeader.version});
  const std::span<const int32_t> found(&h.integerBytes, 6), required(&newHeader.integerBytes, 6);
  if (!std::equal(found.begin(), found.end(), required.begin()))
    return refused(-18, {found[0], found[1], found[2], found[3], found[4], found[5], required[0],
                         required[1], required[2], required[3], required[4], required[5]});

  const int filePages = pages_.pages();
  const bool closedProperly = h.timesOpened == h.timesClosed;
  if (h.directories < 1 || frontPages(h.directories) > filePages ||
      h.lastPage < frontPages(h.directories) || (closedProperly && h.lastPage > filePages) ||
      std::min(h.timesOpened, h.timesClosed) < 0 ||
      std::max(h.timesOpened, h.timesClosed) == INT32_MAX)
    return refused(-13, {recordMissing});
  const int count = frontPages(h.directories);
  front_.resize(size_t{pageWords} * count);
  if (int status = pages_.read(1, count, front_.data())) return refused(-13, {status});
  // An entry that lost its first page would pass for a model without data.
  for (int number = 1; number <= header().directories; ++number)
    if (entry(number).firstPage == 0 && (entry(number).controlWords | entry(number).spaceWords))
      return refused(-13, {recordMissing});
  if (!closedProperly) DSERRO(-19, "DSDBFO", {header().timesOpened, header().timesClosed}, name_);
  // Behind the last saved page a killed program may have left pages. Those that it had only
  // reserved are empty and free again.
  const int savedPages = header().lastPage;
  header().lastPage = filePages;
  while (header().lastPage > savedPages && isEmpty(pages_, header().lastPage)) --header().lastPage;
  ++header().timesOpened;
  return closedProperly ? Opening::Done : Opening::NotClosedBefore;
}

// The next save point keeps the old contents of what it overwrites beside the model. On a disc
// without room for that, commands could still be carried out, but no longer saved.
bool ModelFile::leavesRoomToSave(int newPages) const {
  constexpr int64_t spare = 16;  // pages that may be changed until then
  int64_t pages = newPages + spare + std::ssize(front_) / pageWords;
  for (const auto& directory : openDirectories()) {
    if (directory->file != this) continue;
    pages += pagesFor(directory->headPages().size()) + directory->filePagesToSave();
  }
  std::error_code error;
  const auto disc = std::filesystem::space(name_, error);
  return error || disc.capacity == 0 || disc.available / pageBytes >= static_cast<uint64_t>(pages);
}

Status ModelFile::reserve(int count, int& firstPage) {
  const int first = header().lastPage + 1;
  int status = leavesRoomToSave(count) ? 0 : ioStatus(ENOSPC);
  if (status == 0) status = pages_.reserve(first, count);
  if (status != 0)
    return DSERRO(Status::Failed, -12, "DSIDAL", {status}, unitAndName(unit_, name_));
  header().lastPage += count;
  firstPage = first;
  return Status::Ok;
}

void ModelFile::forgetEntry(int number) {
  std::vector<int32_t> saved(front_.size());
  if (pages_.read(1, frontPages(header().directories), saved.data()) != 0) return;
  const auto first = reinterpret_cast<const int32_t*>(&entry(number)) - front_.data();
  std::copy_n(saved.begin() + first, sizeof(DirectoryEntry) / 4, front_.begin() + first);
}

Status ModelFile::countOpening() {
  if (openingCounted_) return Status::Ok;
  if (int status = pages_.writeWord(timesOpenedWord, header().timesOpened))
    return DSERRO(Status::Failed, -14, "DSDIRO", {status}, name_);
  openingCounted_ = true;
  return Status::Ok;
}

Status ModelFile::save(bool closing) {
  if (countOpening() != Status::Ok) return Status::Failed;
  std::vector<PageFile::Change> changes;
  std::vector<Directory*> saved;
  for (const auto& directory : openDirectories()) {
    if (directory->file != this) continue;
    directory->storeOrders();
    const int headPage = entry(directory->number).firstPage;
    if (!closing && !wasChanged(pages_, headPage, *directory)) continue;
    saved.push_back(directory.get());
    UTPACK(directory->control().written, timeStamp());
    for (const int first : directory->changedPages()) {
      const Directory::Page& page = directory->page(first);
      const bool isDeleted = headOf(page.words).address < 0;
      // What lies between the ends of a deleted area may be anything.
      for (int i = 0; i < page.count; i = isDeleted ? std::max(i + 1, page.count - 1) : i + 1)
        changes.push_back({directory->pageMap()[first] + i, page.words + size_t{pageWords} * i});
    }
    addDifferences(pages_, headPage, directory->headPages(), changes);
  }
  addDifferences(pages_, 1, front_, changes);
  if (changes.empty()) return Status::Ok;

  if (int status = pages_.commit(changes))
    return DSERRO(Status::Failed, -14, "DSDBFS", {status}, name_);
  for (Directory* directory : saved) directory->forgetChanges();
  return Status::Ok;
}

Status ModelFile::close(bool saving) {
  Status status = Status::Ok;
  if (openingCounted_ || !refused_) {
    status = saving ? save(true) : countOpening();
    // What was opened and closed is whole, also when a program before this one was killed.
    if (status == Status::Ok)
      if (int failed = pages_.writeWord(timesClosedWord, header().timesOpened))
        status = DSERRO(Status::Failed, -14, "DSDBFS", {failed}, name_);
  }
  const int closing = pages_.close();
  if (status != Status::Ok || closing == 0) return status;
  return DSERRO(Status::Failed, -15, "DSDBFS", {closing}, unitAndName(unit_, name_));
}

}  // namespace korvelt
