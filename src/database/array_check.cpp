#include "database/array_check.h"

#include <algorithm>
#include <array>
#include <vector>

#include "database/array_chain.h"
#include "database/id_dictionary.h"
#include "database/schema.h"

namespace korvelt {

namespace {

// InDirectory finds only open directories by their names; this one is still being opened.
class CurrentFor {
 public:
  explicit CurrentFor(Directory& directory) : before_(currentDirectory) { makeCurrent(&directory); }
  ~CurrentFor() { makeCurrent(before_); }
  CurrentFor(const CurrentFor&) = delete;
  CurrentFor& operator=(const CurrentFor&) = delete;

 private:
  Directory* before_;
};

bool isDynamic(int kind) {
  using enum DynamicKind;
  return std::ranges::any_of(std::array{Integers, Reals, DoubleReals, Texts},
                             [&](DynamicKind each) { return static_cast<int>(each) == kind; });
}

bool isOf(const FieldHandle& field, const Table& table, const FieldKind& kind) {
  return field.exists() && table.exists() && field.layout().table == table &&
         field.layout().kind == kind.number &&
         (kind.count == FieldKind::none || field.layout().count == kind.count);
}

// Reads which fields are dynamic arrays; false when the dictionary says it of others.
bool readDynamicFields(Directory& directory) {
  if (!isOf(dictionary.numbers, dictionary, kind::integers(3))) return false;
  for (const int entry : recordsOf(dictionary)) {
    std::array<int, 3> words{};
    get(entry, dictionary.numbers, words);
    const auto [tableNumber, number, kind] = words;
    if (!isDynamic(kind)) continue;
    const auto& fields = currentSchema().fields;
    const FieldKind chain = kind::integers(6);
    if (number < 1 || number >= std::ssize(fields) || fields[number].kind != chain.number ||
        fields[number].count != chain.count)
      return false;
    directory.dynamicFields[number] = static_cast<DynamicKind>(kind);
  }
  directory.renewStamp();
  return true;
}

bool piecesAreSound() {
  return isOf(pieces.next, pieces, kind::record) &&
         isOf(pieces.integers, pieces, kind::varyingIntegers) &&
         isOf(pieces.reals, pieces, kind::varyingReals) &&
         isOf(pieces.doubleReals, pieces, kind::varyingDoubleReals) &&
         isOf(pieces.text, pieces, kind::varyingText);
}

int valuesIn(int piece, DynamicKind kind) {
  return kind == DynamicKind::Texts ? 1 : DSFLDL(piece, pieces.valuesOf(kind)).arrayRoom;
}

// The pieces that belong to no array yet.
class FreePieces {
 public:
  explicit FreePieces(Directory& directory)
      : directory_(directory), free_(directory.control().usedWords) {
    for (const int piece : recordsOf(pieces)) free_[placeOf(piece)] = true;
  }
  // False when there is no such piece, or another array has it.
  bool take(int piece) {
    if (!directory_.isLive(piece) || !free_[placeOf(piece)]) return false;
    free_[placeOf(piece)] = false;
    return true;
  }

 private:
  static std::size_t placeOf(int piece) { return piece / addressesPerWord; }

  Directory& directory_;
  std::vector<bool> free_;
};

// Follows an array and takes its pieces from those that belong to no other.
bool isSound(const ArrayChain& chain, DynamicKind kind, FreePieces& free) {
  if (chain.kind != static_cast<int>(kind)) return false;
  int64_t values = 0;
  int last = noRecord;
  for (int piece = chain.first; piece != noRecord; piece = get(piece, pieces.next)) {
    if (!free.take(piece)) return false;
    values += valuesIn(piece, kind);
    last = piece;
  }
  return values == chain.count && last == chain.last;
}

}  // namespace

std::string findArrayDamage(Directory& directory) {
  const CurrentFor guard(directory);
  if (!DEIDFN()) return "";
  if (!readDynamicFields(directory)) return "The dictionary of names is damaged";
  if (directory.dynamicFields.empty()) return "";
  if (!piecesAreSound()) return "The table of array values is damaged";
  FreePieces free(directory);
  for (const TableLayout& table : currentSchema().tables)
    for (const FieldLayout* field : table.dynamicFields)
      for (const int record : recordsOf(table.number))
        if (!isSound(readChain(record, FieldHandle(field->name.text())), *field->dynamic, free))
          return "An array is damaged in table " + std::string(table.name.text());
  return "";
}

}  // namespace korvelt
