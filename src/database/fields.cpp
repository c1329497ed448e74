#include "database/fields.h"

#include <cmath>
#include <cstring>

#include "base/messages.h"
#include "base/packed_text.h"
#include "base/text.h"
#include "database/errors.h"
#include "database/id_dictionary.h"
#include "database/key_index.h"
#include "database/records.h"
#include "database/searches.h"

namespace korvelt {

namespace {

template <class T>
constexpr ValueClass classOf = ValueClass::Inaccessible;
template <>
constexpr ValueClass classOf<int> = ValueClass::Integer;
template <>
constexpr ValueClass classOf<int[]> = ValueClass::Integers;
template <>
constexpr ValueClass classOf<float> = ValueClass::Real;
template <>
constexpr ValueClass classOf<float[]> = ValueClass::Reals;
template <>
constexpr ValueClass classOf<double> = ValueClass::DoubleReal;
template <>
constexpr ValueClass classOf<double[]> = ValueClass::DoubleReals;
template <>
constexpr ValueClass classOf<std::string> = ValueClass::Text;
template <>
constexpr ValueClass classOf<std::string[]> = ValueClass::Texts;

const int* checkedRecord(int record) {
  if (!currentDirectory) DSERRO(-71, "DSICAD");
  Directory& directory = *currentDirectory;
  if (!directory.isLive(record)) {
    const bool deleted = directory.reaches(record) && *directory.words(record) == -record;
    DSERRO(deleted ? -74 : -75, "DSICAD", {0, record});
  }
  const int* words = directory.words(record);
  countUp(directory.access(headOf(words).table).accesses);
  return words;
}

template <class T>
const FieldLayout& checkedField(const int* record, const Field<T>& field) {
  const FieldLayout& layout = field.layout();
  if (layout.valueClass != classOf<T>)
    DSERRO(-103, field.name(), {static_cast<int>(classOf<T>), layout.number});
  const int table = headOf(record).table;
  if (layout.table != table) DSERRO(-84, field.name(), {layout.number, table});
  return layout;
}

// Whether the record has room for the field: it has none when it is older than the field.
bool hasRoom(const int* record, const FieldLayout& field) {
  return field.end < headOf(record).length;
}

// What each value of a field reads as in such an older record.
template <class T>
T missingValue(const FieldLayout& field) {
  if constexpr (std::is_same_v<T, int>)
    return field.record ? noRecord : 0;
  else
    return {};
}

bool refused(const int* record, const FieldLayout& field) {
  if (hasRoom(record, field)) return false;
  MSGPUT("This record was made before its table got the field");
  MSGTXT(1, field.name.text());
  MSGPUT("The new value cannot be stored.");
  MSGUSE(Level::StrongWarning);
  return true;
}

// The values of an array, or the characters of a text, in one record.
struct Extent {
  int first;   // word
  int room;    // values
  int stored;  // values; -1 in an array of varying length that was never stored

