#include "database/directory.h"

#include <algorithm>
#include <utility>

#include "database/open_file.h"
#include "database/records.h"
#include "database/schema.h"

namespace korvelt {
namespace {

long newStamp() {
  static long last = 0;
  return ++last;
}

}  // namespace

// What it held when the command began.
struct Directory::OldContents {
  struct PageContents {
    int number;
    Page page;
    int count;                         // of the words
    std::unique_ptr<int32_t[]> words;  // none: the page was no beginning of a block
  };

  std::vector<int32_t> controlWords;
  long stamp = 0;                   // of the tables and fields in them
  std::vector<PageContents> pages;  // those that were changed, in the order of their first change
  std::size_t changedPages;
  int changedFilePages;
  std::size_t memory;
  int lastFilePage;
  bool isKept = false;  // the rest is an older command's

  void keep(int number, const Page& page) {
    // Of a long deleted area nothing counts but its frame.
    const bool isDeleted = page.words[0] < 0;
    const int count = pageWords * (isDeleted ? 1 : page.count);
    auto words = std::make_unique_for_overwrite<int32_t[]>(count);
    std::copy_n(page.words, count, words.get());
    pages.push_back({number, page, count, std::move(words)});
  }
  static void putBack(const PageContents& old) {
    std::copy_n(old.words.get(), old.count, old.page.words);
    if (old.page.count > 1 && old.count == pageWords)
      old.page.words[pageWords * old.page.count - 1] = old.words[0];
  }
  int usedPages() const {
    return pagesFor(reinterpret_cast<const DirectoryControl*>(controlWords.data())->usedWords);
  }
};

Directory::Directory(int tableSlots, int fieldSlots, int spaceWords)
    : old_(std::make_unique<OldContents>()), spaceWords_(spaceWords) {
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
    : old_(std::make_unique<OldContents>()), head_(std::move(head)), spaceWords_(spaceWords) {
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

void Directory::renewStamp() {
  storeOrders();  // the indexes will be read anew
  stamp_ = newStamp();
}

void Directory::storeOrders() {
  if (schema && schema->stamp == stamp_) schema->storeOrders();
}

int Directory::filePagesToSave() const {
  return changedFilePages_ + (schema && schema->stamp == stamp_ ? schema->leavesToStore() : 0);
}

void Directory::noteChange(Page& page) {
  const int index = static_cast<int>(&page - pages_.data());
  if (old_->isKept && index < old_->usedPages()) old_->keep(index, page);
  page.changedSince = period_;
  if (page.changed) return;
  page.changed = true;
  changedPages_.push_back(index);
  changedFilePages_ += page.count;
}

void Directory::forgetChanges() {
  for (const int page : changedPages_) pages_[page].changed = false;
  changedPages_.clear();
  changedFilePages_ = 0;
  ++period_;
  if (old_->isKept) keepOldContents();  // what is saved stands
}

void Directory::keepOldContents() {
  storeOrders();
  ++period_;
  // Tables and fields, by far the largest part, change only with the stamp.
  const bool hasNewTables = old_->stamp != stamp_;
  old_->stamp = stamp_;
  old_->controlWords.resize(controlWords_);
  const auto keepWords = [&](const auto* first, int count) {
    const auto* words = reinterpret_cast<const int32_t*>(first);
    std::copy_n(words, count * sizeof(*first) / 4, &old_->controlWords[words - head_.data()]);
  };
  keepWords(control_, 1);
  keepWords(accesses_, control_->tableSlots);
  if (hasNewTables) {
    keepWords(tables_, control_->tableSlots);
    keepWords(fields_, control_->fieldSlots);
  }
  old_->pages.clear();
  old_->changedPages = changedPages_.size();
  old_->changedFilePages = changedFilePages_;
  old_->memory = memory_.size();
  if (file) old_->lastFilePage = file->header().lastPage;
  old_->isKept = true;
}

void Directory::forgetOldContents() {
  old_->pages.clear();
  old_->isKept = false;
}

bool Directory::putBackOldContents() {
  OldContents& old = *old_;
  if (!old.isKept) return false;
  const int usedPages = pagesFor(control_->usedWords);
  const bool wasChanged = !old.pages.empty() || usedPages > old.usedPages();
  if (wasChanged) {
    // A long block may have been split, and its parts changed after that.
    for (auto each = old.pages.rbegin(); each != old.pages.rend(); ++each) {
      if (each->words)
        OldContents::putBack(*each);
      else
        pageMap()[each->number] = undefinedWord;
      pages_[each->number] = each->page;
    }
    std::fill(pages_.begin() + old.usedPages(), pages_.begin() + usedPages, Page{});
    std::fill(pageMap() + old.usedPages(), pageMap() + usedPages, undefinedWord);
    memory_.resize(old.memory);
    if (file) file->header().lastPage = old.lastFilePage;
    std::ranges::copy(old.controlWords, head_.begin());
    changedPages_.resize(old.changedPages);
    changedFilePages_ = old.changedFilePages;
    longestShortArea = pageWords;
    std::erase_if(dynamicFields, [&](const auto& each) { return field(each.first).kind == 0; });
    stamp_ = newStamp();  // what the indexes hold in memory is gone with the changes
    ++period_;
  }
  forgetOldContents();
  return wasChanged;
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

int32_t* Directory::allocatePagesInUse() {
  loaded_ = largeMemory(size_t{pageWords} * pagesFor(control_->usedWords));
  return loaded_.get();
}

void Directory::splitPages(int first, int keep) {
  Page& lower = pages_[first];
  Page& upper = pages_[first + keep];
  if (lower.changedSince != period_) noteChange(lower);
  if (old_->isKept) old_->pages.push_back({first + keep, upper, 0, nullptr});
  upper = {lower.words + keep * pageWords, lower.count - keep, true, period_};
  lower.count = keep;
  changedPages_.push_back(first + keep);  // whose file pages are counted already
  if (pageMap()[first] != undefinedWord) pageMap()[first + keep] = pageMap()[first] + keep;
}

void makeCurrent(Directory* directory) { currentDirectory = directory; }

}  // namespace korvelt
