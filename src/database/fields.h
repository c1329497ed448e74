#pragma once

#include <concepts>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "database/handles.h"

namespace korvelt {

// The values of a record:
//
//   const std::string name = get(point, pointName);                  // one value
//   get(point, pointName, name, designLife, years, sections, list);  // several at once
//   put(point, pointName, "Joint 12", designLife, 25.0f);
//
// An array is read into a vector, which gets its length, or into a std::array or std::span, of
// which at most the field's values are set. It is stored from any of them; a shorter array leaves
// the rest of the old values, a longer one than the field has room for ends the program.
// Texts come without trailing blanks, and are cut to the field's width when they are stored;
// characters beyond ASCII are stored as "?". A text of varying length must fit.
//
// A record that does not exist, or is not one of the field's table, ends the program.

namespace access {

template <class T>
struct Value {  // what get returns and put takes
  using Out = T;
  using In = T;
};
template <>
struct Value<std::string> {
  using Out = std::string;
  using In = std::string_view;
};
template <class T>
struct Value<T[]> {
  using Out = std::vector<T>;
  using In = std::span<const T>;
};

// The first word of a record.
const int* reading(int record);
int* writing(int record);

// One value of the record that begins at `block`; T is one of the types that Field knows.
template <class T>
void load(const int* block, const Field<T>& field, typename Value<T>::Out& value);
template <class T>
void load(const int* block, const Field<T[]>& field, std::span<std::type_identity_t<T>> values);
template <class T>
void store(int* block, const Field<T>& field, typename Value<T>::In value);

template <class T, class V, class... More>
void loadAll(const int* block, const Field<T>& field, V&& value, More&&... more) {
  load(block, field, value);
  if constexpr (sizeof...(more) > 0) loadAll(block, more...);
}

template <class T, class V, class... More>
void storeAll(int* block, const Field<T>& field, const V& value, const More&... more) {
  static_assert(!(std::same_as<T, int> && std::floating_point<V>), "this field holds integers");
  store<T>(block, field, value);
  if constexpr (sizeof...(more) > 0) storeAll(block, more...);
}

}  // namespace access

template <class T>
typename access::Value<T>::Out get(int record, const Field<T>& field) {
  typename access::Value<T>::Out value{};
  access::load(access::reading(record), field, value);
  return value;
}

template <class T, class V, class... More>
void get(int record, const Field<T>& field, V&& value, More&&... more) {
  access::loadAll(access::reading(record), field, value, more...);
}

template <class T, class V, class... More>
void put(int record, const Field<T>& field, const V& value, const More&... more) {
  access::storeAll(access::writing(record), field, value, more...);
}

// The values of an array as they lie in the model, all that it has room for. Good for reading until
// the record is deleted or the model closed.
template <class T>
std::span<const T> DSFLDA(int record, const Field<T[]>& field);

// How much a field of this record holds and has room for; FieldKind::none where it does not apply.
struct FieldLength {
  int arrayRoom;
  int arrayLength;  // -1 while an array of varying length has not been stored
  int textRoom;
  int textLength;
};
FieldLength DSFLDL(int record, const FieldHandle& field);

// What the model's own dictionary of names says of a table ("FAP": field -1, kind 0) or a field
// ("FAP.NAM": kind -1, or its DynamicKind). False when the name is not in it.
[[nodiscard]] bool DSFLDN(std::string_view name, int& table, int& field, int& kind);

}  // namespace korvelt
