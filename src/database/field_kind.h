#pragma once

namespace korvelt {

// What a field of a table holds; DSFLD takes one of the kinds below:
//
//   DSFLD("FAP.DES", kind::text(72), "Description");
//
// The number is the one that stands in the model file, the code is its short name there.
struct FieldKind {
  static constexpr int none = -2;  // does not apply to this kind

  int number;
  int count = none;           // elements of an array
  int length = none;          // characters of a text
  int entriesPerNode = none;  // of a key's index: 100 for small tables, 500 for large ones
};

inline constexpr int longestTextKey = 80;  // characters

namespace kind {

// Single values. A record field holds the address of another record, noRecord when it has none.
inline constexpr FieldKind integer{101};                                         // JIVAR
inline constexpr FieldKind record{108};                                          // JAVAR
inline constexpr FieldKind real{115};                                            // JRVAR, 4 bytes
inline constexpr FieldKind doubleReal{119};                                      // JDVAR, 8 bytes
constexpr FieldKind text(int length) { return {123, FieldKind::none, length}; }  // JCVAF

// Arrays of the same length in every record.
constexpr FieldKind integers(int count) { return {102, count}; }                   // JIARF
constexpr FieldKind records(int count) { return {109, count}; }                    // JAARF
constexpr FieldKind reals(int count) { return {116, count}; }                      // JRARF
constexpr FieldKind doubleReals(int count) { return {120, count}; }                // JDARF
constexpr FieldKind texts(int count, int length) { return {125, count, length}; }  // JCAFF

// Arrays and texts that get their room when their record is created (DSRECV).
inline constexpr FieldKind varyingIntegers{103};                                         // JIARV
inline constexpr FieldKind varyingRecords{110};                                          // JAARV
inline constexpr FieldKind varyingReals{117};                                            // JRARV
inline constexpr FieldKind varyingDoubleReals{121};                                      // JDARV
inline constexpr FieldKind varyingText{124};                                             // JCVAV
constexpr FieldKind varyingTexts(int length) { return {126, FieldKind::none, length}; }  // JCAVF

// Keys: records are found by them and walked in their order. "BothWays" is also sorted from the
// last number to the first.
constexpr FieldKind integerKey(int entriesPerNode) {  // JIKEY
  return {105, FieldKind::none, FieldKind::none, entriesPerNode};
}
constexpr FieldKind recordKey(int entriesPerNode) {  // JAKEY
  return {112, FieldKind::none, FieldKind::none, entriesPerNode};
}
constexpr FieldKind textKey(int length, int entriesPerNode) {  // JCKEY, up to longestTextKey
  return {127, FieldKind::none, length, entriesPerNode};
}
constexpr FieldKind integersKey(int count, int entriesPerNode) {  // JIAKY
  return {106, count, FieldKind::none, entriesPerNode};
}
constexpr FieldKind recordsKey(int count, int entriesPerNode) {  // JAAKY
  return {113, count, FieldKind::none, entriesPerNode};
}
constexpr FieldKind integersKeyBothWays(int count, int entriesPerNode) {  // JIAK2
  return {107, count, FieldKind::none, entriesPerNode};
}
constexpr FieldKind recordsKeyBothWays(int count, int entriesPerNode) {  // JAAK2
  return {114, count, FieldKind::none, entriesPerNode};
}

}  // namespace kind

// What a dynamic array holds: a list of any length that can grow (DEDYFL).
enum class DynamicKind { Integers = 104, Reals = 118, DoubleReals = 122, Texts = 128 };

}  // namespace korvelt