  int held() const { return stored < 0 ? room : stored; }
};

template <class T>
Extent varyingExtent(const int* record, const FieldLayout& field) {
  T descriptor[3];
  std::memcpy(descriptor, record + field.offset, sizeof descriptor);
  const auto whole = [](T value) {
    if constexpr (std::is_integral_v<T>) return value;
    return static_cast<int>(std::lround(value));
  };
  constexpr int words = sizeof(T) / sizeof(int);
  return {field.offset + whole(descriptor[2]) * words, whole(descriptor[0]), whole(descriptor[1])};
}

Extent extentOf(const int* record, const FieldLayout& field) {
  if (field.storage == KindTraits::varying) {
    if (field.valueClass == ValueClass::Reals) return varyingExtent<float>(record, field);
    if (field.valueClass == ValueClass::DoubleReals) return varyingExtent<double>(record, field);
    return varyingExtent<int>(record, field);
  }
  const int values = field.valueClass == ValueClass::Text ? field.length : field.count;
  return {field.offset, values, values};
}

template <class T>
void setStored(int* record, const FieldLayout& field, int count) {
  if (field.storage != KindTraits::varying) return;
  const T value = static_cast<T>(count);
  std::memcpy(record + field.offset + sizeof(T) / sizeof(int), &value, sizeof value);
}

std::string unpacked(const int* words, int length) {
  std::string text = UTUNPK({words, static_cast<size_t>((length + 3) / 4)});
  text.resize(trimEnd(std::string_view(text).substr(0, static_cast<size_t>(length))).size());
  return text;
}

void checkLength(int error, const FieldLayout& field, int length, int least, int most) {
  if (length < least || length > most)
    DSERRO(error, field.name.text(), {length, least, most, field.table, field.number});
}

// Writes the words of a key, and moves the record to its new place in the index before.
void storeKey(int* record, const FieldLayout& field, const int* key) {
  int* old = record + field.offset;
  const size_t bytes = sizeof(int) * field.keyWords();
  if (std::memcmp(old, key, bytes) == 0) return;
  DSIKYX(field, *record, key);
  std::memcpy(old, key, bytes);
}

void storeText(int* record, const FieldLayout& field, std::string_view text) {
  if (field.index) {
    int key[longestTextKey / 4];
    packText(key, text, field.length);
    storeKey(record, field, key);
  } else if (field.storage == KindTraits::varying) {
    const Extent extent = extentOf(record, field);
    const int length = static_cast<int>(text.size());
    checkLength(-106, field, length, 0, extent.room);
    setStored<int>(record, field, length);
    packText(record + extent.first, text, length);
  } else {
    packText(record + field.offset, text, field.length);
  }
}

template <class T>
void storeArray(int* record, const FieldLayout& field, std::span<const T> values) {
  const Extent extent = extentOf(record, field);
  const int count = static_cast<int>(values.size());
  if (field.index && count < extent.room)
    DSERRO(-97, field.name.text(), {count, extent.room, field.table, field.number});
  checkLength(-104, field, count, field.storage == KindTraits::varying ? 0 : 1, extent.room);
  int* first = record + extent.first;
  if constexpr (std::is_same_v<T, std::string>) {
    setStored<int>(record, field, count);
    for (int i = 0; i < count; ++i) packText(first + i * field.valueWords, values[i], field.length);
  } else {
    setStored<T>(record, field, count);
    if constexpr (std::is_same_v<T, int>) {
      if (field.index) return storeKey(record, field, values.data());
    }
    if (count > 0) std::memcpy(first, values.data(), sizeof(T) * count);
  }
}

}  // namespace

namespace access {

const int* reading(int record) { return checkedRecord(record); }

int* writing(int record) {
  (void)checkedRecord(record);
  return currentDirectory->change(record);
}

template <class T>
void load(const int* block, const Field<T>& field, typename Value<T>::Out& value) {
  const FieldLayout& layout = checkedField(block, field);
  if constexpr (std::is_array_v<T>) {
    value.resize(extentOf(block, layout).held());
    load(block, field, std::span(value));
  } else if (!hasRoom(block, layout)) {
    value = missingValue<T>(layout);
  } else if constexpr (std::is_same_v<T, std::string>) {
    const Extent extent = extentOf(block, layout);
    value = unpacked(block + extent.first, extent.held());
  } else {
    std::memcpy(&value, block + layout.offset, sizeof value);
  }
}

template <class T>
void load(const int* block, const Field<T[]>& field, std::span<std::type_identity_t<T>> values) {
  const FieldLayout& layout = checkedField(block, field);
  if (!hasRoom(block, layout)) {
    std::ranges::fill(values, missingValue<T>(layout));
    return;
  }
  const Extent extent = extentOf(block, layout);
  const int count = std::min(extent.held(), static_cast<int>(values.size()));
  const int* first = block + extent.first;
  if constexpr (std::is_same_v<T, std::string>)
    for (int i = 0; i < count; ++i)
      values[i] = unpacked(first + i * layout.valueWords, layout.length);
  else if (count > 0)
    std::memcpy(values.data(), first, sizeof(T) * count);
}

template <class T>
void store(int* block, const Field<T>& field, typename Value<T>::In value) {
  const FieldLayout& layout = checkedField(block, field);
  if (refused(block, layout)) return;
  if constexpr (std::is_same_v<T, std::string>) {
    storeText(block, layout, value);
  } else if constexpr (std::is_array_v<T>) {
    storeArray(block, layout, value);
  } else {
    if constexpr (std::is_same_v<T, int>) {
      if (layout.index) return storeKey(block, layout, &value);
    }
    std::memcpy(block + layout.offset, &value, sizeof value);
  }
}

template void load(const int*, const Field<int>&, int&);
template void load(const int*, const Field<float>&, float&);
template void load(const int*, const Field<double>&, double&);
template void load(const int*, const Field<std::string>&, std::string&);
template void load(const int*, const Field<int[]>&, std::vector<int>&);
template void load(const int*, const Field<float[]>&, std::vector<float>&);
template void load(const int*, const Field<double[]>&, std::vector<double>&);
template void load(const int*, const Field<std::string[]>&, std::vector<std::string>&);
template void load(const int*, const Field<int[]>&, std::span<int>);
template void load(const int*, const Field<float[]>&, std::span<float>);
template void load(const int*, const Field<double[]>&, std::span<double>);
template void load(const int*, const Field<std::string[]>&, std::span<std::string>);

template void store(int*, const Field<int>&, int);
template void store(int*, const Field<float>&, float);
template void store(int*, const Field<double>&, double);
template void store(int*, const Field<std::string>&, std::string_view);
template void store(int*, const Field<int[]>&, std::span<const int>);
template void store(int*, const Field<float[]>&, std::span<const float>);
template void store(int*, const Field<double[]>&, std::span<const double>);
template void store(int*, const Field<std::string[]>&, std::span<const std::string>);

}  // namespace access

template <class T>
std::span<const T> DSFLDA(int record, const Field<T[]>& field) {
  const int* words = checkedRecord(record);
  const FieldLayout& layout = checkedField(words, field);
  if (!hasRoom(words, layout)) return {};
  const Extent extent = extentOf(words, layout);
  return {reinterpret_cast<const T*>(words + extent.first), static_cast<size_t>(extent.room)};
}
template std::span<const int> DSFLDA(int, const Field<int[]>&);
template std::span<const float> DSFLDA(int, const Field<float[]>&);
template std::span<const double> DSFLDA(int, const Field<double[]>&);

FieldLength DSFLDL(int record, const FieldHandle& field) {
  const FieldLayout& layout = field.layout();
  const int* words = checkedRecord(record);
  constexpr int none = FieldKind::none;
  FieldLength length{none, none, none, none};
  if (layout.valueClass == ValueClass::Inaccessible)
    DSERRO(-110, "DSFLDL", {layout.kind, layout.number});
  const Extent extent = extentOf(words, layout);
  if (layout.valueClass == ValueClass::Text) {
    length.textRoom = extent.room;
    length.textLength = extent.stored;
  } else if (layout.storage != KindTraits::single) {
    length.arrayRoom = extent.room;
    length.arrayLength = extent.stored;
    length.textRoom = length.textLength = layout.length;
  }
  return length;
}

bool DSFLDN(std::string_view name, int& table, int& field, int& kind) {
  const int entry = dictionary.name.exists() ? DSKEYC(dictionary.name, name) : noRecord;
  if (entry == noRecord) return false;
  std::array<int, 3> found;
  get(entry, dictionary.numbers, found);
  table = found[0], field = found[1], kind = found[2];
  return true;
}

}  // namespace korvelt
