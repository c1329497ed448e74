// Reading a directory from its file, and the check of all that holds it together: the blocks of the
// record space, the chain of each table's records, and the list of deleted areas.
#include <algorithm>
#include <cstdlib>
#include <vector>

#include "database/open_file.h"
#include "database/records.h"

namespace korvelt {
namespace {

constexpr int largestSpace = 1 << 28;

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
    return "The sizes of the directory are impossible";
  std::vector<int32_t> head(headPages(entry) * pageWords);
  if (file.pages().read(entry.firstPage, pagesFor(std::ssize(head)), head.data()) != 0)
    return "The head of the directory cannot be read";
  const int64_t tables = head[0], fields = head[1];
  if (tables < 1 || fields < 1 || controlWordsFor(tables, fields) != entry.controlWords)
    return "The sizes of the directory do not fit together";
  directory = std::make_unique<Directory>(std::move(head), entry.spaceWords);
  const DirectoryControl& control = directory->control();
  if (control.usedWords < 0 || control.usedWords % 2 != 0 || control.usedWords > entry.spaceWords ||
      control.tableInDefinition < 0 || control.tableInDefinition > tables ||
      control.lastField < 0 || control.lastField > fields)
    return "The control table of the directory is damaged";
  return "";
}

// Reads the pages of the record space. The first block of a page tells whether the page is the
// beginning of a longer one.
std::string readRecordSpace(ModelFile& file, Directory& directory, TakenPages& taken) {
  std::vector<int32_t> first(pageWords);
  const int used = directory.control().usedWords;
  for (int page = 0; page < pagesFor(used);) {
    const int filePage = directory.pageMap()[page];
    int count = 1;
    if (!taken.take(filePage, 1)) return at("No page of the file holds page", page);
    if (file.pages().read(filePage, 1, first.data()) != 0) return at("Cannot read page", filePage);
    const int length = reinterpret_cast<const BlockHead*>(first.data())->length;
    if (length > pageWords) {
      count = length / pageWords;
      if (length % pageWords != 0 || length > used - page * pageWords ||
          !taken.take(filePage + 1, count - 1))
        return at("The long block is damaged that begins on page", filePage);
    }
    int32_t* words = directory.addPages(page, count);
    std::ranges::copy(first, words);
    if (count > 1 && file.pages().read(filePage + 1, count - 1, words + pageWords) != 0)
      return at("Cannot read the long block that begins on page", filePage);
    page += count;
  }
  return "";
}

// The check of what was read.
class StructureCheck {
 public:
  explicit StructureCheck(Directory& directory)
      : directory_(directory),
        control_(directory.control()),
        starts_(control_.usedWords / 2 + 1),
        found_(control_.tableSlots + 1) {}

  std::string run() {
    for (int word = 0; word < control_.usedWords;)
      if (!checkBlock(word)) return at("There is no whole block at word", word);
    if (!checkDeletedAreas()) return "The list of deleted areas is damaged";
    for (int table = 1; table <= control_.tableSlots; ++table)
      if (!checkChain(table)) return at("The records are not linked properly of table", table);
    return "";
  }

 private:
  struct Found {
    int records = 0;
    int64_t words = 0;
  };

  // Checks the words that frame a block and goes on to the next one.
  bool checkBlock(int& word) {
    const int inPage = word % pageWords;
    const int room = std::min(pageWords - inPage, control_.usedWords - word);
    const int32_t* block = directory_.page(word / pageWords).words + inPage;
    if (room < smallestBlock) return false;
    const BlockHead& head = *reinterpret_cast<const BlockHead*>(block);
    const int64_t address = std::abs(int64_t{head.address});
    if (address / addressesPerWord != word || address % addressesPerWord == 0) return false;
    const bool isLong = inPage == 0 && head.length > pageWords;  // its size was checked
    if (head.length < smallestBlock || head.length % 2 != 0 || (!isLong && head.length > room))
      return false;
    if (block[head.length - 1] != head.address) return false;
    if (head.address > 0) {
      if (head.table < 1 || head.table > control_.tableSlots) return false;
      ++found_[head.table].records;
      found_[head.table].words += head.length;
    } else {
      ++deleted_.records;
      deleted_.words += head.length;
    }
    starts_[word / 2] = true;
    word += head.length;
    return true;
  }

  // The block that a link leads to; nullptr when none begins there.
  const BlockHead* blockAt(int32_t address, int32_t expectedHead) const {
    const int word = address / addressesPerWord;
    if (address <= 0 || word >= control_.usedWords || word % 2 != 0 || !starts_[word / 2])
      return nullptr;
    const BlockHead& head = directory_.head(address);
    return head.address == expectedHead ? &head : nullptr;
  }

  bool checkDeletedAreas() const {
    if (control_.deletedAreas != deleted_.records || control_.deletedWords != deleted_.words)
      return false;
    if (deleted_.records == 0) return control_.deletedArea == noRecord;
    int32_t address = control_.deletedArea;
    for (int i = 0; i < deleted_.records; ++i) {
      const BlockHead* area = blockAt(address, -address);
      const BlockHead* next = area ? blockAt(area->newer, -area->newer) : nullptr;
      if (!next || next->older != address || area->length > control_.longestDeleted) return false;
      address = area->newer;
      if (address == control_.deletedArea && i + 1 < deleted_.records) return false;
    }
    return address == control_.deletedArea;
  }

  bool checkChain(int table) const {
    const RecordAccess& access = directory_.access(table);
    const Found& found = found_[table];
    if (directory_.table(table).code == 0) return found.records == 0;
    if (access.records != found.records || access.words != found.words) return false;
    int32_t before = noRecord, address = access.oldest;
    for (int i = 0; i < found.records; ++i) {
      const BlockHead* record = blockAt(address, address);
      if (!record || record->table != table || record->older != before) return false;
      before = address;
      address = record->newer;
    }
    return address == noRecord && access.newest == before;
  }

  Directory& directory_;
  const DirectoryControl& control_;
  std::vector<bool> starts_;  // whether a block begins at word 2 i
  std::vector<Found> found_;  // live blocks by table
  Found deleted_;
};

}  // namespace

std::string loadDirectory(ModelFile& file, int number, std::unique_ptr<Directory>& directory) {
  TakenPages taken(file.pages().pages());
  bool apart = taken.take(1, pagesFor(28 + 23 * int64_t{file.header().directories}));
  for (int i = 1; i <= file.header().directories; ++i) {
    const DirectoryEntry& entry = file.entry(i);
    if (entry.firstPage != 0) apart = apart && taken.take(entry.firstPage, headPages(entry));
  }
  if (!apart) return "The table of directories is damaged";
  std::string damage = readHead(file, file.entry(number), directory);
  if (damage.empty()) damage = readRecordSpace(file, *directory, taken);
  if (damage.empty()) damage = StructureCheck(*directory).run();
  return damage;
}

}  // namespace korvelt
