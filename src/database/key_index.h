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
// of their own. In memory a list of the leaves leads to every entry without the tree.

// One sorted order of a key: its words compared from the first to the last, or in reverse.
class SortedOrder {
 public:
  SortedOrder(Directory& directory, const FieldLayout& key, bool reverse);

  // The record at a position from 1 to the number of records.
  int record(int position) const {
    --position;
    return leaves_[position / perNode_].entries[position % perNode_];
  }

  // Among the first `count` records, the position of the first one whose key is not less, or is
  // greater, than this; count + 1 when there is none.
  int firstNotLess(const int32_t* key, int count) const;
  int firstGreater(const int32_t* key, int count) const;

  // The first record with this key, or noRecord; `position` is its place or where it would stand.
  int find(const int32_t* key, int count, int& position) const;

  // The position of a record that the index holds under its present key.
  int positionOf(int record, int count) const;

  // Moves an entry; those between the two positions close up.
  void move(int from, int to);

  // Appends a record as entry `count` of a tree that has so many levels from now on. `nodes` are as
  // many new and blank nodes as nodesToAppend asked for.
  int nodesToAppend(int count, int levels) const;
  void append(int record, int count, int levels, std::span<const int32_t> nodes);

  // Removes the last entry, number `count`, of a tree that has so many levels until now.
  void removeLast(int count, int levels);

 private:
  struct Leaf {
    int32_t* entries;
    int32_t address;
  };

  template <class Before>
  int firstNot(Before before, int count) const;
  int compare(const int32_t* key, int record) const;
  int32_t& root() const;
  int32_t* entries(int32_t node) const { return directory_.words(node) + blockHeadWords; }
  int64_t positionsBelow(int level) const;
  void collectLeaves(int32_t node, int level);
  void freePath(int32_t node, int level);

  Directory& directory_;
  const FieldLayout& key_;
  const bool reverse_;
  const int perNode_;
  std::vector<Leaf> leaves_;
};

class KeyIndex {
 public:
  KeyIndex(Directory& directory, const FieldLayout& key);

  // Forward, and reverse for a key that is sorted both ways.
  std::vector<SortedOrder> orders;
};

// Enters a record, the newest of its table, into every index of the table, and gives it keys that
// sort last. Returns 0, or the status when there is no room; then the indexes are as they were.
[[nodiscard]] int DSIKYA(int table, int record);

// Moves a record to where it stands with a new key. The key is to be written afterwards.
void DSIKYX(const FieldLayout& key, int record, const int32_t* newKey);

// Takes a record out of every index of its table, before it leaves the table.
void DSIKYD(int table, int record);

}  // namespace korvelt
