// The words of a model file as they stand on disc and in memory (docs/model-file.md tells the
// whole layout). Everything is made of 4-byte integers; other programs read these files, so no
// word may move.
#pragma once

#include <cstddef>
#include <cstdint>

namespace korvelt {

constexpr int32_t undefinedWord = -2147483647;

constexpr int pageWords = 4096;
constexpr int pageBytes = 4 * pageWords;
constexpr int pagesFor(int64_t words) {
  return static_cast<int>((words + pageWords - 1) / pageWords);
}
constexpr int blockHeadWords = 5;
constexpr int blockTailWords = 1;
constexpr int smallestBlock = blockHeadWords + blockTailWords;
constexpr int addressesPerWord = 8;  // a record address is 8 x word + generation (1..7)
constexpr int addressesPerPage = pageWords * addressesPerWord;
constexpr int largestSpace = 1 << 28;  // words that an address can reach

// The first words of page 1; the table of directories follows them.
struct FileHeader {
  int32_t codeWord, version, headerWords, entryWords;
  int32_t timesOpened, timesClosed;  // equal once the file was closed properly
  int32_t frameWords, reserved[3];
  int32_t integerBytes, realBytes, doubleBytes, allocationUnit, generationBits, wordsPerPage;
  int32_t controlWords, fixed18, fixed19, tableWords, fixed21, fixed22, fieldWords, accessWords;
  int32_t headWords, tailWords;
  int32_t directories;  // entries in the table of directories
  int32_t lastPage;     // the last page in use, counted from 1
};

// Where these two words of the header stand, for whoever reads or writes them alone.
constexpr int timesOpenedWord = offsetof(FileHeader, timesOpened) / 4;
constexpr int timesClosedWord = offsetof(FileHeader, timesClosed) / 4;

struct DirectoryEntry {
  int32_t firstPage;     // of the directory's head; 0: the directory isn't defined
  int32_t controlWords;  // the head without its page map
  int32_t spaceWords;    // the size of its record space, a multiple of a page
  int32_t title[20];
};

// The header and the table of directories lie on the first pages.
constexpr int frontPages(int64_t directories) {
  return pagesFor(sizeof(FileHeader) / 4 + directories * (sizeof(DirectoryEntry) / 4));
}

// A directory's head begins with this; its tables, fields, record accesses and page map follow.
struct DirectoryControl {
  int32_t tableSlots, fieldSlots;
  int32_t tableInDefinition;  // 0: none; fields can be defined only while it isn't 0
  int32_t lastField;          // the last field defined or checked
  int32_t usedWords;          // the next word of the record space that was never given out
  int32_t deletedArea;        // where the next search for a deleted area begins; -1: none
  int32_t deletedWords, deletedAreas;
  int32_t longestDeleted;  // an upper bound, made exact by a search that fails
  int32_t shortestBlock;   // of the tables' records; a shorter rest isn't kept as a deleted area
  int32_t created[5], unusedStamp[5], written[5], opened[5];
};

constexpr int32_t ofApplication = 22;  // the code of a table; an index has the kind of its key

struct TableDescriptor {
  int32_t initialisation;  // a NewRecords
  int32_t code;            // 0: the slot is free
  int32_t recordBytes;     // with the block's head; negative once a field has a variable length
  int32_t firstField, variableFields, keyFields, firstKeyField;
  int32_t name[4], description[18];
};

struct FieldDescriptor {
  int32_t kind;    // 0: the slot is free
  int32_t offset;  // in the record's block, in units of the field's alignment
  int32_t previousField, nextField, table;
  int32_t arrayLength, textLength, indexTable, indexNodeEntries;  // -2 where it doesn't apply
  int32_t name[4], description[18];
};

// What a directory knows of the records of one table.
struct RecordAccess {
  int32_t records, oldest, newest;
  int32_t words;  // of all its records together
  int32_t deletedRecords;
  int32_t accesses;                  // a mere counter; raising it is no change worth a save
  int32_t indexOrders, indexLevels;  // orders: 1 forward, 3 forward and reverse, -1 no index
  int32_t indexRoot, reverseIndexRoot;
};

// The words of a directory's head before its page map.
constexpr int64_t controlWordsFor(int64_t tableSlots, int64_t fieldSlots) {
  const int64_t bytes = sizeof(DirectoryControl) +
                        tableSlots * (sizeof(TableDescriptor) + sizeof(RecordAccess)) +
                        fieldSlots * sizeof(FieldDescriptor);
  return bytes / 4;
}

// The header of a new file. Only the counts in it ever change.
constexpr FileHeader newHeader = {
    .codeWord = -13579,
    .version = 941101,
    .headerWords = sizeof(FileHeader) / 4,
    .entryWords = sizeof(DirectoryEntry) / 4,
    .timesOpened = 1,
    .timesClosed = 0,
    .frameWords = pageWords,
    .reserved = {},
    .integerBytes = 4,
    .realBytes = 4,
    .doubleBytes = 8,
    .allocationUnit = 2,
    .generationBits = 3,
    .wordsPerPage = pageWords,
    .controlWords = sizeof(DirectoryControl) / 4,
    .fixed18 = 16,
    .fixed19 = 72,
    .tableWords = sizeof(TableDescriptor) / 4,
    .fixed21 = 16,
    .fixed22 = 72,
    .fieldWords = sizeof(FieldDescriptor) / 4,
    .accessWords = sizeof(RecordAccess) / 4,
    .headWords = blockHeadWords,
    .tailWords = blockTailWords,
    .directories = 0,
    .lastPage = 0,
};

// For counters that may have reached any number in a file.
inline void countUp(int32_t& counter) {
  if (counter != INT32_MAX) ++counter;
}

// Every record, index node and deleted area begins with these words; its last word repeats the
// first. A deleted area has a negative address, and its neighbours are those of the list of
// deleted areas.
struct BlockHead {
  int32_t address;
  int32_t older, newer;  // neighbours in the chain of the table's records
  int32_t table;
  int32_t length;  // in words, with head and tail: always even
};

inline BlockHead& headOf(int32_t* block) { return *reinterpret_cast<BlockHead*>(block); }
inline const BlockHead& headOf(const int32_t* block) {
  return *reinterpret_cast<const BlockHead*>(block);
}

static_assert(sizeof(FileHeader) == 4 * 28 && sizeof(DirectoryEntry) == 4 * 23);
static_assert(sizeof(DirectoryControl) == 4 * 30 && sizeof(TableDescriptor) == 4 * 29);
static_assert(sizeof(FieldDescriptor) == 4 * 31 && sizeof(RecordAccess) == 4 * 10);
static_assert(sizeof(BlockHead) == 4 * blockHeadWords);

}  // namespace korvelt
