// Reading a directory from its file.
#include <algorithm>
#include <vector>

#include "database/array_check.h"
#include "database/directory_check.h"
#include "database/open_file.h"

namespace korvelt {
namespace {

std::string at(const char* what, int64_t where) { return what + (' ' + std::to_string(where)); }

// Which pages of the file are taken: no two things may lie on one page.
class TakenPages {
 public:
  explicit TakenPages(int filePages) : taken_(filePages + 1) {}
  // False when a page lies outside the file or is taken already.
  bool take(int64_t first, int64_t count) {
    if (first < 1 || count < 1 || first + count > std::ssize(taken_)) return false;
    for (int64_t page = first; page < first + count; ++page) {
      if (taken_[page]) return false;
      taken_[page] = true;
    }
    return true;
  }

 private:
  std::vector<bool> taken_;
};

int64_t headPages(const DirectoryEntry& entry) {
  return pagesFor(int64_t{entry.controlWords} + entry.spaceWords / pageWords);
}

std::string readHead(ModelFile& file, const DirectoryEntry& entry,
                     std::unique_ptr<Directory>& directory) {
  if (entry.spaceWords < pageWords || entry.spaceWords > largestSpace ||
      entry.spaceWords % pageWords != 0 || entry.controlWords < controlWordsFor(1, 1))
    return "The directory has impossible sizes";
  std::vector<int32_t> head(headPages(entry) * pageWords);
  if (file.pages().read(entry.firstPage, pagesFor(std::ssize(head)), head.data()) != 0)
    return "The head of the directory is missing";
  const int64_t tables = head[0], fields = head[1];
  if (tables < 1 || fields < 1 || controlWordsFor(tables, fields) != entry.controlWords)
    return "The sizes in the directory do not fit together";
  directory = std::make_unique<Directory>(std::move(head), entry.spaceWords);
  const DirectoryControl& control = directory->control();
  if (control.usedWords < 0 || control.usedWords % 2 != 0 || control.usedWords > entry.spaceWords ||
      control.tableInDefinition < 0 || control.tableInDefinition > tables ||
      control.lastField < 0 || control.lastField > fields)
    return "The head of the directory is damaged";
  return "";
}

// Reads the pages of the record space. The first block of a page tells whether the page is the
// beginning of a longer one.
std::string readRecordSpace(ModelFile& file, Directory& directory, TakenPages& taken) {
  const int used = directory.control().usedWords, filePages = file.pages().pages();
  if (pagesFor(used) > filePages) return at("The file does not hold page", filePages);
  int32_t* words = directory.allocatePagesInUse();
  for (int page = 0; page < pagesFor(used);) {
    const int filePage = directory.pageMap()[page];
    int count = 1;
    if (!taken.take(filePage, 1)) return at("The file does not hold page", page);
    if (file.pages().read(filePage, 1, words) != 0) return at("Cannot read page", filePage);
    const int length = headOf(words).length;
    if (length > pageWords) {
      count = length / pageWords;
      if (length % pageWords != 0 || length > used - page * pageWords ||
          !taken.take(filePage + 1, count - 1))
        return at("A long record is damaged on page", filePage);
      if (file.pages().read(filePage + 1, count - 1, words + pageWords) != 0)
        return at("Cannot read the long record on page", filePage);
    }
    directory.placePages(page, count, words);
    words += size_t{pageWords} * count;
    page += count;
  }
  return "";
}

}  // namespace

std::string loadDirectory(ModelFile& file, int number, std::unique_ptr<Directory>& directory) {
  TakenPages taken(file.pages().pages());
  bool apart = taken.take(1, frontPages(file.header().directories));
  for (int i = 1; i <= file.header().directories; ++i) {
    const DirectoryEntry& entry = file.entry(i);
    if (entry.firstPage != 0) apart = apart && taken.take(entry.firstPage, headPages(entry));
  }
  if (!apart) return "The table of directories is damaged";
  std::string damage = readHead(file, file.entry(number), directory);
  if (damage.empty()) damage = readRecordSpace(file, *directory, taken);
  if (damage.empty()) damage = findDamage(*directory);
  if (damage.empty()) damage = findArrayDamage(*directory);
  return damage;
}

}  // namespace korvelt
