#include "database/key_index.h"

#include <algorithm>
#include <limits>

#include "database/errors.h"
#include "database/record_space.h"
#include "database/records.h"

namespace korvelt {

namespace {

constexpr int greatest = std::numeric_limits<int32_t>::max();

// How many positions a child of a node covers that stands on this level; the leaves are level 1.
int64_t positionsBelow(int level, int perNode) {
  int64_t positions = 1;
  for (; level > 1; --level) positions *= perNode;
  return positions;
}

// The levels of an index of `count` entries that had `levels` before the last one came.
int levelsAfterAppend(int levels, int count, int perNode) {
  const bool hasRoom = levels > 0 && positionsBelow(levels + 1, perNode) >= count;
  return hasRoom ? levels : levels + 1;
}

}  // namespace

int compareKeys(const int32_t* key, const int32_t* other, int words, bool reverse) {
  const int step = reverse ? -1 : 1;
  for (int word = reverse ? words - 1 : 0; words > 0; --words, word += step)
    if (key[word] != other[word]) return key[word] < other[word] ? -1 : 1;
  return 0;
}

SortedOrder::SortedOrder(Directory& directory, const FieldLayout& key, bool reverse)
    : directory_(directory),
      key_(key),
      reverse_(reverse),
      perNode_(key.entriesPerNode),
      first_(reverse ? key.keyWords() - 1 : 0),
      second_(key.keyWords() == 1 ? first_
              : reverse           ? first_ - 1
                                  : 1),
      firstChanged_(greatest),
      lastChanged_(0) {
  if (root() != noRecord) collectLeaves(root(), directory.access(key.indexTable).indexLevels);
}

void SortedOrder::collectLeaves(int32_t node, int level) {
  if (level <= 1) leaves_.push_back(node);
  for (int place = 0; place < perNode_ && entries(node)[place] != noRecord; ++place) {
    const int32_t entry = entries(node)[place];
    if (level > 1)
      collectLeaves(entry, level - 1);
    else
      entries_.insert(entries_.size(), leading(keyOf(entry)), entry);
  }
}

int32_t& SortedOrder::root() const {
  RecordAccess& access = directory_.access(key_.indexTable);
  return reverse_ ? access.reverseIndexRoot : access.indexRoot;
}

int64_t SortedOrder::leading(const int32_t* key) const {
  constexpr uint32_t signBit = 0x80000000;  // turned over, negative words come before the others
  return static_cast<int64_t>(key[first_]) << 32 | (static_cast<uint32_t>(key[second_]) ^ signBit);
}

// The position of the first record that does not stand before a key, or the one behind all. Only
// keys that begin alike have to be compared whole.
template <bool equalIsBefore>
int SortedOrder::firstNotBefore(const int32_t* key) const {
  const auto isBefore = [&](int position) {
    const int order = compare(keyOf(record(position)), key);
    return equalIsBefore ? order <= 0 : order < 0;
  };
  const int64_t sought = leading(key);
  int low = entries_.find(sought) + 1;
  if (low > entries_.size() || entries_.leading(low - 1) != sought || !isBefore(low)) return low;
  int high = sought == INT64_MAX ? entries_.size() + 1 : entries_.find(sought + 1) + 1;
  for (++low; low < high;) {
    const int middle = low + (high - low) / 2;
    if (isBefore(middle))
      low = middle + 1;
    else
      high = middle;
  }
  return low;
}

int SortedOrder::find(const int32_t* key, int& position) const {
  position = firstNotBefore<false>(key);
  if (position > entries_.size()) return noRecord;
  const int found = record(position);
  return compare(key, keyOf(found)) == 0 ? found : noRecord;
}

// The position of a record under the key that it has now. Among equal keys it is looked for from
// both ends: mostly the oldest or the newest is wanted.
int SortedOrder::positionOf(int wanted) const {
  if (record(entries_.size()) == wanted) return entries_.size();  // as every new record
  int low = firstNotBefore<false>(keyOf(wanted));
  int high = firstNotBefore<true>(keyOf(wanted)) - 1;
  for (; low <= high; ++low, --high) {
    if (record(low) == wanted) return low;
    if (record(high) == wanted) return high;
  }
  DSERRO(-2, "DSIFND");
  return 0;
}

void SortedOrder::noteChange(int firstPosition, int lastPosition) {
  firstChanged_ = std::min(firstChanged_, firstPosition);
  lastChanged_ = std::max(lastChanged_, lastPosition);
}

void SortedOrder::reposition(int record, const int32_t* newKey) {
  const int from = positionOf(record);
  entries_.remove(from - 1);
  const int to = firstNotBefore<true>(newKey);
  entries_.insert(to - 1, leading(newKey), record);
  noteChange(std::min(from, to), std::max(from, to));
}

int SortedOrder::leavesToStore() const {
  if (firstChanged_ > lastChanged_) return 0;
  return (lastChanged_ - 1) / perNode_ - (firstChanged_ - 1) / perNode_ + 1;
}

void SortedOrder::store() {
  if (firstChanged_ > lastChanged_) return;
  std::vector<int32_t> wanted(perNode_);
  const int first = (firstChanged_ - 1) / perNode_;
  const int end = std::min(first + leavesToStore(), static_cast<int>(leaves_.size()));
  for (int leaf = first; leaf < end; ++leaf) {
    const int count = entries_.copy(leaf * perNode_, wanted);
    std::fill(wanted.begin() + count, wanted.end(), noRecord);
    if (!std::equal(wanted.begin(), wanted.end(), entries(leaves_[leaf])))
      std::ranges::copy(wanted, changeEntries(leaves_[leaf]));
  }
  firstChanged_ = greatest;
  lastChanged_ = 0;
}

int SortedOrder::nodesToAppend(int count, int levels) const {
  if (count % perNode_ != 1) return 0;
  if (count == 1) return 1;
  const bool newRoot = positionsBelow(levels, perNode_) == count - 1;
  if (newRoot) return levels;  // it, and a path below it
  int nodes = 1;
  while ((count - 1) % positionsBelow(nodes + 2, perNode_) == 0) ++nodes;
  return nodes;
}

void SortedOrder::append(int record, const int32_t* key, int levels,
                         std::span<const int32_t> nodes) {
  entries_.insert(entries_.size(), leading(key), record);
  const int count = entries_.size();
  if (!nodes.empty()) leaves_.push_back(addLeaf(count, levels, nodes));
  noteChange(count, count);
}

// Puts new nodes into the tree where entry `count` needs them; returns the leaf.
int32_t SortedOrder::addLeaf(int count, int levels, std::span<const int32_t> nodes) {
  if (count == 1) {
    root() = nodes.front();
  } else if (positionsBelow(levels, perNode_) == count - 1) {
    changeEntries(nodes.front())[0] = root();
    root() = nodes.front();
    nodes = nodes.subspan(1);
  }
  int32_t node = root();
  int rest = count - 1;
  for (int level = levels; level > 1; --level) {
    const auto place = rest / positionsBelow(level, perNode_);
    if (entries(node)[place] == noRecord) {
      changeEntries(node)[place] = nodes.front();
      nodes = nodes.subspan(1);
    }
    rest %= positionsBelow(level, perNode_);
    node = entries(node)[place];
  }
  return node;
}

// Frees a node and what is left below it: the first child of each level.
void SortedOrder::freePath(int32_t node, int level) {
  if (level > 1) freePath(entries(node)[0], level - 1);
  DSIRCD(key_.indexTable, node);
  DSIDLB(node);
}

void SortedOrder::remove(int record, int levels) {
  const int count = entries_.size();
  const int position = positionOf(record);
  entries_.remove(position - 1);
  noteChange(position, count);
  if (count % perNode_ != 1) return;
  // What a deleted area holds counts when its words are used again: always the same is left there.
  int32_t* left = changeEntries(leaves_.back());
  std::fill_n(left, perNode_, noRecord);
  left[0] = record;
  leaves_.pop_back();
  removeLeaf(count, levels);
}

// Takes the leaf out of the tree that held only entry `count`.
void SortedOrder::removeLeaf(int count, int levels) {
  if (count == 1) {
    freePath(root(), 1);
    root() = noRecord;
    return;
  }
  const bool firstChildHoldsTheRest = count - 1 == positionsBelow(levels, perNode_);
  if (firstChildHoldsTheRest) {  // it is the new root
    const int32_t old = root();
    root() = entries(old)[0];
    freePath(entries(old)[1], levels - 1);
    freePath(old, 1);
    return;
  }
  int32_t node = root();
  int rest = count - 1;
  int level = levels;
  for (; rest % positionsBelow(level, perNode_) != 0; --level) {
    const int32_t child = entries(node)[rest / positionsBelow(level, perNode_)];
    rest %= positionsBelow(level, perNode_);
    node = child;
  }
  int32_t& emptied = changeEntries(node)[rest / positionsBelow(level, perNode_)];
  freePath(emptied, level - 1);
  emptied = noRecord;
}

std::vector<SortedOrder>& KeyIndex::orders() {
  if (orders_.empty()) {
    orders_.emplace_back(directory_, key_, false);
    if (traitsOf(key_.kind)->bothWays) orders_.emplace_back(directory_, key_, true);
  }
  return orders_;
}

void KeyIndex::store() {
  for (SortedOrder& order : orders_) order.store();
}

int KeyIndex::leavesToStore() const {
  int leaves = 0;
  for (const SortedOrder& order : orders_) leaves += order.leavesToStore();
  return leaves;
}

namespace {

struct Growth {  // of the index of one key
  const FieldLayout& key;
  int levels;
  std::vector<std::vector<int32_t>> nodes;  // for each order
};

Status newNode(Directory& directory, const FieldLayout& key, std::vector<int32_t>& nodes) {
  int32_t node;
  const int length = key.entriesPerNode + blockHeadWords + blockTailWords;
  if (DSIDAL(length, node) != Status::Ok) return Status::Failed;
  linkRecord(key.indexTable, node);
  std::fill_n(directory.change(node) + blockHeadWords, key.entriesPerNode, noRecord);
  nodes.push_back(node);
  return Status::Ok;
}

// Gives a new record, number `count` of its table, a key that sorts last.
void presetKey(Directory& directory, const FieldLayout& key, int record, int count) {
  int32_t* words = directory.change(record) + key.offset;
  if (key.valueClass == ValueClass::Integer) {
    const int last =
        count == 1 ? 0 : directory.words(key.index->orders().front().record(count - 1))[key.offset];
    *words = last == greatest ? last : last + 1;
  } else {
    constexpr int32_t tildes = 0x7E7E7E7E;
    std::fill_n(words, key.keyWords(), key.valueClass == ValueClass::Text ? tildes : greatest);
  }
}

}  // namespace

Status DSIKYA(int table, int record) {
  const TableLayout& layout = tableLayout(table);
  Directory& directory = *currentDirectory;
  const int count = directory.access(table).records;

  // All nodes first: when there is no room for one, nothing has happened.
  std::vector<Growth> growths;
  Status status = Status::Ok;
  for (const FieldLayout* key : layout.keys) {
    const int levels = levelsAfterAppend(directory.access(key->indexTable).indexLevels, count,
                                         key->entriesPerNode);
    Growth& growth = growths.emplace_back(Growth{*key, levels, {}});
    for (const SortedOrder& order : key->index->orders()) {
      auto& nodes = growth.nodes.emplace_back();
      for (int node = order.nodesToAppend(count, levels); node > 0 && status == Status::Ok; --node)
        status = newNode(directory, *key, nodes);
    }
  }
  if (status != Status::Ok) {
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
    presetKey(directory, key, record, count);
    auto nodes = growth.nodes.begin();
    for (SortedOrder& order : key.index->orders())
      order.append(record, directory.words(record) + key.offset, growth.levels, *nodes++);
  }
  return Status::Ok;
}

void DSIKYX(const FieldLayout& key, int record, const int32_t* newKey) {
  for (SortedOrder& order : key.index->orders()) order.reposition(record, newKey);
  ++key.index->changes;
}

void DSIKYD(int table, int record) {
  const TableLayout& layout = tableLayout(table);
  const int count = currentDirectory->access(table).records;
  for (const FieldLayout* key : layout.keys) {
    int32_t& levels = currentDirectory->access(key->indexTable).indexLevels;
    for (SortedOrder& order : key->index->orders()) order.remove(record, levels);
    if (count - 1 <= positionsBelow(levels, key->entriesPerNode)) --levels;
  }
}

}  // namespace korvelt
