#include "database/key_tree.h"

#include <algorithm>

#include "base/messages.h"
#include "database/tables.h"

namespace korvelt {

namespace {

// A node holds entries with ascending keys. In a leaf they lead to what the caller stored, above to
// nodes: entry i has the first key of its node, and the first entry counts as smaller than all
// keys. All nodes of a tree form a ring through the root, and so do the leaves in the order of the
// keys.
const Table nodes("D1BTRE");
const Field<int> levelOf("D1BLEV");  // 1: a leaf
const Field<int> countOf("D1BNUM"), keyLengthOf("D1BLKY"), keysAreRepeated("D1BTYP");
const Field<int[]> keysOf("D1BAKY"), addressesOf("D1BAAD");

struct Ring {
  Field<int> before, after;
};
const Ring allNodes{Field<int>("D1BAPR"), Field<int>("D1BASU")};
const Ring leaves{Field<int>("D1BIPR"), Field<int>("D1BISU")};

constexpr int mostEntries = 22, half = mostEntries / 2;
constexpr int smallestKey = -2147483646;

// Where a key stands among equal ones; any other number is a tie.
constexpr int anyOfThem = 0, behindAll = -1;

void insertAfter(const Ring& ring, int node, int place) {
  const int next = get(place, ring.after);
  put(node, ring.before, place, ring.after, next);
  put(place, ring.after, node);
  put(next, ring.before, node);
}

void takeOut(const Ring& ring, int node) {
  const int before = get(node, ring.before), after = get(node, ring.after);
  put(before, ring.after, after);
  put(after, ring.before, before);
}

Status createNode(int level, int keyLength, int repeated, int& node) {
  const int width = keyLength + repeated;
  if (DSRECV(nodes, {{keysOf, width * mostEntries}, {addressesOf, mostEntries}}, node) !=
      Status::Ok)
    return Status::Failed;
  put(node, levelOf, level, countOf, 0, keyLengthOf, keyLength, keysAreRepeated, repeated);
  for (const Ring* ring : {&allNodes, &leaves}) put(node, ring->before, node, ring->after, node);
  return Status::Ok;
}

// The entries of a node, to be read where they lie.
struct Node {
  explicit Node(int node)
      : keyLength(get(node, keyLengthOf)),
        repeated(get(node, keysAreRepeated)),
        count(get(node, countOf)),
        keys(DSFLDA(node, keysOf)),
        addresses(DSFLDA(node, addressesOf)) {
    if (keyLength < 1 || repeated < 0 || repeated > 1 || count < 0 || count > mostEntries ||
        std::ssize(keys) < width() * mostEntries || std::ssize(addresses) < mostEntries)
      MSGSYS("D1BPUT");
  }

  int width() const { return keyLength + repeated; }
  std::span<const int> key(int entry) const { return keys.subspan(entry * width(), width()); }

  // Whether a key comes before an entry (-1), is its key (0) or comes behind it (1).
  int compare(std::span<const int> key, int tie, int entry) const {
    const std::span<const int> other = this->key(entry);
    for (int i = 0; i < keyLength; ++i)
      if (key[i] != other[i]) return key[i] < other[i] ? -1 : 1;
    if (tie == behindAll) return 1;
    if (tie == anyOfThem || !repeated || tie == other[keyLength]) return 0;
    return tie < other[keyLength] ? -1 : 1;
  }

  // The last entry that isn't behind a key, or the first one.
  int find(std::span<const int> key, int tie) const {
    int low = 0, high = count;
    while (low < high - 1) {
      const int middle = (low + high) / 2;
      (compare(key, tie, middle) < 0 ? high : low) = middle;
    }
    return low;
  }

  int keyLength, repeated, count;
  std::span<const int> keys, addresses;
};

// The entries of a node, to be changed and stored again.
class Entries {
 public:
  explicit Entries(int node)
      : node_(node),
        width_(get(node, keyLengthOf) + get(node, keysAreRepeated)),
        keys_(get(node, keysOf)),
        addresses_(get(node, addressesOf)) {
    keys_.resize(width_ * get(node, countOf));
    addresses_.resize(get(node, countOf));
  }

