#include "database/directory.h"

#include <algorithm>
#include <utility>

#include "database/records.h"
#include "database/schema.h"

namespace korvelt {
namespace {

long newStamp() {
  static long last = 0;
  return ++last;
}

}  // namespace

Directory::Directory(int tableSlots, int fieldSlots, int spaceWords) : spaceWords_(spaceWords) {
  controlWords_ = controlWordsFor(tableSlots, fieldSlots);
  head_.assign(controlWords_, 0);
  head_.resize(controlWords_ + spaceWords / pageWords, undefinedWord);
  head_.resize(size_t{pageWords} * pagesFor(head_.size()), 0);
  head_[0] = tableSlots;
  head_[1] = fieldSlots;
  layOut();
  control_->deletedArea = noRecord;
}

Directory::Directory(std::vector<int32_t> head, int spaceWords)
    : head_(std::move(head)), spaceWords_(spaceWords) {
  controlWords_ = controlWordsFor(head_[0], head_[1]);
  layOut();
}

Directory::~Directory() = default;

// The places of the areas in the head.
void Directory::layOut() {
  stamp_ = newStamp();
  control_ = reinterpret_cast<DirectoryControl*>(head_.data());
  tables_ = reinterpret_cast<TableDescriptor*>(control_ + 1);
  fields_ = reinterpret_cast<FieldDescriptor*>(tables_ + control_->tableSlots);
  accesses_ = reinterpret_cast<RecordAccess*>(fields_ + control_->fieldSlots);
  pages_.resize(spaceWords_ / pageWords);
}

void Directory::renewStamp() { stamp_ = newStamp(); }

void Directory::noteChange(Page& page) {
  page.changed = true;
  changedPages_.push_back(static_cast<int>(&page - pages_.data()));
  changedFilePages_ += page.count;
}

void Directory::forgetChanges() {
  for (const int page : changedPages_) pages_[page].changed = false;
  changedPages_.clear();
  changedFilePages_ = 0;
}

int32_t* Directory::addPages(int first, int count) {
  const size_t words = static_cast<size_t>(count) * pageWords;
  memory_.push_back(std::make_unique_for_overwrite<int32_t[]>(words));
  Page& page = pages_[first];
  page.words = memory_.back().get();
  page.count = count;
  std::fill_n(page.words, words, undefinedWord);
  return page.words;
}

void Directory::splitPages(int first, int keep) {
  Page& lower = pages_[first];
  Page& upper = pages_[first + keep];
  upper.words = lower.words + keep * pageWords;
  upper.count = lower.count - keep;
  lower.count = keep;
  if (lower.changed) {
    changedFilePages_ -= upper.count;  // which are counted with it
    noteChange(upper);
  }
  if (pageMap()[first] != undefinedWord) pageMap()[first + keep] = pageMap()[first] + keep;
}

void makeCurrent(Directory* directory) { currentDirectory = directory; }

}  // namespace korvelt
