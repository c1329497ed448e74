#include "database/directory_check.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <vector>

#include "base/packed_text.h"
#include "database/key_index.h"
#include "database/records.h"
#include "database/schema.h"

namespace korvelt {
namespace {

bool overlap(std::vector<WordRange>& extents) {
  std::ranges::sort(extents);
  for (size_t i = 1; i < extents.size(); ++i)
    if (extents[i].first < extents[i - 1].second) return true;
  return false;
}

// What describes a value of varying length: how much room it has, how much is stored and how far
// away it lies. Reals and doubles hold these numbers as reals and doubles.
template <class T>
bool readDescription(const int32_t* words, int64_t (&numbers)[3]) {
  T values[3];
  std::memcpy(values, words, sizeof values);
  for (int i = 0; i < 3; ++i) {
    const double value = std::round(static_cast<double>(values[i]));
    if (!(std::abs(value) <= INT32_MAX)) return false;
    numbers[i] = static_cast<int64_t>(value);
  }
  return true;
}

// The fields of a table that must lie inside each of its records: only those without a key may be
// younger than a record, which then has no room for them.
class RecordFields {
 public:
  RecordFields(Directory& directory, int table) {
    if (directory.table(table).code != ofApplication) return;
    for (int number = directory.table(table).firstField; number != 0;
         number = directory.field(number).nextField) {
      const FieldDescriptor& field = directory.field(number);
      const KindTraits& kind = *traitsOf(field.kind);
      if (kind.key || kind.storage == KindTraits::varying)
        fields_.push_back({kind, placeOf(field), korvelt::valueWords(field)});
    }
  }

  bool lieIn(const int32_t* record) {
    values_.clear();
    return std::ranges::all_of(fields_, [&](const Place& field) { return fits(record, field); }) &&
           !overlap(values_);
  }

 private:
  struct Place {
    const KindTraits& kind;
    WordRange words;
    int64_t valueWords;
  };

  bool fits(const int32_t* record, const Place& field) {
    const auto [first, end] = field.words;
    const int length = headOf(record).length;
    const KindTraits& kind = field.kind;
    if (end >= length) return false;
    if (kind.storage != KindTraits::varying) return true;
    int64_t numbers[3];
    if (!(kind.valueClass == ValueClass::Reals ? readDescription<float>(record + first, numbers)
          : kind.valueClass == ValueClass::DoubleReals
              ? readDescription<double>(record + first, numbers)
              : readDescription<int>(record + first, numbers)))
      return false;
    const auto [room, stored, distance] = numbers;
    const int64_t words =
        kind.valueClass == ValueClass::Text ? (room + 3) / 4 : room * field.valueWords;
    const int64_t start = first + distance * kind.valueWords;
    if (room < 0 || stored < -1 || stored > room || start < end || start + words >= length)
      return false;
    values_.push_back({start, start + words});
    return true;
  }

  std::vector<Place> fields_;
  std::vector<WordRange> values_;  // of the record that is looked at
};

// The blocks of the record space, and where each of them begins.
class Blocks {
 public:
  explicit Blocks(Directory& directory)
      : directory_(directory),
        control_(directory.control()),
        starts_(control_.usedWords / 2 + 1),
        ofTable_(control_.tableSlots + 1) {}

  // Goes through all of them; false where there is no whole block.
  bool read() {
    for (int word = 0; word < control_.usedWords;)
      if (!readBlock(word)) return false;
    return true;
  }

  // The block that a link leads to; nullptr when no block begins there that has this first word.
  const BlockHead* at(int32_t address, int32_t firstWord) const {
    const int word = address / addressesPerWord;
    if (address <= 0 || word >= control_.usedWords || word % 2 != 0 || !starts_[word / 2])
      return nullptr;
    const BlockHead& head = directory_.head(address);
    return head.address == firstWord ? &head : nullptr;
  }
  const BlockHead* recordAt(int32_t address, int table) const {
    const BlockHead* record = at(address, address);
    return record && record->table == table ? record : nullptr;
  }

  // Whether the list of deleted areas holds just those that were found.
  bool deletedAreasAreListed() const {
    if (control_.deletedAreas != deleted_.count || control_.deletedWords != deleted_.words)
      return false;
    if (deleted_.count == 0) return control_.deletedArea == noRecord;
    int32_t address = control_.deletedArea;
    for (int left = deleted_.count; left > 0; --left) {
      const BlockHead* area = at(address, -address);
      const BlockHead* next = area ? at(area->newer, -area->newer) : nullptr;
      if (!next || next->older != address || area->length > control_.longestDeleted) return false;
      address = area->newer;
      if ((address == control_.deletedArea) != (left == 1)) return false;
    }
    return true;
  }

