#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "database/schema.h"

namespace korvelt {

// The index of a key field: the addresses of all records of its table, sorted by the key. Equal
// keys stand in the order in which they were stored. Positions count from 1 and have no gaps.
//
// In the file an index is a tree of nodes with the same number of entries each. All leaves but the
// last are full, so the way to a position is a matter of division. The nodes are records of a table
// of their own. In memory a list of the leaves leads to every entry without the tree, and the first
// words of all keys lie side by side, so that a search rarely has to fetch a record.

// Compares the words of two keys from the first to the last, or in reverse: -1, 0 or 1.
int compareKeys(const int32_t* key, const int32_t* other, int words, bool reverse);

// The two most significant words of each key of a leaf, as one number that sorts like them. A ring:
// when the entries of a whole leaf move on by one place, only its start changes.
class LeadingWords {
 public:
  explicit LeadingWords(int size) : words_(size) {}

  int64_t& operator[](int place) { return words_[index(place)]; }
  int64_t operator[](int place) const { return words_[index(place)]; }

  // Takes one value out and puts another in; those between the two places close up.
  int64_t exchange(int out, int in, int64_t value);

  // How many of the first `count` values, which are sorted, are smaller than a limit.
  int smallerThan(int64_t limit, int count) const;

 private:
  int index(int place) const {
    const int index = start_ + place, size = static_cast<int>(words_.size());
    return index < size ? index : index - size;
  }

  std::vector<int64_t> words_;
  int start_ = 0;
};

// One sorted order of a key: its words compared from the first to the last, or in reverse.
class SortedOrder {
 public:
  SortedOrder(Directory& directory, const FieldLayout& key, bool reverse);

  // The record at a position from 1 to the number of records.
  int record(int position) const {
    --position;
    return leaves_[position / perNode_].entries[position % perNode_];
  }

  // The first record with this key, or noRecord; `position` is its place or where it would stand.
  int find(const int32_t* key, int count, int& position) const;

  // Moves a record to where it stands with a new key.
  void reposition(int record, const int32_t* newKey, int count);

  // Appends a record as entry `count` of a tree that has so many levels from now on. `nodes` are as
  // many new and blank nodes as nodesToAppend asked for. Its key has to sort last.
  int nodesToAppend(int count, int levels) const;
  void append(int record, const int32_t* key, int count, int levels,
              std::span<const int32_t> nodes);

  // Removes a record from a tree that has `count` entries and so many levels until now.
  void remove(int record, int count, int levels);

 private:
  struct Leaf {
    const int32_t* entries;
    int32_t address;
    LeadingWords keys;
    int changedSince = -1;
  };

  int firstWithLeading(int64_t least, int count) const;
  template <bool equalIsBefore>
  int firstNotBefore(const int32_t* key, int count) const;
  int positionOf(int record, int count) const;
  void move(int from, int to, int64_t key);

  int64_t leading(const int32_t* key) const;
  int64_t leadingAt(int position) const {
    --position;
    return leaves_[position / perNode_].keys[position % perNode_];
  }
  int compare(const int32_t* key, const int32_t* other) const {
    return compareKeys(key, other, key_.keyWords(), reverse_);
  }
  const int32_t* keyOf(int record) const { return directory_.words(record) + key_.offset; }

  int32_t& root() const;
  const int32_t* entries(int32_t node) const { return directory_.words(node) + blockHeadWords; }
  int32_t* changeEntries(int32_t node) const { return directory_.change(node) + blockHeadWords; }
  int32_t* changeEntries(Leaf& leaf) const {
    return directory_.changeAlone(leaf.address, leaf.changedSince) + blockHeadWords;
  }
  void collectLeaves(int32_t node, int level);
  int32_t addLeaf(int count, int levels, std::span<const int32_t> nodes);
  void removeLeaf(int count, int levels);
  void freePath(int32_t node, int level);

  Directory& directory_;
  const FieldLayout& key_;
  const bool reverse_;
  const int perNode_;
  const int first_, second_;  // the most significant words of the key
  std::vector<Leaf> leaves_;
  std::vector<int64_t> firstKeys_;  // the leading words of the first key of each leaf
};

class KeyIndex {
 public:
  KeyIndex(Directory& directory, const FieldLayout& key) : directory_(directory), key_(key) {}

  // Forward, and reverse for a key that is sorted both ways.
  std::vector<SortedOrder>& orders();

 private:
  Directory& directory_;
  const FieldLayout& key_;
  std::vector<SortedOrder> orders_;  // made when they are used first
};

// Enters a record, the newest of its table, into every index of the table, and gives it keys that
// sort last. Returns 0, or the status when there is no room; then the indexes are as they were.
[[nodiscard]] int DSIKYA(int table, int record);

// Moves a record to where it stands with a new key. The key is to be written afterwards.
void DSIKYX(const FieldLayout& key, int record, const int32_t* newKey);

// Takes a record out of every index of its table, before it leaves the table.
void DSIKYD(int table, int record);

}  // namespace korvelt
