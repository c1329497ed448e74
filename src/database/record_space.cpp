#include "database/record_space.h"

#include <algorithm>
#include <cstdlib>

#include "database/errors.h"
#include "database/open_file.h"
#include "database/records.h"

namespace korvelt {
namespace {

int wordOf(int32_t address) { return static_cast<int>(std::abs(address) / addressesPerWord); }

// The address of a block that begins at `word`, where a block with this generation ended.
int32_t nextAddress(int word, int64_t generation) {
  return addressesPerWord * word + static_cast<int32_t>(generation % 7) + 1;
}

int32_t& tail(int32_t* block, int length) { return block[length - 1]; }

// Writes the words that frame a block: a deleted area has a negative address.
void frame(int32_t* block, int32_t address, int length) {
  BlockHead& head = headOf(block);
  head.address = address;
  head.length = length;
  tail(block, length) = address;
}

// A deleted area leaves the list of deleted areas; its words stay as they are.
void leaveList(Directory& directory, const BlockHead& area) {
  DirectoryControl& control = directory.control();
  const int32_t address = -area.address;
  if (area.newer == address) {  // it is alone
    control.deletedArea = noRecord;
    return;
  }
  directory.changeHead(area.newer).older = area.older;
  directory.changeHead(area.older).newer = area.newer;
  if (control.deletedArea == address) control.deletedArea = area.newer;
}

// Puts a framed area into the list, behind the one where the next search begins.
void joinList(Directory& directory, int32_t address) {
  DirectoryControl& control = directory.control();
  BlockHead& area = directory.changeHead(address);
  if (control.deletedArea == noRecord) {
    area.older = area.newer = address;
  } else {
    BlockHead& before = directory.changeHead(control.deletedArea);
    area.older = control.deletedArea;
    area.newer = before.newer;
    directory.changeHead(before.newer).older = address;
    before.newer = address;
  }
  control.deletedArea = address;
}

// A deleted area that can take `length` words; noRecord when there is none. A long area, which
// owns whole pages, serves only long blocks until the space is full.
int32_t findArea(Directory& directory, int length) {
  DirectoryControl& control = directory.control();
  const int bound = length > pageWords
                        ? control.longestDeleted
                        : std::min(control.longestDeleted, directory.longestShortArea);
  if (control.deletedArea == noRecord || bound < length) return noRecord;
  int longest = 0, longestShort = 0;
  int32_t address = control.deletedArea;
  do {
    const BlockHead& area = directory.head(address);
    if (area.address != -address) DSERRO(-3, "DSIDAL", {address});
    if (area.length >= length && (area.length <= pageWords || length > pageWords)) return address;
    longest = std::max(longest, area.length);
    if (area.length <= pageWords) longestShort = std::max(longestShort, area.length);
    address = area.newer;
  } while (address != control.deletedArea);
  control.longestDeleted = longest;
  directory.longestShortArea = longestShort;
  return noRecord;
}

// The shortest deleted area that owns several pages; noRecord when there is none.
int32_t findPages(Directory& directory) {
  const int32_t first = directory.control().deletedArea;
  int32_t shortest = noRecord;
  for (int32_t address = first; address != noRecord;) {
    const BlockHead& area = directory.head(address);
    if (area.length > pageWords &&
        (shortest == noRecord || area.length < directory.head(shortest).length))
      shortest = address;
    address = area.newer == first ? noRecord : area.newer;
  }
  return shortest;
}

// Makes a new block of a deleted area: of all of it, or of its upper end when the rest is worth
// keeping.
int32_t takeArea(Directory& directory, int32_t area, int length) {
  DirectoryControl& control = directory.control();
  int32_t* words = directory.change(area);
  const int size = directory.head(area).length;
  int word = wordOf(area);
  int rest = size - length;
  if (rest < control.shortestBlock || rest < length) {
    leaveList(directory, directory.head(area));
    control.deletedWords -= size;
    if (--control.deletedAreas == 0)
      control.longestDeleted = 0;
    else  // the next search goes on from here, not again through all that was too short
      control.deletedArea = directory.head(area).newer;
    length = size;
    rest = 0;
  } else {
    if (rest >= pageWords) {
      if (rest % pageWords != 0 || word % pageWords != 0) DSERRO(-3, "DSIDAL", {rest, pageWords});
      directory.splitPages(word / pageWords, rest / pageWords);
    }
    frame(words, -area, rest);
    control.deletedArea = area;
    control.deletedWords -= length;
    if (rest <= pageWords) directory.longestShortArea = std::max(directory.longestShortArea, rest);
    words += rest;
    word += rest;
  }
  // Where a block of this same word died before, its address must not come again soon.
  const int64_t dead = std::abs(int64_t{words[0]});
  const int64_t generation = (dead / addressesPerWord == word ? dead : area) % addressesPerWord;
  const int32_t address = nextAddress(word, generation);
  frame(words, address, length);
  return address;
}

// Turns the rest of the last page in use into a deleted area, because the next block doesn't fit.
void closePage(Directory& directory) {
  DirectoryControl& control = directory.control();
  const int word = control.usedWords;
  const int rest = pageWords - word % pageWords;
  control.usedWords += rest;
  const int32_t address = addressesPerWord * word + 1;
  frame(directory.change(address), address, rest);
  DSIDLB(address);
}

}  // namespace

Status DSIDAL(int length, int32_t& address) {
  Directory& directory = *currentDirectory;
  DirectoryControl& control = directory.control();
  if (length > directory.spaceWords()) return DSERRO(Status::Failed, -9, "DSIDAL");
  length = std::max(length + length % 2, smallestBlock);
  if (length > pageWords) length = (length + pageWords - 1) / pageWords * pageWords;

  if (const int32_t area = findArea(directory, length); area != noRecord) {
    address = takeArea(directory, area, length);
    return Status::Ok;
  }

  if (control.usedWords % 2 != 0) DSERRO(-3, "DSIDAL", {control.usedWords, 2});
  const int usedInPage = control.usedWords % pageWords;
  if (usedInPage == 0 || usedInPage + length > pageWords) {
    if (usedInPage != 0) closePage(directory);
    if (control.usedWords > directory.spaceWords() - length) {
      const int32_t area = length <= pageWords ? findPages(directory) : noRecord;
      if (area == noRecord) return DSERRO(Status::Failed, -9, "DSIDAL");
      DSIDLB(takeArea(directory, area, pageWords));  // one of them for short blocks
      address = takeArea(directory, control.deletedArea, length);
      return Status::Ok;
    }
    const int pages = (length + pageWords - 1) / pageWords;
    const int first = control.usedWords / pageWords;
    int filePage = undefinedWord;
    if (directory.file)
      if (directory.file->reserve(pages, filePage) != Status::Ok) return Status::Failed;
    directory.addPages(first, pages);
    directory.pageMap()[first] = filePage;
  }
  if (length < pageWords) {
    const int rest = pageWords - control.usedWords % pageWords - length;
    if (rest < control.shortestBlock || rest < length) length += rest;
  }
  address = addressesPerWord * control.usedWords + 1;
  control.usedWords += length;
  frame(directory.change(address), address, length);
  return Status::Ok;
}

void DSIDLB(int32_t address) {
  Directory& directory = *currentDirectory;
  DirectoryControl& control = directory.control();
  int32_t* block = directory.change(address);
  const int freed = directory.head(address).length;
  int length = freed;
  ++control.deletedAreas;
  // Neighbours on the same page that are deleted areas become one with it. A block that owns whole
  // pages has none.
  if (freed <= pageWords) {
    int inPage = wordOf(address) % pageWords;
    if (inPage != 0 && block[-1] < 0) {
      const int32_t below = -block[-1];
      const int belowLength = wordOf(address) - wordOf(below);
      if (belowLength <= 0 || belowLength > inPage || block[-belowLength] != -below)
        DSERRO(-3, "DSIDLB", {block[-1], below});
      leaveList(directory, directory.head(below));
      block[0] = -address;
      block -= belowLength;
      length += belowLength;
      inPage -= belowLength;
      address = below;
      --control.deletedAreas;
    }
    const int end = inPage + length;
    if (end < pageWords && wordOf(address) + length != control.usedWords && block[length] < 0) {
      const BlockHead& above = headOf(block + length);
      if (wordOf(above.address) != wordOf(address) + length)
        DSERRO(-3, "DSIDLB", {above.address, address});
      leaveList(directory, above);
      length += above.length;
      --control.deletedAreas;
    }
  }
  frame(block, -address, length);
  joinList(directory, address);
  control.deletedWords += freed;
  control.longestDeleted = std::max(control.longestDeleted, length);
  if (length <= pageWords)
    directory.longestShortArea = std::max(directory.longestShortArea, length);
}

void linkRecord(int table, int32_t address) {
  Directory& directory = *currentDirectory;
  RecordAccess& access = directory.access(table);
  BlockHead& record = directory.changeHead(address);
  record.older = access.newest;
  record.newer = noRecord;
  record.table = table;
  if (access.newest != noRecord) directory.changeHead(access.newest).newer = address;
  access.newest = address;
  if (access.records++ == 0) access.oldest = address;
  access.words += record.length;
}

void DSIRCD(int table, int32_t address) {
  Directory& directory = *currentDirectory;
  RecordAccess& access = directory.access(table);
  const BlockHead& record = directory.head(address);
  if (record.table != table) DSERRO(-76, "DSIRCD", {table, address, record.table});
  --access.records;
  access.words -= record.length;
  countUp(access.deletedRecords);
  const auto link = [&](int32_t neighbour, int32_t& end, int32_t BlockHead::*way) -> int32_t& {
    return neighbour == noRecord ? end : directory.changeHead(neighbour).*way;
  };
  link(record.older, access.oldest, &BlockHead::newer) = record.newer;
  link(record.newer, access.newest, &BlockHead::older) = record.older;
}

}  // namespace korvelt
