#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/status.h"
#include "database/schema.h"
#include "database/sorted_entries.h"

namespace korvelt {

// The index of a key field: the addresses of all records of its table, sorted by the key. Equal
// keys stand in the order in which they were stored. Positions count from 1 and have no gaps.
//
// In the file an index is a tree of nodes with the same number of entries each. All leaves but the
// last are full, so the way to a position is a matter of division. The nodes are records of a table
// of their own. In memory the entries stand apart from the leaves, and the first words of all keys
// beside them, so that a search rarely has to fetch a record.
//
// Nodes come and go with the entries. But what the leaves hold is changed in memory alone until
// somebody needs it there: a save point, or the next command, which may have to be undone
// (Directory::storeOrders). Many changes cost one walk along the leaves.

// Compares the words of two keys from the first to the last, or in reverse: -1, 0 or 1.
int compareKeys(const int32_t* key, const int32_t* other, int words, bool reverse);

// One sorted order of a key: its words compared from the first to the last, or in reverse.
class SortedOrder {
 public:
  SortedOrder(Directory& directory, const FieldLayout& key, bool reverse);

  // The record at a position from 1 to the number of records.
  int record(int position) const { return entries_.record(position - 1); }

  // The first record with this key, or noRecord; `position` is its place or where it would stand.
  int find(const int32_t* key, int& position) const;

  // Moves a record to where it stands with a new key.
  void reposition(int record, const int32_t* newKey);

  // Appends a record as entry `count` of a tree that has so many levels from now on. `nodes` are as
  // many new and blank nodes as nodesToAppend asked for. Its key has to sort last.
  int nodesToAppend(int count, int levels) const;
  void append(int record, const int32_t* key, int levels, std::span<const int32_t> nodes);

  // Removes a record from a tree that has so many levels until now.
  void remove(int record, int levels);

  // Writes what was changed to the leaves.
  void store();
  // How many leaves that may concern.
  int leavesToStore() const;

 private:
  template <bool equalIsBefore>
  int firstNotBefore(const int32_t* key) const;
  int positionOf(int record) const;
  void noteChange(int firstPosition, int lastPosition);

  int64_t leading(const int32_t* key) const;
  int compare(const int32_t* key, const int32_t* other) const {
    return compareKeys(key, other, key_.keyWords(), reverse_);
  }
  const int32_t* keyOf(int record) const { return directory_.words(record) + key_.offset; }

  int32_t& root() const;
  const int32_t* entries(int32_t node) const { return directory_.words(node) + blockHeadWords; }
  int32_t* changeEntries(int32_t node) const { return directory_.change(node) + blockHeadWords; }
  void collectLeaves(int32_t node, int level);
  int32_t addLeaf(int count, int levels, std::span<const int32_t> nodes);
  void removeLeaf(int count, int levels);
  void freePath(int32_t node, int level);

  Directory& directory_;
  const FieldLayout& key_;
  const bool reverse_;
  const int perNode_;
  const int first_, second_;  // the most significant words of the key
  SortedEntries entries_;
  std::vector<int32_t> leaves_;
  // The positions whose entries the leaves may hold otherwise; none when the first is greater.
  int firstChanged_, lastChanged_;
};

class KeyIndex {
 public:
  KeyIndex(Directory& directory, const FieldLayout& key) : directory_(directory), key_(key) {}

  // Forward, and reverse for a key that is sorted both ways.
  std::vector<SortedOrder>& orders();

  void store();
  int leavesToStore() const;

  int changes = 0;  // of keys since the model was opened

 private:
  Directory& directory_;
  const FieldLayout& key_;
  std::vector<SortedOrder> orders_;  // made when they are used first
};

// Enters a record, the newest of its table, into every index of the table, and gives it keys that
// sort last. Without room the indexes stay as they were.
Status DSIKYA(int table, int record);

// Moves a record to where it stands with a new key. The key is to be written afterwards.
void DSIKYX(const FieldLayout& key, int record, const int32_t* newKey);

// Takes a record out of every index of its table, before it leaves the table.
void DSIKYD(int table, int record);

}  // namespace korvelt