  void insert(int entry, std::span<const int> key, int address) {
    keys_.insert(keys_.begin() + entry * width_, key.begin(), key.end());
    addresses_.insert(addresses_.begin() + entry, address);
  }
  void remove(int entry) {
    keys_.erase(keys_.begin() + entry * width_, keys_.begin() + (entry + 1) * width_);
    addresses_.erase(addresses_.begin() + entry);
  }
  void setKey(int entry, std::span<const int> key) {
    std::ranges::copy(key, keys_.begin() + entry * width_);
  }
  // Gives the entries from `first` on to an empty node.
  void moveTo(Entries& other, int first) {
    other.keys_.assign(keys_.begin() + first * width_, keys_.end());
    other.addresses_.assign(addresses_.begin() + first, addresses_.end());
    keys_.resize(first * width_);
    addresses_.resize(first);
  }
  std::vector<int> key(int entry) const {
    return {keys_.begin() + entry * width_, keys_.begin() + (entry + 1) * width_};
  }

  // Unused keys are 0 in the model, unused addresses noRecord.
  void store() {
    const int count = static_cast<int>(addresses_.size());
    keys_.resize(width_ * mostEntries);
    addresses_.resize(mostEntries, noRecord);
    put(node_, countOf, count, keysOf, keys_, addressesOf, addresses_);
  }

