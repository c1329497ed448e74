#include "database/key_index.h"

#include <algorithm>
#include <cstring>
#include <limits>

#include "database/errors.h"
#include "database/record_space.h"
#include "database/records.h"

namespace korvelt {

namespace {

constexpr int greatest = std::numeric_limits<int32_t>::max();

// The levels of an index of `count` entries that had `levels` before the last one came.
int levelsAfterAppend(int levels, int count, int perNode) {
  int64_t room = levels < 0 ? 0 : 1;
  for (int level = 0; level < levels; ++level) room *= perNode;
  return levels == 0 || room < count ? levels + 1 : levels;
}

}  // namespace

SortedOrder::SortedOrder(Directory& directory, const FieldLayout& key, bool reverse)
    : directory_(directory), key_(key), reverse_(reverse), perNode_(key.entriesPerNode) {
  if (root() != noRecord) collectLeaves(root(), directory.access(key.indexTable).indexLevels);
}

void SortedOrder::collectLeaves(int32_t node, int level) {
  if (level <= 1) {
    leaves_.push_back({entries(node), node});
    return;
  }
  for (int entry = 0; entry < perNode_ && entries(node)[entry] != noRecord; ++entry)
    collectLeaves(entries(node)[entry], level - 1);
}

int32_t& SortedOrder::root() const {
  RecordAccess& access = directory_.access(key_.indexTable);
  return reverse_ ? access.reverseIndexRoot : access.indexRoot;
}

// How many positions a child of a node of this level covers.
int64_t SortedOrder::positionsBelow(int level) const {
  int64_t positions = 1;
  for (; level > 1; --level) positions *= perNode_;
  return positions;
}

int SortedOrder::compare(const int32_t* key, int record) const {
  const int32_t* own = directory_.words(record) + key_.offset;
  const int words = key_.keyWords();
  if (reverse_) {
    for (int word = words - 1; word >= 0; --word)
      if (key[word] != own[word]) return key[word] < own[word] ? -1 : 1;
  } else {
    for (int word = 0; word < words; ++word)
      if (key[word] != own[word]) return key[word] < own[word] ? -1 : 1;
  }
  return 0;
}

// The first position whose record is not `before`: first the leaf, then the place in it.
template <class Before>
int SortedOrder::firstNot(Before before, int count) const {
  const auto end = leaves_.begin() + (count + perNode_ - 1) / perNode_;
  const auto next = std::partition_point(leaves_.begin(), end,
                                         [&](const Leaf& leaf) { return before(leaf.entries[0]); });
  if (next == leaves_.begin()) return 1;
  const int first = static_cast<int>(next - leaves_.begin() - 1) * perNode_;
  const int32_t* entries = std::prev(next)->entries;
  const int32_t* found =
      std::partition_point(entries + 1, entries + std::min(perNode_, count - first), before);
  return first + static_cast<int>(found - entries) + 1;
}

int SortedOrder::firstNotLess(const int32_t* key, int count) const {
  return firstNot([&](int record) { return compare(key, record) > 0; }, count);
}

int SortedOrder::firstGreater(const int32_t* key, int count) const {
  return firstNot([&](int record) { return compare(key, record) >= 0; }, count);
}

int SortedOrder::find(const int32_t* key, int count, int& position) const {
  position = firstNotLess(key, count);
  if (position > count) return noRecord;
  const int found = record(position);
  return compare(key, found) == 0 ? found : noRecord;
}

int SortedOrder::positionOf(int wanted, int count) const {
  if (record(count) == wanted) return count;  // as every new record
  int position = firstGreater(directory_.words(wanted) + key_.offset, count) - 1;
  while (position > 0 && record(position) != wanted) --position;
  if (position == 0) DSERRO(-2, "DSIFND");
  return position;
}

void SortedOrder::move(int from, int to) {
  if (from == to) return;
  --from, --to;
  const int moved = leaves_[from / perNode_].entries[from % perNode_];
  const int last = to / perNode_;
  int place = from % perNode_;
  for (int leaf = from / perNode_;; leaf += from < to ? 1 : -1) {
    int32_t* entries = leaves_[leaf].entries;
    directory_.markChanged(leaves_[leaf].address);
    // The entries between the gap at `place` and the leaf's far end, or the goal, fill the gap.
    const int end = leaf == last ? to % perNode_ : from < to ? perNode_ - 1 : 0;
    if (from < to)
      std::memmove(entries + place, entries + place + 1, sizeof(int32_t) * (end - place));
    else
      std::memmove(entries + end + 1, entries + end, sizeof(int32_t) * (place - end));
    if (leaf == last) {
      entries[end] = moved;
      return;
    }
    entries[end] =
        from < to ? leaves_[leaf + 1].entries[0] : leaves_[leaf - 1].entries[perNode_ - 1];
    place = from < to ? 0 : perNode_ - 1;
  }
}

int SortedOrder::nodesToAppend(int count, int levels) const {
  if (count % perNode_ != 1) return 0;
  if (count == 1) return 1;
  if (positionsBelow(levels) == count - 1) return levels;  // a new root, and a path below it
  int nodes = 1;
  while ((count - 1) % positionsBelow(nodes + 2) == 0) ++nodes;
  return nodes;
}

void SortedOrder::append(int record, int count, int levels, std::span<const int32_t> nodes) {
  if (!nodes.empty()) {
    if (count == 1) {
      root() = nodes.front();
    } else if (positionsBelow(levels) == count - 1) {
      entries(nodes.front())[0] = root();
      root() = nodes.front();
      nodes = nodes.subspan(1);
    }
    int32_t node = root();
    int rest = count - 1;
    for (int level = levels; level > 1; --level) {
      int32_t& child = entries(node)[rest / positionsBelow(level)];
      if (child == noRecord) {
        child = nodes.front();
        nodes = nodes.subspan(1);
        directory_.markChanged(node);
      }
      rest %= positionsBelow(level);
      node = child;
    }
    leaves_.push_back({entries(node), node});
  }
  leaves_.back().entries[(count - 1) % perNode_] = record;
  directory_.markChanged(leaves_.back().address);
}

// Frees a node and what is left below it: the first child of each level.
void SortedOrder::freePath(int32_t node, int level) {
  if (level > 1) freePath(entries(node)[0], level - 1);
  DSIRCD(key_.indexTable, node);
  DSIDLB(node);
}

void SortedOrder::removeLast(int count, int levels) {
  if (count % perNode_ != 1) {
    leaves_.back().entries[(count - 1) % perNode_] = noRecord;
    directory_.markChanged(leaves_.back().address);
    return;
  }
  leaves_.pop_back();
  if (count == 1) {
    freePath(root(), 1);
    root() = noRecord;
    return;
  }
  if (count - 1 ==
      positionsBelow(levels)) {  // the first child holds all others: it is the new root
    const int32_t old = root();
    root() = entries(old)[0];
    freePath(entries(old)[1], levels - 1);
    freePath(old, 1);
    return;
  }
  int32_t node = root();
  int rest = count - 1;
  int level = levels;
  for (; rest % positionsBelow(level) != 0; --level) {
    const int32_t child = entries(node)[rest / positionsBelow(level)];
    rest %= positionsBelow(level);
    node = child;
  }
  int32_t& emptied = entries(node)[rest / positionsBelow(level)];
  freePath(emptied, level - 1);
  emptied = noRecord;
  directory_.markChanged(node);
}

KeyIndex::KeyIndex(Directory& directory, const FieldLayout& key) {
  orders.emplace_back(directory, key, false);
  if (traitsOf(key.kind)->bothWays) orders.emplace_back(directory, key, true);
}

namespace {

struct Growth {  // of the index of one key
  const FieldLayout& key;
  int levels;
  std::vector<std::vector<int32_t>> nodes;  // for each order
};

int newNode(Directory& directory, const FieldLayout& key, std::vector<int32_t>& nodes) {
  int32_t node;
  const int length = key.entriesPerNode + blockHeadWords + blockTailWords;
  if (const int status = DSIDAL(length, node); status != 0) return status;
  linkRecord(key.indexTable, node);
  std::fill_n(directory.words(node) + blockHeadWords, key.entriesPerNode, noRecord);
  directory.markChanged(node);
  nodes.push_back(node);
  return 0;
}

// Gives a record that stands last in an index a key for this place.
void presetKey(Directory& directory, const FieldLayout& key, int record, int count) {
  int32_t* words = directory.words(record) + key.offset;
  if (key.valueClass == ValueClass::integer) {
    const SortedOrder& order = key.index->orders.front();
    const int last = count == 1 ? 0 : directory.words(order.record(count - 1))[key.offset];
    *words = last == greatest ? last : last + 1;
  } else {
    constexpr int32_t tildes = 0x7E7E7E7E;
    std::fill_n(words, key.keyWords(), key.valueClass == ValueClass::text ? tildes : greatest);
  }
}

}  // namespace

int DSIKYA(int table, int record) {
  const TableLayout& layout = tableLayout(table);
  Directory& directory = *currentDirectory;
  const int count = directory.access(table).records;

  // All nodes first: when there is no room for one, nothing has happened.
  std::vector<Growth> growths;
  int status = 0;
  for (const FieldLayout* key : layout.keys) {
    const int levels = levelsAfterAppend(directory.access(key->indexTable).indexLevels, count,
                                         key->entriesPerNode);
    Growth& growth = growths.emplace_back(Growth{*key, levels, {}});
    for (const SortedOrder& order : key->index->orders) {
      auto& nodes = growth.nodes.emplace_back();
      for (int node = order.nodesToAppend(count, levels); node > 0 && status == 0; --node)
        status = newNode(directory, *key, nodes);
    }
  }
  if (status != 0) {
    for (const Growth& growth : growths)
      for (const auto& nodes : growth.nodes)
        for (const int32_t node : nodes) {
          DSIRCD(growth.key.indexTable, node);
          DSIDLB(node);
        }
    return status;
  }

  for (const Growth& growth : growths) {
    const FieldLayout& key = growth.key;
    directory.access(key.indexTable).indexLevels = growth.levels;
    for (size_t order = 0; order < key.index->orders.size(); ++order)
      key.index->orders[order].append(record, count, growth.levels, growth.nodes[order]);
    presetKey(directory, key, record, count);
  }
  directory.markChanged(record);
  return 0;
}

void DSIKYX(const FieldLayout& key, int record, const int32_t* newKey) {
  const int count = currentDirectory->access(key.table).records;
  for (SortedOrder& order : key.index->orders) {
    const int from = order.positionOf(record, count);
    const int before = order.firstGreater(newKey, from == count ? count - 1 : count);
    order.move(from, from < before ? before - 1 : before);
  }
}

void DSIKYD(int table, int record) {
  const TableLayout& layout = tableLayout(table);
  const int count = currentDirectory->access(table).records;
  for (const FieldLayout* key : layout.keys) {
    RecordAccess& access = currentDirectory->access(key->indexTable);
    const int levels = access.indexLevels;
    int64_t roomOfChild = levels < 1 ? 0 : 1;
    for (int level = 1; level < levels; ++level) roomOfChild *= key->entriesPerNode;
    for (SortedOrder& order : key->index->orders) {
      order.move(order.positionOf(record, count), count);
      order.removeLast(count, levels);
    }
    if (count == 1 || count - 1 <= roomOfChild) access.indexLevels = levels - 1;
  }
}

}  // namespace korvelt
