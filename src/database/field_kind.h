#pragma once

#include <string>

namespace korvelt {

// What a field of a table holds: one of the kinds below. The number is the one that stands in the
// model file, the code is its short name there.
struct FieldKind {
  static constexpr int none = -2;  // does not apply to this kind

  int number = 0;
  int count = none;           // elements of an array
  int length = none;          // characters of a text
  int entriesPerNode = none;  // of a key's index: 100 for small tables, 500 for large ones
};

// A kind whose values have the type T in the program.
template <class T>
struct KindOf : FieldKind {};

inline constexpr int longestTextKey = 80;  // characters

namespace kind {

// Single values. A record field holds the address of another record, noRecord when it has none.
inline constexpr KindOf<int> integer{{101}};        // JIVAR
inline constexpr KindOf<int> record{{108}};         // JAVAR
inline constexpr KindOf<float> real{{115}};         // JRVAR, 4 bytes
inline constexpr KindOf<double> doubleReal{{119}};  // JDVAR, 8 bytes
constexpr KindOf<std::string> text(int length) {    // JCVAF
  return {{123, FieldKind::none, length}};
}

// Arrays of the same length in every record.
constexpr KindOf<int[]> integers(int count) { return {{102, count}}; }        // JIARF
constexpr KindOf<int[]> records(int count) { return {{109, count}}; }         // JAARF
constexpr KindOf<float[]> reals(int count) { return {{116, count}}; }         // JRARF
constexpr KindOf<double[]> doubleReals(int count) { return {{120, count}}; }  // JDARF
constexpr KindOf<std::string[]> texts(int count, int length) {                // JCAFF
  return {{125, count, length}};
}

// Arrays and texts that get their room when their record is created (DSRECV).
inline constexpr KindOf<int[]> varyingIntegers{{103}};        // JIARV
inline constexpr KindOf<int[]> varyingRecords{{110}};         // JAARV
inline constexpr KindOf<float[]> varyingReals{{117}};         // JRARV
inline constexpr KindOf<double[]> varyingDoubleReals{{121}};  // JDARV
inline constexpr KindOf<std::string> varyingText{{124}};      // JCVAV
constexpr KindOf<std::string[]> varyingTexts(int length) {    // JCAVF
  return {{126, FieldKind::none, length}};
}

// Keys: records are found by them and walked in their order. "BothWays" is also sorted from the
// last number to the first.
constexpr KindOf<int> integerKey(int entriesPerNode) {  // JIKEY
  return {{105, FieldKind::none, FieldKind::none, entriesPerNode}};
}
constexpr KindOf<int> recordKey(int entriesPerNode) {  // JAKEY
  return {{112, FieldKind::none, FieldKind::none, entriesPerNode}};
}
constexpr KindOf<std::string> textKey(int length, int entriesPerNode) {  // JCKEY
  return {{127, FieldKind::none, length, entriesPerNode}};               // up to longestTextKey
}
constexpr KindOf<int[]> integersKey(int count, int entriesPerNode) {  // JIAKY
  return {{106, count, FieldKind::none, entriesPerNode}};
}
constexpr KindOf<int[]> recordsKey(int count, int entriesPerNode) {  // JAAKY
  return {{113, count, FieldKind::none, entriesPerNode}};
}
constexpr KindOf<int[]> integersKeyBothWays(int count, int entriesPerNode) {  // JIAK2
  return {{107, count, FieldKind::none, entriesPerNode}};
}
constexpr KindOf<int[]> recordsKeyBothWays(int count, int entriesPerNode) {  // JAAK2
  return {{114, count, FieldKind::none, entriesPerNode}};
}

// The kind of a single number, by its type alone.
template <class T>
inline constexpr KindOf<T> number{};
template <>
inline constexpr KindOf<int> number<int> = integer;
template <>
inline constexpr KindOf<float> number<float> = real;
template <>
inline constexpr KindOf<double> number<double> = doubleReal;

}  // namespace kind

// What a dynamic array holds: a list of any length that can grow.
enum class DynamicKind { Integers = 104, Reals = 118, DoubleReals = 122, Texts = 128 };

template <class T>
inline constexpr DynamicKind dynamicKind{};
template <>
inline constexpr DynamicKind dynamicKind<int> = DynamicKind::Integers;
template <>
inline constexpr DynamicKind dynamicKind<float> = DynamicKind::Reals;
template <>
inline constexpr DynamicKind dynamicKind<double> = DynamicKind::DoubleReals;
template <>
inline constexpr DynamicKind dynamicKind<std::string> = DynamicKind::Texts;

}  // namespace korvelt
