#include "database/dynamic_arrays.h"

#include <algorithm>
#include <array>
#include <climits>
#include <string_view>

#include "base/refusal.h"
#include "database/array_chain.h"
#include "database/schema.h"
#include "database/tables.h"

namespace korvelt {

namespace {

constexpr size_t mostNumbers = 5000;  // of a piece

template <class T>
constexpr bool isText = std::is_same_v<T, std::string>;

// How values of one type are kept.
template <class T>
struct Storage;
template <>
struct Storage<int> {
  static constexpr const auto& field = pieces.integers;
  static constexpr std::string_view wrongKind = "ERROR: DEDYIA can only access integer fields";
};
template <>
struct Storage<float> {
  static constexpr const auto& field = pieces.reals;
  static constexpr std::string_view wrongKind = "ERROR: DEDYAR can only access REAL fields";
};
template <>
struct Storage<double> {
  static constexpr const auto& field = pieces.doubleReals;
  static constexpr std::string_view wrongKind = "ERROR: DEDYAD can only access DOUBLE  fields";
};
template <>
struct Storage<std::string> {
  static constexpr const auto& field = pieces.text;
  static constexpr std::string_view wrongKind = "ERROR: DEDYAC can only access Character fields";
};

template <class T>
bool holds(const ArrayChain& chain) {
  return chain.kind == static_cast<int>(dynamicKind<T>);
}

ArrayChain emptyChain(DynamicKind kind) {
  return {.kind = static_cast<int>(kind),
          .table = pieces,
          .field = pieces.valuesOf(kind).layout().number};
}

void writeChain(int record, const FieldHandle& array, const ArrayChain& chain) {
  put(record, Field<int[]>(array.name()),
      std::array{chain.kind, chain.first, chain.table, chain.field, chain.count, chain.last});
}

// Deletes pieces, and returns the one that follows them.
int removePieces(int piece, int count = INT_MAX) {
  for (; piece != noRecord && count > 0; --count) {
    const int next = get(piece, pieces.next);
    DSRECD(piece);
    piece = next;
  }
  return piece;
}

// Makes pieces follow one that is already in the chain, or stand first.
void link(ArrayChain& chain, int before, int piece) {
  if (before == noRecord)
    chain.first = piece;
  else
    put(before, pieces.next, piece);
}

template <class T>
Status createPiece(std::span<const T> values, int& piece) {
  int room = static_cast<int>(values.size());
  if constexpr (isText<T>) room = std::max(1, static_cast<int>(values.front().size()));
  const auto roomOf = [&](const FieldHandle& field) {
    return FieldRoom{field, &field == &Storage<T>::field ? room : 0};
  };
  if (DSRECV(pieces,
             {roomOf(pieces.integers), roomOf(pieces.reals), roomOf(pieces.doubleReals),
              roomOf(pieces.text)},
             piece) != Status::Ok)
    return Status::Failed;
  if constexpr (isText<T>)
    put(piece, pieces.text, values.front().empty() ? " " : values.front());
  else
    put(piece, Storage<T>::field, values);
  return Status::Ok;
}

// Stores values in a chain of their own, or leaves nothing behind when there is no room.
template <class T>
Status createChain(std::span<const T> values, ArrayChain& chain) {
  constexpr size_t most = isText<T> ? 1 : mostNumbers;
  chain = emptyChain(dynamicKind<T>);
  while (!values.empty()) {
    const auto part = values.first(std::min(most, values.size()));
    int piece;
    if (createPiece(part, piece) != Status::Ok) {
      removePieces(chain.first);
      return Status::Failed;
    }
    link(chain, chain.last, piece);
    chain.last = piece;
    chain.count += static_cast<int>(part.size());
    values = values.subspan(part.size());
  }
  return Status::Ok;
}

// Reads what a record keeps of an array that is to be changed. Fails when the array holds another
// type, or when the record is too old to have room for one.
template <class T>
Status openForWriting(int record, const DynamicArray<T>& array, ArrayChain& chain) {
  chain = readChain(record, array);
  if (!holds<T>(chain)) return refuseNow(Storage<T>::wrongKind);
  if (chain.count > 0) return Status::Ok;
  writeChain(record, array, chain);  // tells when there is no room
  const std::vector<int> written = get(record, Field<int[]>(array.name()));
  return written.front() == chain.kind ? Status::Ok : Status::Failed;
}

void overwriteTexts(ArrayChain& chain, const ArrayChain& values, int first) {
  int before = noRecord, piece = chain.first;
  for (; first > 1; --first) {
    before = piece;
    piece = get(piece, pieces.next);
  }
  const int after = removePieces(piece, values.count);
  link(chain, before, values.first);
  put(values.last, pieces.next, after);
  if (after == noRecord) chain.last = values.last;
}

template <class T>
void overwriteNumbers(const ArrayChain& chain, std::span<const T> values, size_t first) {
  size_t start = 1;  // of the piece
  for (int piece = chain.first; !values.empty(); piece = get(piece, pieces.next)) {
    std::vector<T> held = get(piece, Storage<T>::field);
    if (first < start + held.size()) {
      const size_t part = std::min(values.size(), start + held.size() - first);
      std::copy_n(values.begin(), part, held.begin() + (first - start));
      put(piece, Storage<T>::field, held);
      first += part;
      values = values.subspan(part);
    }
    start += held.size();
  }
}

}  // namespace

const FieldHandle& ArrayPieceFields::valuesOf(DynamicKind kind) const {
  switch (kind) {
    case DynamicKind::Integers:
      return integers;
    case DynamicKind::Reals:
      return reals;
    case DynamicKind::DoubleReals:
      return doubleReals;
    default:
      return text;
  }
}

ArrayChain readChain(int record, const FieldHandle& array) {
  std::array<int, 6> words{};
  get(record, Field<int[]>(array.name()), words);
  const auto [kind, first, table, field, count, last] = words;
  // All is 0 in a record that is older than the field.
  if (kind == 0 && array.layout().dynamic) return emptyChain(*array.layout().dynamic);
  return {kind, first, table, field, count, last};
}

int DEDYNE(int record, const FieldHandle& array) { return readChain(record, array).count; }

template <class T>
std::vector<T> get(int record, const DynamicArray<T>& array, int first, int count) {
  const ArrayChain chain = readChain(record, array);
  if (!holds<T>(chain)) {
    say(Level::Warning, Storage<T>::wrongKind);
    return {};
  }
  first = std::max(first, 1);
  const int there = std::max(0, chain.count - first + 1);
  if (!isText<T> && chain.count > 0 && count > there)
    say(Level::Warning, "ERROR: REQUESTED LENGTH OF DATA IS TOO BIG");
  const size_t wanted = count == toTheEnd ? there : std::clamp(count, 0, there);

  std::vector<T> result;
  result.reserve(wanted);
  size_t before = first - 1;  // values still to be passed over
  for (int piece = chain.first; result.size() < wanted; piece = get(piece, pieces.next)) {
    if constexpr (isText<T>) {
      if (before == 0)
        result.push_back(get(piece, pieces.text));
      else
        --before;
    } else {
      const auto held = DSFLDA(piece, Storage<T>::field);
      const size_t skipped = std::min(before, held.size());
      const size_t part = std::min(held.size() - skipped, wanted - result.size());
      result.insert(result.end(), held.begin() + skipped, held.begin() + skipped + part);
      before -= skipped;
    }
  }
  return result;
}

template <class T>
Status put(int record, const DynamicArray<T>& array,
           std::span<const std::type_identity_t<T>> values) {
  ArrayChain old, chain;
  if (openForWriting(record, array, old) != Status::Ok) return Status::Failed;
  if (createChain(values, chain) != Status::Ok) return Status::Failed;
  writeChain(record, array, chain);
  removePieces(old.first);
  return Status::Ok;
}

template <class T>
Status append(int record, const DynamicArray<T>& array,
              std::span<const std::type_identity_t<T>> values) {
  ArrayChain chain, added;
  if (openForWriting(record, array, chain) != Status::Ok) return Status::Failed;
  if (createChain(values, added) != Status::Ok) return Status::Failed;
  if (added.count == 0) return Status::Ok;
  link(chain, chain.last, added.first);
  chain.last = added.last;
  chain.count += added.count;
  writeChain(record, array, chain);
  return Status::Ok;
}

template <class T>
Status overwrite(int record, const DynamicArray<T>& array, int first,
                 std::span<const std::type_identity_t<T>> values) {
  ArrayChain chain;
  if (openForWriting(record, array, chain) != Status::Ok) return Status::Failed;
  if (chain.count == 0) {
    if (first != 1) return refuseNow("ERROR: JPUT, Creating a new record with wrong IPOS");
    return append(record, array, values);
  }
  if (first < 1 || first - 1 + std::ssize(values) > chain.count)
    return refuseNow("ERROR: JPUT, Storing beyond the allocated area");
  if (values.empty()) return Status::Ok;
  if constexpr (isText<T>) {
    ArrayChain replacement;
    if (createChain(values, replacement) != Status::Ok) return Status::Failed;
    overwriteTexts(chain, replacement, first);
    writeChain(record, array, chain);
  } else {
    overwriteNumbers(chain, values, first);
  }
  return Status::Ok;
}

void DEDYFR(int record, const FieldHandle& array) {
  ArrayChain chain = readChain(record, array);
  if (chain.count == 0) return;
  removePieces(chain.first);
  chain.first = chain.last = noRecord;
  chain.count = 0;
  writeChain(record, array, chain);
}

FieldLength DEFLDL(int record, const FieldHandle& field) {
  FieldLength length = DSFLDL(record, field);
  if (!field.layout().dynamic) return length;
  const int count = DEDYNE(record, field);
  length.arrayRoom = count;
  length.arrayLength = count > 0 ? count : -1;
  return length;
}

namespace {

void emptyArrays(int table, int record) {
  for (const FieldLayout* field : tableLayout(table).dynamicFields)
    writeChain(record, FieldHandle(field->name.text()), emptyChain(*field->dynamic));
}

}  // namespace

Status DERECN(int table, int& record) {
  const Status status = DSRECN(table, record);
  if (status == Status::Ok) emptyArrays(table, record);
  return status;
}

Status DERECV(int table, std::initializer_list<FieldRoom> rooms, int& record) {
  const Status status = DSRECV(table, rooms, record);
  if (status == Status::Ok) emptyArrays(table, record);
  return status;
}

void DERECD(int record) {
  for (const FieldLayout* field : tableLayout(DSRECT(record)).dynamicFields)
    DEDYFR(record, FieldHandle(field->name.text()));
  DSRECD(record);
}

void DSDALL(int table) {
  for (const int record : recordsOf(table)) DERECD(record);
}

void dedydf() { pieces.define(); }

template std::vector<int> get(int, const DynamicArray<int>&, int, int);
template std::vector<float> get(int, const DynamicArray<float>&, int, int);
template std::vector<double> get(int, const DynamicArray<double>&, int, int);
template std::vector<std::string> get(int, const DynamicArray<std::string>&, int, int);

template Status put(int, const DynamicArray<int>&, std::span<const int>);
template Status put(int, const DynamicArray<float>&, std::span<const float>);
template Status put(int, const DynamicArray<double>&, std::span<const double>);
template Status put(int, const DynamicArray<std::string>&, std::span<const std::string>);

template Status append(int, const DynamicArray<int>&, std::span<const int>);
template Status append(int, const DynamicArray<float>&, std::span<const float>);
template Status append(int, const DynamicArray<double>&, std::span<const double>);
template Status append(int, const DynamicArray<std::string>&, std::span<const std::string>);

template Status overwrite(int, const DynamicArray<int>&, int, std::span<const int>);
template Status overwrite(int, const DynamicArray<float>&, int, std::span<const float>);
template Status overwrite(int, const DynamicArray<double>&, int, std::span<const double>);
template Status overwrite(int, const DynamicArray<std::string>&, int, std::span<const std::string>);

}  // namespace korvelt
