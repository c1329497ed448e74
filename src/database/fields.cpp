#include "database/fields.h"

#include <cmath>
#include <cstring>

#include "base/messages.h"
#include "base/record_files.h"
#include "base/text.h"
#include "database/errors.h"
#include "database/key_index.h"
#include "database/packed_text.h"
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

constexpr int tableWord = 3, lengthWord = 4;  // of a record's head

int* checkedRecord(int record) {
  if (!currentDirectory) DSERRO(-71, "DSICAD");
  Directory& directory = *currentDirectory;
  if (!directory.isLive(record)) {
    const bool deleted = directory.reaches(record) && *directory.words(record) == -record;
    DSERRO(deleted ? -74 : -75, "DSICAD", {0, record});
  }
  int* words = directory.words(record);
  countUp(directory.access(words[tableWord]).accesses);
  return words;
}

template <class T>
const FieldLayout& checkedField(const int* record, const Field<T>& field) {
  const FieldLayout& layout = field.layout();
  if (layout.valueClass != classOf<T>)
    DSERRO(-103, field.name(), {static_cast<int>(classOf<T>), layout.number});
  if (layout.table != record[tableWord])
    DSERRO(-84, field.name(), {layout.number, record[tableWord]});
  return layout;
}

// Whether the record has room for the field: it has none when it is older than the field.
bool hasRoom(const int* record, const FieldLayout& field) { return field.end < record[lengthWord]; }

bool refused(const int* record, const FieldLayout& field) {
  if (hasRoom(record, field)) return false;
  MSGPUT("This record was made before its table got the field");
  MSGTXT(1, field.name.text());
  MSGPUT("The new value cannot be stored.");
  MSGUSE(3);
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

}  // namespace

namespace access {

const int* reading(int record) { return checkedRecord(record); }

int* writing(int record) {
  int* words = checkedRecord(record);
  currentDirectory->markChanged(record);
  return words;
}

template <class T>
void load(const int* block, const Field<T>& field, typename Value<T>::Out& value) {
  const FieldLayout& layout = checkedField(block, field);
  if constexpr (std::is_array_v<T>) {
    value.resize(extentOf(block, layout).held());
    load(block, field, std::span(value));
  } else if (!hasRoom(block, layout)) {
    value = {};
    if constexpr (std::is_same_v<T, int>) value = layout.record ? noRecord : 0;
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
    for (T& value : values) {
      value = {};
      if constexpr (std::is_same_v<T, int>) value = layout.record ? noRecord : 0;
    }
    return;
  }
  const Extent extent = extentOf(block, layout);
  const int count = std::min(extent.held(), static_cast<int>(values.size()));
  const int* first = block + extent.first;
  if constexpr (std::is_same_v<T, std::string>) {
    for (int i = 0; i < count; ++i)
      values[i] = unpacked(first + i * layout.valueWords, layout.length);
  } else if (count > 0) {
    std::memcpy(values.data(), first, sizeof(T) * count);
  }
}

template <class T>
void store(int* block, const Field<T>& field, typename Value<T>::In value) {
  const FieldLayout& layout = checkedField(block, field);
  if (refused(block, layout)) return;
  const bool key = layout.index != nullptr;
  const Extent extent = extentOf(block, layout);
  int* first = block + extent.first;
  if constexpr (std::is_same_v<T, std::string>) {
    if (key) {
      int words[longestTextKey / 4];
      packText({words, static_cast<size_t>(layout.valueWords)}, value, layout.length);
      storeKey(block, layout, words);
    } else if (layout.storage == KindTraits::varying) {
      const int length = static_cast<int>(value.size());
      checkLength(-106, layout, length, 0, extent.room);
      setStored<int>(block, layout, length);
      packText({first, static_cast<size_t>((length + 3) / 4)}, value, length);
    } else {
      packText({first, static_cast<size_t>(layout.valueWords)}, value, layout.length);
    }
  } else if constexpr (std::is_array_v<T>) {
    using Element = std::remove_extent_t<T>;
    const int count = static_cast<int>(value.size());
    if (key && count < extent.room)
      DSERRO(-97, layout.name.text(), {count, extent.room, layout.table, layout.number});
    checkLength(-104, layout, count, layout.storage == KindTraits::varying ? 0 : 1, extent.room);
    if constexpr (std::is_same_v<Element, std::string>) {
      setStored<int>(block, layout, count);
      for (int i = 0; i < count; ++i)
        packText({first + i * layout.valueWords, static_cast<size_t>(layout.valueWords)}, value[i],
                 layout.length);
    } else {
      setStored<Element>(block, layout, count);
      if constexpr (std::is_same_v<Element, int>) {
        if (key) return storeKey(block, layout, value.data());
      }
      if (count > 0) std::memcpy(first, value.data(), sizeof(Element) * count);
    }
  } else {
    if constexpr (std::is_same_v<T, int>) {
      if (key) return storeKey(block, layout, &value);
    }
    std::memcpy(first, &value, sizeof value);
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

int DSFLDN(std::string_view name, int& table, int& field, int& kind) {
  static const Field<std::string> names("ID.KEY");
  static const Field<int[]> numbers("ID.TBL");
  const int entry = names.exists() ? DSKEYC(names, name) : noRecord;
  if (entry == noRecord) return -1;
  std::array<int, 3> found;
  get(entry, numbers, found);
  table = found[0], field = found[1], kind = found[2];
  return 0;
}

}  // namespace korvelt