  // Whether the chain of a table holds just the records that were found, and these their fields:
  // what is wrong, or nothing. The descriptions of the fields must be sound.
  std::string damageOfRecords(int table) const {
    const RecordAccess& access = directory_.access(table);
    const Sum& found = ofTable_[table];
    const std::string name = UTUNPK(directory_.table(table).name);
    const std::string missing = "Records are missing in table " + name;
    if (directory_.table(table).code == 0) return found.count == 0 ? "" : missing;
    if (access.records != found.count || access.words != found.words) return missing;
    RecordFields fields(directory_, table);
    int32_t before = noRecord, address = access.oldest;
    for (int i = 0; i < found.count; ++i) {
      const BlockHead* record = recordAt(address, table);
      if (!record || record->older != before) return missing;
      if (!fields.lieIn(&record->address)) return "A record is damaged in table " + name;
      before = address;
      address = record->newer;
    }
    return address == noRecord && access.newest == before ? "" : missing;
  }

 private:
  struct Sum {
    int count = 0;
    int64_t words = 0;
    void add(int length) { ++count, words += length; }
  };

  // Checks the words that frame a block and goes on to the next one.
  bool readBlock(int& word) {
    const int inPage = word % pageWords;
    const Directory::Page& page = directory_.page(word / pageWords);
    const int room = std::min(page.count * pageWords - inPage, control_.usedWords - word);
    const int32_t* block = page.words + inPage;
    if (room < smallestBlock) return false;
    const BlockHead& head = headOf(block);
    const int64_t address = std::abs(int64_t{head.address});
    if (address / addressesPerWord != word || address % addressesPerWord == 0 ||
        head.length < smallestBlock || head.length % 2 != 0 || head.length > room ||
        block[head.length - 1] != head.address)
      return false;
    if (head.address > 0) {
      if (head.table < 1 || head.table > control_.tableSlots) return false;
      ofTable_[head.table].add(head.length);
    } else {
      deleted_.add(head.length);
    }
    starts_[word / 2] = true;
    word += head.length;
    return true;
  }

  Directory& directory_;
  const DirectoryControl& control_;
  std::vector<bool> starts_;  // whether a block begins at word 2 i
  std::vector<Sum> ofTable_;  // live blocks
  Sum deleted_;
};

// The descriptions of tables and fields.
class Descriptions {
 public:
  explicit Descriptions(Directory& directory)
      : directory_(directory), control_(directory.control()), fields_(control_.tableSlots + 1) {}

  bool areSound() {
    for (int number = 1; number <= control_.fieldSlots; ++number)
      if (directory_.field(number).kind != 0 && !fieldIsSound(number)) return false;
    for (int number = 1; number <= control_.tableSlots; ++number)
      if (!tableIsSound(number)) return false;
    return true;
  }

 private:
  bool isTable(int number) const { return number >= 1 && number <= control_.tableSlots; }

  bool fieldIsSound(int number) {
    const FieldDescriptor& field = directory_.field(number);
    const KindTraits* kind = traitsOf(field.kind);
    if (!kind || !isTable(field.table) || directory_.table(field.table).code != ofApplication)
      return false;
    const bool array = kind->storage == KindTraits::array;
    const bool text =
        (kind->valueClass == ValueClass::Text && kind->storage != KindTraits::varying) ||
        kind->valueClass == ValueClass::Texts;
    const auto fits = [](int32_t value, bool needed, int least, int most = largestSpace) {
      return needed ? value >= least && value <= most : value == FieldKind::none;
    };
    const bool indexed = kind->key || kind->storage == KindTraits::dynamic;
    if (!fits(field.arrayLength, array, 1) ||
        !fits(field.textLength, text, 1, kind->key ? longestTextKey : largestSpace) ||
        !fits(field.indexTable, indexed, 1) || !fits(field.indexNodeEntries, indexed, 2))
      return false;
    if (indexed &&
        (!isTable(field.indexTable) || directory_.table(field.indexTable).code != field.kind ||
         directory_.table(field.indexTable).firstField != number))
      return false;

    const WordRange place = placeOf(field);
    if (place.first < blockHeadWords ||
        place.second > std::abs(int64_t{directory_.table(field.table).recordBytes}) / 4)
      return false;
    fields_[field.table].push_back(place);
    return true;
  }

  bool tableIsSound(int number) {
    const TableDescriptor& table = directory_.table(number);
    if (table.code == 0) return fields_[number].empty();
    if (table.code != ofApplication) {  // an index
      const int field = table.firstField;
      return traitsOf(table.code) && field >= 1 && field <= control_.fieldSlots &&
             directory_.field(field).indexTable == number;
    }
    if (std::abs(int64_t{table.recordBytes}) > 4 * int64_t{directory_.spaceWords()} ||
        overlap(fields_[number]))
      return false;
    int before = 0, field = table.firstField;
    int keys = 0, varying = 0;
    for (size_t i = 0; i < fields_[number].size(); ++i) {
      if (field < 1 || field > control_.fieldSlots) return false;
      const FieldDescriptor& descriptor = directory_.field(field);
      if (descriptor.kind == 0 || descriptor.table != number || descriptor.previousField != before)
        return false;
      const KindTraits& kind = *traitsOf(descriptor.kind);
      keys += kind.key;
      varying += kind.storage == KindTraits::varying;
      before = field;
      field = descriptor.nextField;
    }
    return field == 0 && table.keyFields == keys && table.variableFields == varying &&
           (varying == 0 || table.recordBytes < 0);
  }

