#include "base/value_buffers.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "base/messages.h"
#include "base/text.h"

namespace korvelt {
namespace {

// Keys that differ in letter case only have the same hash, so that one hash serves both ways to
// compare them.
struct KeyHash {
  std::size_t operator()(std::string_view key) const {
    std::size_t hash = 14695981039346656037u;  // FNV-1a
    for (char c : key) hash = (hash ^ static_cast<unsigned char>(lowerCase(c))) * 1099511628211u;
    return hash;
  }
};

struct KeyEqual {
  bool exact;
  bool operator()(std::string_view a, std::string_view b) const {
    return exact ? a == b : CsEqualNc(a, b);
  }
};

class Buffer {
 public:
  explicit Buffer(std::string_view givenName) : name(givenName) {}

  BufferEntry* find(std::string_view key) {
    const auto found = index_.find(key);
    return found == index_.end() ? nullptr : &*found->second;
  }

  void add(std::string_view key, BufferValue value) {
    entries_.push_back({std::string(key), std::move(value)});
    index_.emplace(entries_.back().key, std::prev(entries_.end()));
  }

  void remove(std::string_view key) {
    const auto found = index_.find(key);
    if (found == index_.end()) return;
    const auto entry = found->second;
    index_.erase(found);
    entries_.erase(entry);
    if (index_.size() != entries_.size()) buildIndex(index_.key_eq().exact);
  }

  void clear() {
    index_.clear();
    entries_.clear();
  }
  const std::list<BufferEntry>& entries() const { return entries_; }

  // Of keys that became equal, the first is found; the others appear when it is removed.
  void buildIndex(bool exact) {
    index_ = Index(0, KeyHash{}, KeyEqual{exact});
    for (auto entry = entries_.begin(); entry != entries_.end(); ++entry)
      index_.emplace(entry->key, entry);
  }

  const std::string name;

