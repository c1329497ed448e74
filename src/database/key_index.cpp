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

// Takes one value out and puts another in; those between the two places close up.
template <class T>
T exchange(T* values, int out, int in, T value) {
  const T taken = values[out];
  if (out < in)
    std::memmove(values + out, values + out + 1, sizeof(T) * (in - out));
  else
    std::memmove(values + in + 1, values + in, sizeof(T) * (out - in));
  values[in] = value;
  return taken;
}

// How many of these sorted values are smaller than a limit.
int smallerThan(int64_t limit, const int64_t* values, int count) {
  return static_cast<int>(std::lower_bound(values, values + count, limit) - values);
}

}  // namespace

int compareKeys(const int32_t* key, const int32_t* other, int words, bool reverse) {
  const int step = reverse ? -1 : 1;
  for (int word = reverse ? words - 1 : 0; words > 0; --words, word += step)
    if (key[word] != other[word]) return key[word] < other[word] ? -1 : 1;
  return 0;
}

int64_t LeadingWords::exchange(int out, int in, int64_t value) {
  const int last = static_cast<int>(words_.size()) - 1;
  const int from = index(out), to = index(in);
  const int64_t taken = words_[from];
  if (out == 0 && in == last) {
    start_ = start_ == last ? 0 : start_ + 1;
  } else if (out == last && in == 0) {
    start_ = start_ == 0 ? last : start_ - 1;
  } else if ((from <= to) == (out <= in)) {  // not across the end of the vector
    return korvelt::exchange(words_.data(), from, to, value);
  } else {
    const int step = out < in ? 1 : -1;
    for (int place = out; place != in; place += step) (*this)[place] = (*this)[place + step];
  }
  (*this)[in] = value;
  return taken;
}

int LeadingWords::smallerThan(int64_t limit, int count) const {
  const int untilEnd = static_cast<int>(words_.size()) - start_;
  if (count > untilEnd && words_.back() < limit)
    return untilEnd + korvelt::smallerThan(limit, words_.data(), count - untilEnd);
  return korvelt::smallerThan(limit, words_.data() + start_, std::min(count, untilEnd));
}

SortedOrder::SortedOrder(Directory& directory, const FieldLayout& key, bool reverse)
    : directory_(directory),
      key_(key),
      reverse_(reverse),
      perNode_(key.entriesPerNode),
      first_(reverse ? key.keyWords() - 1 : 0),
      second_(key.keyWords() == 1 ? first_
              : reverse           ? first_ - 1
                                  : 1) {
  if (root() != noRecord) collectLeaves(root(), directory.access(key.indexTable).indexLevels);
}

void SortedOrder::collectLeaves(int32_t node, int level) {
  if (level <= 1) {
    Leaf& leaf = leaves_.emplace_back(Leaf{entries(node), node, LeadingWords(perNode_)});
    for (int place = 0; place < perNode_ && leaf.entries[place] != noRecord; ++place)
      leaf.keys[place] = leading(keyOf(leaf.entries[place]));
    firstKeys_.push_back(leaf.keys[0]);
    return;
  }
  for (int entry = 0; entry < perNode_ && entries(node)[entry] != noRecord; ++entry)
    collectLeaves(entries(node)[entry], level - 1);
}

int32_t& SortedOrder::root() const {
  RecordAccess& access = directory_.access(key_.indexTable);
  return reverse_ ? access.reverseIndexRoot : access.indexRoot;
}

int64_t SortedOrder::leading(const int32_t* key) const {
  constexpr uint32_t signBit = 0x80000000;  // turned over, negative words come before the others
  return static_cast<int64_t>(key[first_]) << 32 | (static_cast<uint32_t>(key[second_]) ^ signBit);
}

// The position of the first of `count` records whose key begins with these words or greater ones;
// count + 1 when there is none.
int SortedOrder::firstWithLeading(int64_t least, int count) const {
  const int leaves = (count + perNode_ - 1) / perNode_;
  const int leaf = smallerThan(least, firstKeys_.data(), leaves) - 1;
  if (leaf < 0) return 1;
  const int before = leaf * perNode_;
  return before + 1 + leaves_[leaf].keys.smallerThan(least, std::min(perNode_, count - before));
}

// The position of the first of `count` records that does not stand before a key; count + 1 when
// there is none. Only keys that begin alike have to be compared whole.
template <bool equalIsBefore>
int SortedOrder::firstNotBefore(const int32_t* key, int count) const {
  const auto isBefore = [&](int position) {
    const int order = compare(keyOf(record(position)), key);
    return equalIsBefore ? order <= 0 : order < 0;
  };
  const int64_t sought = leading(key);
  int low = firstWithLeading(sought, count);
  if (low > count || leadingAt(low) != sought || !isBefore(low)) return low;
  int high = sought == INT64_MAX ? count + 1 : firstWithLeading(sought + 1, count);
  for (++low; low < high;) {
    const int middle = low + (high - low) / 2;
    if (isBefore(middle))
      low = middle + 1;
    else
      high = middle;
  }
  return low;
}