  Directory& directory_;
  const DirectoryControl& control_;
  std::vector<std::vector<WordRange>> fields_;  // of each table
};

// One order of a key index: a tree whose leaves hold all records of a table, sorted by the key.
class IndexOrder {
 public:
  IndexOrder(Directory& directory, const Blocks& blocks, const FieldDescriptor& key, bool reverse)
      : directory_(directory),
        blocks_(blocks),
        key_(key),
        reverse_(reverse),
        perNode_(key.indexNodeEntries),
        count_(directory.access(key.table).records) {}

  bool isSound() {
    const RecordAccess& access = directory_.access(key_.indexTable);
    const int32_t root = reverse_ ? access.reverseIndexRoot : access.indexRoot;
    const int levels = access.indexLevels;
    if (count_ == 0) return root == noRecord && (levels == 0 || levels == -1);
    if (levels < 0 || (levels == 0 && count_ != 1)) return false;
    int64_t room = perNode_;
    for (int level = 1; level < levels; ++level, room *= perNode_)
      if (room >= count_) return false;
    return room >= count_ && readNode(root, room / perNode_) && position_ == count_ &&
           endEqualKeys();
  }
  int nodes() const { return nodes_; }

 private:
  // Follows a node each of whose entries stands for so many positions.
  bool readNode(int32_t address, int64_t positionsBelow) {
    const BlockHead* node = blocks_.recordAt(address, key_.indexTable);
    if (!node || node->length - smallestBlock < perNode_) return false;
    ++nodes_;
    const int32_t* entries = directory_.words(address) + blockHeadWords;
    for (int i = 0; i < perNode_; ++i) {
      const bool sound = position_ == count_  ? entries[i] == noRecord
                         : positionsBelow > 1 ? readNode(entries[i], positionsBelow / perNode_)
                                              : readEntry(entries[i]);
      if (!sound) return false;
    }
    return true;
  }

  bool readEntry(int32_t record) {
    if (!blocks_.recordAt(record, key_.table)) return false;
    const auto [first, end] = placeOf(key_);
    const int32_t* value = directory_.words(record) + first;
    const int order =
        before_ ? compareKeys(value, before_, static_cast<int>(end - first), reverse_) : 0;
    if (order < 0 || (order > 0 && !endEqualKeys())) return false;
    equal_.push_back(record);
    before_ = value;
    ++position_;
    return true;
  }

  // A record that stands in the index twice stands among equal keys.
  bool endEqualKeys() {
    if (equal_.size() > 1) std::ranges::sort(equal_);
    const bool areDifferent = std::ranges::adjacent_find(equal_) == equal_.end();
    equal_.clear();
    return areDifferent;
  }

  Directory& directory_;
  const Blocks& blocks_;
  const FieldDescriptor& key_;
  const bool reverse_;
  const int perNode_;
  const int count_;
  int position_ = 0;
  int nodes_ = 0;
  const int32_t* before_ = nullptr;  // the key of the last entry
  std::vector<int32_t> equal_;       // the last entries, whose keys are equal
};

bool indexIsSound(Directory& directory, const Blocks& blocks, const FieldDescriptor& key) {
  const RecordAccess& access = directory.access(key.indexTable);
  const bool bothWays = traitsOf(key.kind)->bothWays;
  if (access.indexOrders != (bothWays ? 3 : 1)) return false;
  IndexOrder forward(directory, blocks, key, false);
  if (!forward.isSound()) return false;
  if (!bothWays) return access.records == forward.nodes();
  IndexOrder reverse(directory, blocks, key, true);
  return reverse.isSound() && access.records == forward.nodes() + reverse.nodes();
}

}  // namespace

std::string findDamage(Directory& directory) {
  directory.storeOrders();
  Blocks blocks(directory);
  if (!blocks.read()) return "The record space is damaged";
  if (!blocks.deletedAreasAreListed()) return "The list of deleted areas is damaged";
  if (!Descriptions(directory).areSound()) return "A description of a table is damaged";
  const int tables = directory.control().tableSlots;
  for (int number = 1; number <= tables; ++number)
    if (const std::string damage = blocks.damageOfRecords(number); !damage.empty()) return damage;
  for (int number = 1; number <= directory.control().fieldSlots; ++number) {
    const FieldDescriptor& field = directory.field(number);
    if (field.kind != 0 && traitsOf(field.kind)->key && !indexIsSound(directory, blocks, field))
      return "The index is damaged of key " + UTUNPK(field.name);
  }
  return "";
}

}  // namespace korvelt
