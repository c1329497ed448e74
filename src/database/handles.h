#pragma once

#include <algorithm>
#include <array>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "base/text.h"
#include "database/field_kind.h"

namespace korvelt {

struct TableLayout;
struct FieldLayout;

class TableDefinition;

// Tables and fields are known by their names. A handle finds its table or field in whatever
// directory is current, keeps it, and looks again only when another directory is current or this
// one was defined anew. Who owns a table declares it with its fields, once, in the order in which
// they lie in the model file:
//
//   inline constinit const struct PointFields : TableDefinition {
//     Field<std::string> name{*this, "NAM", kind::textKey(16, 100), "Name"};  // FAP.NAM
//     Field<float> life{*this, "LIF", "Design life"};
//     DynamicArray<int> sections{*this, "SEC", "Sections"};
//   } pointRecord{{"FAP", "Fatigue point"}};  // in a source file the type needs no name
//
//   pointRecord.define();  // at every opening of a model
//   put(point, pointRecord.life, 25.0f);
//
// A table or field that others define is found by its full name:
//
//   const Table fatiguePoints("FAP");
//   const Field<std::string> pointName("FAP.NAM");

// A name of at most 16 characters; longer ones are cut, as the model file does.
struct ShortName {
  std::array<char, 16> letters{};

  explicit constexpr ShortName(std::string_view name) {
    letters.fill(' ');
    std::copy_n(name.begin(), std::min(name.size(), letters.size()), letters.begin());
  }
  // One made of parts, such as "TABLE.FIELD". If it is too long, it doesn't compile.
  constexpr ShortName(std::string_view start, std::string_view middle, std::string_view end)
      : ShortName("") {
    std::size_t place = 0;
    for (const std::string_view part : {start, middle, end})
      for (const char letter : part) letters.at(place++) = letter;
  }
  constexpr std::string_view text() const { return trimEnd({letters.data(), letters.size()}); }
  bool operator==(const ShortName&) const = default;
};

class Table {
 public:
  explicit constexpr Table(std::string_view name) : name_(name) {}

  std::string_view name() const { return name_.text(); }
  bool exists() const;  // in the current directory

  // A table stands for its number wherever one is asked for: DSNREC(fatiguePoints). Asking for the
  // number of a table that does not exist ends the program.
  operator int() const;

 private:
  friend class FieldHandle;

  const TableLayout* find() const;

  ShortName name_;
  mutable long stamp_ = -1;  // of the directory in which it was found last
  mutable const TableLayout* layout_ = nullptr;
};

// A field of any type.
class FieldHandle {
 public:
  explicit constexpr FieldHandle(std::string_view name) : name_(name) {}

  std::string_view name() const { return name_.text(); }
  bool exists() const;  // in the current directory

  // Where the field lies and what it holds (schema.h). Asking this of a field that does not exist
  // ends the program.
  const FieldLayout& layout() const;

 protected:
  using Kind = std::variant<FieldKind, DynamicKind>;

  // Declares the next field of the table.
  constexpr FieldHandle(TableDefinition& table, std::string_view name, const Kind& kind,
                        std::string_view description);

 private:
  friend class TableDefinition;

  const FieldLayout* find() const;
  const FieldLayout* findAnew() const;
  void reportMissing() const;

  ShortName name_;
  mutable long stamp_ = -1;
  mutable const FieldLayout* layout_ = nullptr;

  // Where the field is declared
  Kind kind_;
  std::string_view description_;
  const FieldHandle* previous_ = nullptr;  // in its table
};

// A table whose fields are declared with it.
class TableDefinition : public Table {
 public:
  constexpr TableDefinition(std::string_view name, std::string_view description)
      : Table(name), description_(description) {}

  std::string_view description() const { return description_; }
  std::vector<const FieldHandle*> fields() const;  // in their order

  // Defines the table in the current directory. The descriptions of its fields there begin with
  // `prefix`.
  void define(std::string_view prefix = {}) const;

 private:
  friend class FieldHandle;

  std::string_view description_;
  const FieldHandle* last_ = nullptr;
};

constexpr FieldHandle::FieldHandle(TableDefinition& table, std::string_view name, const Kind& kind,
                                   std::string_view description)
    : name_(table.name_.text(), ".", name),
      kind_(kind),
      description_(description),
      previous_(table.last_) {
  table.last_ = this;
}

// A field with values of the type T: int (also records and keys), float, double, std::string, or an
// array of them: int[], float[], double[], std::string[]. Where it is declared, the compiler
// accepts only kinds that fit; use of a name with another type than it was defined with ends the
// program.
template <class T>
class Field : public FieldHandle {
 public:
  explicit constexpr Field(std::string_view name) : FieldHandle(name) {}

  constexpr Field(TableDefinition& table, std::string_view name, const KindOf<T>& kind,
                  std::string_view description)
      : FieldHandle(table, name, FieldKind(kind), description) {}

  // A single number needs no kind.
  constexpr Field(TableDefinition& table, std::string_view name, std::string_view description)
      : Field(table, name, kind::number<T>, description) {
    static_assert(std::is_arithmetic_v<T>, "this field needs a kind");
  }
};

}  // namespace korvelt