int SortedOrder::find(const int32_t* key, int count, int& position) const {
  position = firstNotBefore<false>(key, count);
  if (position > count) return noRecord;
  const int found = record(position);
  return compare(key, keyOf(found)) == 0 ? found : noRecord;
}

// The position of a record under the key that it has now. Among equal keys it is looked for from
// both ends: mostly the oldest or the newest is wanted.
int SortedOrder::positionOf(int wanted, int count) const {
  if (record(count) == wanted) return count;  // as every new record
  int low = firstNotBefore<false>(keyOf(wanted), count);
  int high = firstNotBefore<true>(keyOf(wanted), count) - 1;
  for (; low <= high; ++low, --high) {
    if (record(low) == wanted) return low;
    if (record(high) == wanted) return high;
  }
  DSERRO(-2, "DSIFND");
  return 0;
}

void SortedOrder::reposition(int record, const int32_t* newKey, int count) {
  const int from = positionOf(record, count);
  const int before = firstNotBefore<true>(newKey, from == count ? count - 1 : count);
  move(from, from < before ? before - 1 : before, leading(newKey));
}

// Moves an entry; those between the two positions close up. Leaf by leaf from the goal back to the
// start, each takes one entry in and gives one to the next.
void SortedOrder::move(int from, int to, int64_t key) {
  --from, --to;
  const bool up = from <= to;
  const int start = from / perNode_, goal = to / perNode_;
  int32_t moved = record(from + 1);
  for (int number = goal;; number += up ? -1 : 1) {
    Leaf& leaf = leaves_[number];
    const int in = number == goal ? to % perNode_ : up ? perNode_ - 1 : 0;
    const int out = number == start ? from % perNode_ : up ? 0 : perNode_ - 1;
    moved = exchange(changeEntries(leaf), out, in, moved);
    key = leaf.keys.exchange(out, in, key);
    firstKeys_[number] = leaf.keys[0];
    if (number == start) return;
  }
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

void SortedOrder::append(int record, const int32_t* key, int count, int levels,
                         std::span<const int32_t> nodes) {
  if (!nodes.empty()) {
    const int32_t leaf = addLeaf(count, levels, nodes);
    leaves_.push_back({entries(leaf), leaf, LeadingWords(perNode_)});
    firstKeys_.push_back(leading(key));
  }
  Leaf& leaf = leaves_.back();
  changeEntries(leaf)[(count - 1) % perNode_] = record;
  leaf.keys[(count - 1) % perNode_] = leading(key);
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

void SortedOrder::remove(int record, int count, int levels) {
  move(positionOf(record, count), count, leading(keyOf(record)));
  if (count % perNode_ != 1) {
    changeEntries(leaves_.back())[(count - 1) % perNode_] = noRecord;
    return;
  }
  leaves_.pop_back();
  firstKeys_.pop_back();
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

namespace {

struct Growth {  // of the index of one key
  const FieldLayout& key;
  int levels;
  std::vector<std::vector<int32_t>> nodes;  // for each order
};

int newNode(Directory& directory, const FieldLayout& key, std::vector<int32_t>& nodes) {
  int32_t node;
  const int length = key.entriesPerNode + blockHeadWords + blockTailWords;
  if (const int status = DSIDAL(length, node)) return status;
  linkRecord(key.indexTable, node);
  std::fill_n(directory.change(node) + blockHeadWords, key.entriesPerNode, noRecord);
  nodes.push_back(node);
  return 0;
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
    for (const SortedOrder& order : key->index->orders()) {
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
    presetKey(directory, key, record, count);
    auto nodes = growth.nodes.begin();
    for (SortedOrder& order : key.index->orders())
      order.append(record, directory.words(record) + key.offset, count, growth.levels, *nodes++);
  }
  return 0;
}

void DSIKYX(const FieldLayout& key, int record, const int32_t* newKey) {
  const int count = currentDirectory->access(key.table).records;
  for (SortedOrder& order : key.index->orders()) order.reposition(record, newKey, count);
}

void DSIKYD(int table, int record) {
  const TableLayout& layout = tableLayout(table);
  const int count = currentDirectory->access(table).records;
  for (const FieldLayout* key : layout.keys) {
    int32_t& levels = currentDirectory->access(key->indexTable).indexLevels;
    for (SortedOrder& order : key->index->orders()) order.remove(record, count, levels);
    if (count - 1 <= positionsBelow(levels, key->entriesPerNode)) --levels;
  }
}

}  // namespace korvelt