 private:
  using Index =
      std::unordered_map<std::string_view, std::list<BufferEntry>::iterator, KeyHash, KeyEqual>;
  std::list<BufferEntry> entries_;
  Index index_{0, KeyHash{}, KeyEqual{false}};
};

struct Store {
  std::deque<Buffer> buffers;  // never moves a buffer
  Buffer* selected = &buffers.emplace_back("DEFAULT");
};

Store& store() {
  static Store all;
  return all;
}

Buffer& selected() { return *store().selected; }

bool fail(std::string_view routine, int code, const std::string& explanation) {
  MSGPUT(explanation);
  MSGSTS("DATABUF", routine, code, StatusWord::Error);
  return false;
}

bool failNoKey(std::string_view routine, std::string_view key) {
  return fail(routine, noSuchKey, "Cannot find any data with key: " + std::string(key));
}

bool failType(std::string_view routine, const BufferEntry& entry, std::string_view expected) {
  std::string text = "Key: " + entry.key + " contains ";
  text.append(entry.typeName()).append(" data, not ").append(expected).append(" data");
  return fail(routine, otherType, text);
}

template <typename T>
std::string_view nameOf() {
  return bufferTypeNames[BufferValue(T{}).index()];
}

template <typename T>
std::string vectorOrSingle() {
  return std::string(nameOf<std::vector<T>>()) + " or " + std::string(nameOf<T>());
}

template <typename T, typename Given>
bool putSingle(std::string_view routine, std::string_view key, const Given& value) {
  BufferEntry* entry = selected().find(key);
  if (!entry) {
    selected().add(key, T(value));
    return true;
  }
  T* old = std::get_if<T>(&entry->value);
  if (!old) return failType(routine, *entry, nameOf<T>());
  *old = value;
  return true;
}

template <typename T>
bool putVector(std::string_view routine, std::string_view key, std::span<const T> values,
               bool append = false) {
  BufferEntry* entry = selected().find(key);
  if (!entry) {
    if (!values.empty()) selected().add(key, std::vector<T>(values.begin(), values.end()));
    return true;
  }
  auto* old = std::get_if<std::vector<T>>(&entry->value);
  if (!old) return failType(routine, *entry, nameOf<std::vector<T>>());
  // By way of a copy, because the values may be those of the entry itself.
  std::vector<T> all;
  if (append) all = *old;
  all.insert(all.end(), values.begin(), values.end());
  *old = std::move(all);
  return true;
}

template <typename T>
bool getSingle(std::string_view routine, std::string_view key, T& value) {
  const BufferEntry* entry = selected().find(key);
  if (!entry) return failNoKey(routine, key);
  const T* held = std::get_if<T>(&entry->value);
  if (!held) return failType(routine, *entry, nameOf<T>());
  value = *held;
  return true;
}

// All values of the entry; a single one counts as a vector of one. Has no data when the type is
// another.
template <typename T>
std::span<const T> valuesOf(const BufferEntry& entry) {
  if (const T* single = std::get_if<T>(&entry.value)) return {single, 1};
  if (const auto* vector = std::get_if<std::vector<T>>(&entry.value)) return *vector;
  return {};
}

template <typename T>
bool holds(const BufferEntry& entry) {
  return std::holds_alternative<T>(entry.value) ||
         std::holds_alternative<std::vector<T>>(entry.value);
}

template <typename T>
bool getVector(std::string_view routine, std::string_view key, std::vector<T>& values, int first,
               int most) {
  const BufferEntry* entry = selected().find(key);
  if (!entry) return failNoKey(routine, key);
  if (!holds<T>(*entry)) return failType(routine, *entry, vectorOrSingle<T>());
  std::span<const T> all = valuesOf<T>(*entry);
  all = all.subspan(std::min<std::size_t>(std::max(first, 0), all.size()));
  if (most > 0 && most < std::ssize(all)) all = all.first(most);
  values.assign(all.begin(), all.end());
  return true;
}

template <typename T>
bool getElement(std::string_view routine, std::string_view key, int element, T& value) {
  const BufferEntry* entry = selected().find(key);
  if (!entry) return failNoKey(routine, key);
  if (!holds<T>(*entry)) return failType(routine, *entry, vectorOrSingle<T>());
  if (element < 0 || element >= entry->count()) {
    return fail(routine, noSuchElement,
                "Illegal index: " + std::to_string(element) + " for " +
                    std::string(entry->typeName()) + " Key: " + entry->key);
  }
  value = valuesOf<T>(*entry)[element];
  return true;
}

}  // namespace

int BufferEntry::count() const {
  return std::visit(
      [](const auto& held) {
        using Held = std::decay_t<decltype(held)>;
        if constexpr (std::is_arithmetic_v<Held> || std::is_same_v<Held, std::string>)
          return 1;
        else
          return static_cast<int>(held.size());
      },
      value);
}

void BfSelBuf(std::string_view name) {
  auto& buffers = store().buffers;
  const auto found = std::find_if(buffers.begin(), buffers.end(), [&](const Buffer& buffer) {
    return CsEqualNc(buffer.name, name);
  });
  store().selected = found != buffers.end() ? &*found : &buffers.emplace_back(name);
}

SelectedBuffer::SelectedBuffer(std::string_view name) : before_(store().selected) {
  BfSelBuf(name);
}
SelectedBuffer::~SelectedBuffer() { store().selected = static_cast<Buffer*>(before_); }

void BfClrBuf() { selected().clear(); }
void BfSetCase(bool exact) { selected().buildIndex(exact); }
const std::list<BufferEntry>& BfEntries() { return selected().entries(); }
const BufferEntry* BfFindKey(std::string_view key) { return selected().find(key); }

bool BfPutInt(std::string_view key, int value) { return putSingle<int>("BfPutInt", key, value); }
bool BfPutRea(std::string_view key, float value) {
  return putSingle<float>("BfPutRea", key, value);
}
bool BfPutDbl(std::string_view key, double value) {
  return putSingle<double>("BfPutDbl", key, value);
}
bool BfPutTxt(std::string_view key, std::string_view text) {
  return putSingle<std::string>("BfPutTxt", key, text);
}

bool BfPutIvc(std::string_view key, std::span<const int> values) {
  return putVector("BfPutIvc", key, values);
}
bool BfPutRvc(std::string_view key, std::span<const float> values) {
  return putVector("BfPutRvc", key, values);
}
bool BfPutDvc(std::string_view key, std::span<const double> values) {
  return putVector("BfPutDvc", key, values);
}
bool BfPutTvc(std::string_view key, std::span<const std::string> texts) {
  return putVector("BfPutTvc", key, texts);
}
bool BfAppIvc(std::string_view key, std::span<const int> values) {
  return putVector("BfAppIvc", key, values, true);
}

bool BfGetInt(std::string_view key, int& value) { return getSingle("BfGetInt", key, value); }
bool BfGetRea(std::string_view key, float& value) { return getSingle("BfGetRea", key, value); }
bool BfGetDbl(std::string_view key, double& value) { return getSingle("BfGetDbl", key, value); }
bool BfGetTxt(std::string_view key, std::string& text) { return getSingle("BfGetTxt", key, text); }

bool BfGetIvc(std::string_view key, std::vector<int>& values, int first, int most) {
  return getVector("BfGetIvc", key, values, first, most);
}
bool BfGetRvc(std::string_view key, std::vector<float>& values, int first, int most) {
  return getVector("BfGetRvc", key, values, first, most);
}
bool BfGetDvc(std::string_view key, std::vector<double>& values, int first, int most) {
  return getVector("BfGetDvc", key, values, first, most);
}
bool BfGetTvc(std::string_view key, std::vector<std::string>& texts, int first, int most) {
  return getVector("BfGetTvc", key, texts, first, most);
}

bool BfGetIv1(std::string_view key, int element, int& value) {
  return getElement("BfGetIv1", key, element, value);
}
bool BfGetTv1(std::string_view key, int element, std::string& text) {
  return getElement("BfGetTv1", key, element, text);
}

void BfDelVal(std::string_view key) { selected().remove(key); }

int BfGetNvl(std::string_view key) {
  const BufferEntry* entry = BfFindKey(key);
  return entry ? entry->count() : 0;
}

int BfGetTln(std::string_view key) {
  const BufferEntry* entry = BfFindKey(key);
  std::size_t longest = 0;
  if (entry)
    for (const std::string& text : valuesOf<std::string>(*entry))
      longest = std::max(longest, text.size());
  return static_cast<int>(longest);
}

std::string_view BfGetType(std::string_view key) {
  const BufferEntry* entry = BfFindKey(key);
  return entry ? entry->typeName() : std::string_view();
}

}  // namespace korvelt
