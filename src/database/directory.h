// An open directory: one database with its own tables, fields and records. Every routine for
// tables, fields, keys and records works on the current directory:
//
//   Directory& directory = *currentDirectory;          // nullptr while none is current
//   const int32_t* record = directory.words(address);  // its first word; stays valid
//   directory.change(address)[offset] = value;
//
// All of a directory is in memory and was checked when it was opened, so that the roads from one
// record to another may be followed without a doubt. Pointers into a directory stay valid until
// it is closed. What was changed reaches the file at the next save point, or is put back when the
// command fails that has changed it (model_changes.h).
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "database/field_kind.h"
#include "database/file_layout.h"
#include "platform/large_memory.h"

namespace korvelt {

class ModelFile;
struct Schema;

enum class DirectoryMode { Create = 55, ReadWrite = 56, Read = 57 };  // as messages show it

class Directory {
 public:
  // A new directory without a file: an empty schema, no records.
  Directory(int tableSlots, int fieldSlots, int spaceWords);
  // One whose head comes from a file, as whole pages. Its records follow with placePages.
  Directory(std::vector<int32_t> head, int spaceWords);
  ~Directory();

  // Whoever remembers what a directory holds keeps the stamp with it, and looks again when it is
  // another one: after an opening, a definition of tables, or a command that was undone.
  long stamp() const { return stamp_; }
  // To be called whenever a table or field was defined.
  void renewStamp();

  // The schema. Tables and fields count from 1. Changed words need no mark: a save finds them.
  DirectoryControl& control() { return *control_; }
  TableDescriptor& table(int tableNumber) { return tables_[tableNumber - 1]; }
  FieldDescriptor& field(int fieldNumber) { return fields_[fieldNumber - 1]; }
  RecordAccess& access(int tableNumber) { return accesses_[tableNumber - 1]; }

  // The first word of the block at this address, which must be a block's.
  const int32_t* words(int32_t address) const { return place(address); }
  const BlockHead& head(int32_t address) const { return headOf(words(address)); }

  // The same for whoever is about to change them.
  int32_t* change(int32_t address) {
    Page& page = pages_[static_cast<uint32_t>(address) / addressesPerPage];
    if (page.changedSince != period_) noteChange(page);
    return place(address);
  }
  BlockHead& changeHead(int32_t address) { return headOf(change(address)); }

  // Whether the address lies in the record space in use, so that its first word can be read.
  bool reaches(int32_t address) const {
    const uint32_t word = static_cast<uint32_t>(address) / addressesPerWord;
    return address > 0 && word < static_cast<uint32_t>(control_->usedWords) &&
           pages_[word / pageWords].words;
  }
  // Whether a live block, a record or an index node, has this address.
  bool isLive(int32_t address) const { return reaches(address) && *words(address) == address; }

  int unit = 0;    // of its file; 0: it lives in memory only
  int number = 0;  // in its file
  ModelFile* file = nullptr;
  DirectoryMode mode = DirectoryMode::Create;
  int descriptionErrors = 0;  // found since it was opened; DSDIRU refuses a directory that has any
  std::string title;
  std::unique_ptr<Schema> schema;  // the descriptors decoded, as currentSchema made them last
  // Which fields are dynamic arrays: what the model's dictionary told at the opening, and DEDYFL
  // since then.
  std::map<int, DynamicKind> dynamicFields;

  // The rest is for the store itself.

  int spaceWords() const { return spaceWords_; }
  int controlWords() const { return controlWords_; }
  // The words above and the page map, filled up to whole pages: so they stand in the file.
  std::vector<int32_t>& headPages() { return head_; }
  // The file page of each page of the record space; undefinedWord where it has none.
  int32_t* pageMap() { return head_.data() + controlWords_; }

  // Pages of the record space in memory: a block longer than a page has one entry, its first.
  struct Page {
    int32_t* words = nullptr;
    int32_t count = 0;      // pages that lie behind `words`
    bool changed = false;   // since the last save
    int changedSince = -1;  // the last period in which it was changed
  };
  Page& page(int pageNumber) { return pages_[pageNumber]; }
  // Gives `count` new pages, filled with undefinedWord, to the record space from page `first` on.
  int32_t* addPages(int first, int count);
  // Memory for all pages in use, in one piece, for whoever reads them from a file and then says
  // where each block's pages lie.
  int32_t* allocatePagesInUse();
  void placePages(int first, int count, int32_t* words) { pages_[first] = {words, count}; }
  // Makes the rest of a long block, from its page `first + keep` on, a block of its own.
  void splitPages(int first, int keep);
  // Brings the blocks of the key indexes up to date, for whoever reads them past the index.
  void storeOrders();
  // The changed pages in the order of their first change, a long block's only once.
  const std::vector<int>& changedPages() const { return changedPages_; }
  // How many file pages there may be to save, with those that storeOrders will change.
  int filePagesToSave() const;
  // To be called when the file holds them.
  void forgetChanges();

  // From now on old contents are kept, until all is put back or they are forgotten.
  void keepOldContents();
  void forgetOldContents();
  // Whether there was anything to be put back.
  bool putBackOldContents();

  // No deleted area that lies within a page is longer.
  int longestShortArea = pageWords;

 private:
  struct OldContents;

  int32_t* place(int32_t address) const {
    const uint32_t word = static_cast<uint32_t>(address) / addressesPerWord;
    return pages_[word / pageWords].words + word % pageWords;
  }
  void layOut();
  void noteChange(Page& page);

  long stamp_;
  DirectoryControl* control_;
  TableDescriptor* tables_;
  FieldDescriptor* fields_;
  RecordAccess* accesses_;
  std::vector<Page> pages_;
  std::vector<int> changedPages_;
  int changedFilePages_ = 0;
  int period_ = 0;  // a new one begins when the next change of a page has to be noted again
  std::unique_ptr<OldContents> old_;
  LargeMemory loaded_;                              // the pages that came from a file
  std::vector<std::unique_ptr<int32_t[]>> memory_;  // and those that were added since
  std::vector<int32_t> head_;
  int controlWords_;
  int spaceWords_;
};

// The directory that tables, fields and records are looked for in. Only makeCurrent changes it.
inline Directory* currentDirectory = nullptr;
void makeCurrent(Directory* directory);

}  // namespace korvelt