 private:
  int node_, width_;
  std::vector<int> keys_, addresses_;
};

// The way from the root to a leaf.
struct PathNode {
  int node;
  int entry;  // that the way goes on through; in the leaf the last one not behind the key, or -1
};
using Path = std::vector<PathNode>;

// Returns whether the leaf has the key.
bool find(int root, std::span<const int> key, int tie, Path& path) {
  path.clear();
  constexpr int mostLevels = 10;
  const int levels = get(root, levelOf);
  if (levels < 1 || levels > mostLevels) MSGSYS("D1BPUT");
  int record = root;
  for (int level = levels;; --level) {
    const Node node(record);
    if (node.count == 0) {
      path.push_back({record, -1});
      return false;
    }
    const int entry = node.find(key, tie == anyOfThem ? behindAll : tie);
    path.push_back({record, entry});
    if (level == 1) {
      const int order = node.compare(key, tie, entry);
      if (order < 0) --path.back().entry;
      return order == 0;
    }
    record = node.addresses[entry];
  }
}

// Divides the root among two new nodes.
Status splitRoot(int root) {
  const Node old(root);
  const int level = get(root, levelOf);
  int lower, upper;
  if (createNode(level, old.keyLength, old.repeated, lower) != Status::Ok) return Status::Failed;
  if (createNode(level, old.keyLength, old.repeated, upper) != Status::Ok) {
    DSRECD(lower);
    return Status::Failed;
  }
  insertAfter(allNodes, lower, get(root, allNodes.before));
  insertAfter(allNodes, upper, lower);
  if (level == 1) {
    insertAfter(leaves, lower, root);
    insertAfter(leaves, upper, lower);
  }
  Entries rootEntries(root), lowerEntries(lower), upperEntries(upper);
  rootEntries.moveTo(upperEntries, half);
  rootEntries.moveTo(lowerEntries, 0);
  rootEntries.insert(0, std::vector(old.width(), smallestKey), lower);
  rootEntries.insert(1, upperEntries.key(0), upper);
  for (Entries* entries : {&rootEntries, &lowerEntries, &upperEntries}) entries->store();
  put(root, levelOf, level + 1);
  return Status::Ok;
}

// Gives the upper half of a node to a new one.
Status split(int root, const Path& path, size_t depth) {
  if (depth == 0) return splitRoot(root);
  const int node = path[depth].node, level = get(node, levelOf);
  const Node old(node);
  int upper;
  if (createNode(level, old.keyLength, old.repeated, upper) != Status::Ok) return Status::Failed;
  insertAfter(allNodes, upper, get(root, allNodes.before));
  if (level == 1) insertAfter(leaves, upper, node);
  Entries lowerEntries(node), upperEntries(upper), parentEntries(path[depth - 1].node);
  lowerEntries.moveTo(upperEntries, half);
  parentEntries.insert(path[depth - 1].entry + 1, upperEntries.key(0), upper);
  for (Entries* entries : {&lowerEntries, &upperEntries, &parentEntries}) entries->store();
  return Status::Ok;
}

}  // namespace

void D1BDTB() {
  DSTAB("D1BTRE", "B-Tree for key sort");
  DSFLD("D1BLEV", kind::integer, "Level of the node in the tree");
  DSFLD("D1BNUM", kind::integer, "Number of records in this node");
  DSFLD("D1BLKY", kind::integer, "Length of the key");
  DSFLD("D1BTYP", kind::integer, "B-tree type");
  DSFLD("D1BAPR", kind::record, "All-nodes two way list. Pre pointer");
  DSFLD("D1BASU", kind::record, "All-nodes two way list. Suc pointer");
  DSFLD("D1BIPR", kind::record, "Info two way list. Pre pointer");
  DSFLD("D1BISU", kind::record, "Info two way list. Suc pointer");
  DSFLD("D1BAKY", kind::varyingIntegers, "Array of keys");
  DSFLD("D1BAAD", kind::varyingRecords, "Addresses of either other nodes, or objects");
}

Status D1BNEW(TreeKeys keys, int keyLength, int& root) {
  return createNode(1, keyLength, keys == TreeKeys::Repeated, root);
}

void D1BDLT(int root) {
  for (int node = get(root, allNodes.after); node != root;) {
    const int next = get(node, allNodes.after);
    DSRECD(node);
    node = next;
  }
  DSRECD(root);
}

Status D1BPUT(int root, std::span<const int> key, int address, bool* inserted) {
  if (inserted) *inserted = false;
  const bool repeated = get(root, keysAreRepeated) != 0;
  if (get(root, countOf) == 0) put(root, levelOf, 1);  // emptied by removals
  for (Path path;;) {
    if (find(root, key, repeated ? behindAll : anyOfThem, path)) return Status::Ok;
    // A full node makes room first, from the root on: then its parent has room for the new node.
    const auto full = std::ranges::find_if(
        path, [](const PathNode& step) { return get(step.node, countOf) == mostEntries; });
    if (full != path.end()) {
      if (split(root, path, full - path.begin()) != Status::Ok) return Status::Failed;
      continue;
    }
    const auto [leaf, entry] = path.back();
    const Node node(leaf);
    std::vector<int> stored(key.begin(), key.begin() + node.keyLength);
    if (repeated) {
      const bool hasEqual = entry >= 0 && node.compare(key, anyOfThem, entry) == 0;
      stored.push_back(hasEqual ? node.key(entry).back() + 1 : 1);
    }
    Entries entries(leaf);
    entries.insert(entry + 1, stored, address);
    entries.store();
    if (inserted) *inserted = true;
    return Status::Ok;
  }
}

bool D1BNXT(int root, TreeEntry& entry) {
  Path path;
  find(root, entry.key, std::max(entry.tie, 0), path);
  auto [leaf, last] = path.back();
  if (last + 1 == get(leaf, countOf)) {
    leaf = get(leaf, leaves.after);
    last = -1;
    if (leaf == root) return false;
  }
  const Node node(leaf);
  const std::span<const int> key = node.key(last + 1);
  entry.key.assign(key.begin(), key.begin() + node.keyLength);
  entry.tie = node.repeated ? key.back() : 0;
  entry.address = node.addresses[last + 1];
  return true;
}

bool D1BFND(int root, std::span<const int> key, int tie) {
  Path path;
  return find(root, key, tie, path);
}

bool D1BREM(int root, std::span<const int> key, int tie) {
  Path path;
  if (!find(root, key, std::max(tie, 0), path)) return false;
  // A node that loses its last entry goes, and so does the entry that leads to it.
  while (path.size() > 1 && get(path.back().node, countOf) == 1) {
    const int node = path.back().node;
    takeOut(allNodes, node);
    if (get(node, levelOf) == 1) takeOut(leaves, node);
    DSRECD(node);
    path.pop_back();
  }
  const auto [node, entry] = path.back();
  Entries entries(node);
  entries.remove(entry);
  entries.store();
  if (entry > 0 || path.size() == 1) return true;

  // The node has another first key, which the entries that lead to it have to show. On the way that
  // always goes through the first entry no key is ever looked at.
  const auto leading = std::find_if(path.rbegin() + 1, path.rend(),
                                    [](const PathNode& step) { return step.entry > 0; });
  if (leading == path.rend()) return true;
  for (auto step = path.rbegin() + 1; step <= leading; ++step) {
    Entries parent(step->node);
    parent.setKey(step->entry, entries.key(0));
    parent.store();
  }
  return true;
}

}  // namespace korvelt
